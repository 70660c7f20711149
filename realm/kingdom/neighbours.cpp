// The neighbours answer a person who fights for the throne: an ally lends a hand with his strategy and a
// rival marches against him. One of them who is crowned gives posts to the people of his alliance.
#include "realm/neighbours.hpp"

#include "realm/alliance/alliance.hpp"
#include "realm/deeds.hpp"
#include "realm/kingdom/kingdom.hpp"
#include "realm/war/battle.hpp"
#include "realm/war/orders.hpp"

namespace realm::kingdom {
namespace {

constexpr double SHARE = 0.5; // of a rival's army

// The one that the person has launched most today.
void helpWithStrategy(Player& person)
{
    const auto& rows = person.config().all<StrategyRow>();
    const StrategyRow& row = *std::ranges::max_element(rows, {}, [&person](const StrategyRow& each) {
        return tally(person, "throneStrategy", each.id.number(), today(person));
    });
    for (const Player& ally : neighboursOf(person.world()))
        if (alliance::areAllies(person, ally) &&
            !person.world().act(ally.id(), MsgCode::WORLD_THRONE_STRATEGY_START,
                                JsonWriter().member("strategyId", row.id)))
            return;
}

void marchOnThrone(Player& person)
{
    for (const Player& rival : neighboursOf(person.world()))
        if (war::areEnemies(person, rival.id()) &&
            !war::order(rival, THRONE_SINGLE_BATTLE, THRONE_POINT, war::detach(rival, SHARE)))
            return;
}

void givePosts(const Player& king)
{
    if (!isNeighbour(king))
        return;
    for (const Player& member : alliance::membersOf(king.world(), alliance::idOf(king)))
        for (const OfficerRow& post : king.config().all<OfficerRow>())
            if (!isNeighbour(member) && !postOf(member))
                std::ignore = king.world().transact([&] { appointOfficer(king, member, post.id); });
}

const Feature feature({
    .name = "neighbours at the throne",
    .hooks = {Habit{.name = "strategy", .answers = "throneStrategy", .answer = helpWithStrategy},
              Habit{.name = "throne", .answers = "takeThrone", .answer = marchOnThrone}, Crowned{givePosts}},
});

} // namespace
} // namespace realm::kingdom
