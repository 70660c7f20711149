// The neighbours follow a person of their alliance against a fort, and those who lead themselves want one of
// their own. Nobody goes whom the next wave of guards would beat.
#include "realm/neighbours.hpp"

#include "realm/alliance/alliance.hpp"
#include "realm/deeds.hpp"
#include "realm/forts/forts.hpp"
#include "realm/map/homes.hpp"
#include "realm/setups.hpp"
#include "realm/war/errands.hpp"

namespace realm::forts {
namespace {

constexpr int AT_ONCE = 3;
constexpr double SHARE = 0.8;      // of a neighbour's army
constexpr Millis HEAD_START = 24h; // of the people, in a new realm

// Gives how many have set out.
int besiege(World& world, std::int64_t allianceId, const FortRow& row)
{
    const Fort fort = fortOf(world, row);
    int sent = 0;
    for (const Player& lord : alliance::membersOf(world, allianceId))
        if (sent < AT_ONCE && isNeighbour(lord) && outweighsWave(world, fort, war::detach(lord, SHARE)))
            sent += war::setOut(lord, EXPED_STATE_OCC, fort.tile(), SHARE);
    return sent;
}

void follow(Player& person)
{
    World& world = person.world();
    for (const FortRow& row : world.config().all<FortRow>())
        if (fortOf(world, row).stateAt(world.now()) == FORT_CONTESTED &&
            tally(person, "stormFort", row.id.number(), today(person)) > 0)
            besiege(world, alliance::idOf(person), row);
}

// What another alliance has worn down is left to it.
bool isClaimed(World& world, const FortRow& row, std::int64_t allianceId)
{
    return fortOf(world, row).stateAt(world.now()) == FORT_CONTESTED &&
           std::ranges::none_of(alliance::membersOf(world, allianceId), [&row](const Player& member) {
               return tally(member, "stormFort", row.id.number(), today(member)) > 0;
           });
}

// The nearest of the outer ring that nobody holds, or else the nearest of all there.
const FortRow& wantedBy(const Player& leader)
{
    World& world = leader.world();
    return *std::ranges::min_element(world.config().all<FortRow>(), {}, [&](const FortRow& row) {
        return std::tuple(row.huan, isClaimed(world, row, alliance::idOf(leader)),
                          alliance::holderOf(world, row.id) != 0,
                          getMarchDis(homeOf(leader), Tile{row.x, row.y}));
    });
}

int conquer(World& world, std::int64_t allianceId)
{
    if (allianceId == 0 || !alliance::fortsOf(world, allianceId).empty())
        return 0;
    const Player leader = alliance::leaderOf(world, allianceId);
    return isNeighbour(leader) ? besiege(world, allianceId, wantedBy(leader)) : 0;
}

void takeTurn(Player& neighbour)
{
    if (neighbour.now() >= neighbour.world().foundedAt() + HEAD_START)
        conquer(neighbour.world(), alliance::idOf(neighbour));
}

void setUpSiege(Player& player, Words&)
{
    for (const Alliance& each : alliance::all(player.world()))
        if (conquer(player.world(), each.id) > 0)
            return;
    throw SetupMistake{"no alliance of neighbours can storm a fort"};
}

const Feature feature({
    .name = "neighbours' sieges",
    .hooks = {Habit{.name = "siege", .turn = takeTurn, .answers = "stormFort", .answer = follow},
              Setup{"siege", "", "an alliance of neighbours marches on a fort", setUpSiege}},
});

} // namespace
} // namespace realm::forts
