// The neighbours rally on the throne once they can beat its guards, and answer a person who fights for it: an
// ally lends a hand with his strategy and a rival marches against him. One of them who is crowned gives posts
// to the people of his alliance.
#include "realm/neighbours.hpp"

#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/deeds.hpp"
#include "realm/kingdom/kingdom.hpp"
#include "realm/rally/rallies.hpp"
#include "realm/war/battle.hpp"
#include "realm/war/orders.hpp"
#include "rules/troops.hpp"

namespace realm::kingdom {
namespace {

constexpr std::string_view RIVAL = "throne's rival";
constexpr double SHARE = 0.5;          // of a neighbour's army
constexpr int MARCHES = 3;             // in one of their rallies
constexpr Millis HEAD_START = 5 * 24h; // of the people, in a new realm: the first day of the fight

void beginFight(Player& neighbour)
{
    World& world = neighbour.world();
    if (stateOf(world) != THRONE_CONTESTED || neighbour.now() < world.foundedAt() + HEAD_START)
        return;
    const war::Party guards = war::defendersAt(neighbour, cellAt(world, {THRONE_POINT})).front();
    if (MARCHES * powerOf(world.config(), war::detach(neighbour, SHARE)) >
        powerOf(world.config(), guards.soldiers))
        rally::callNeighbours(neighbour, THRONE_TEAM_WAIT, THRONE_POINT);
}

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

void marchOnThrone(Player& person, std::int64_t)
{
    for (const Player& rival : neighboursOf(person.world()))
        if (war::areEnemies(person, rival.id()) &&
            !war::order(rival, THRONE_SINGLE_BATTLE, THRONE_POINT, war::detach(rival, SHARE)))
            return;
}

// While the device sleeps the rival waits: nobody could see him come.
void awaitRival(Player& person)
{
    person.setTimer(RIVAL, 0, person.world().present());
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
    .timers = {{RIVAL, marchOnThrone}},
    .hooks = {Habit{.name = "strategy", .answers = "throneStrategy", .answer = helpWithStrategy},
              Habit{.name = "throne", .turn = beginFight, .answers = "takeThrone", .answer = awaitRival},
              Crowned{givePosts}},
});

} // namespace
} // namespace realm::kingdom
