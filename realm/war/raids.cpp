// What the neighbours do with their soldiers: they gather, and now and then they raid a person. The set-up
// commands for marches are here too.
#include "realm/city/buildings.hpp"
#include "realm/deeds.hpp"
#include "realm/land/strongholds.hpp"
#include "realm/map/homes.hpp"
#include "realm/neighbours.hpp"
#include "realm/setups.hpp"
#include "realm/shield.hpp"
#include "realm/war/battle.hpp"
#include "realm/war/orders.hpp"

namespace realm::war {
namespace {

constexpr int RAIDS_ONE_TURN_IN = 6;
constexpr Millis SHORTEST_WARNING = 45s;
constexpr int GATHERS_WITHIN = 6; // tiles

void raid(Player& neighbour)
{
    World& world = neighbour.world();
    const std::vector<std::int64_t> present = world.signedIn();
    if (present.empty() || world.random(RAIDS_ONE_TURN_IN) != 0)
        return;
    const Player person(world, world.anyOf(present));
    if (centreLevel(neighbour) > centreLevel(person))
        return;
    const SoldierCounts raiders = detach(neighbour, 0.5);
    const double distance = getMarchDis(homeOf(neighbour), homeOf(person));
    if (tally(person, "raided", ANY_SUBJECT, today(person)) > 0 ||
        marchTime(distance, slowestSpeed(world.config(), raiders), 0) < SHORTEST_WARNING)
        return;
    insist(order(neighbour, EXPED_STATE_OCC, homeOf(person), raiders));
    did(person, "raided");
}

// Only where nobody else is: a person's gatherers are left in peace.
void gather(Player& neighbour)
{
    World& world = neighbour.world();
    for (const Cell& cell : cellsIn(world, {{homeOf(neighbour)}, GATHERS_WITHIN}))
        if (cell.lord == 0 && cell.event && cell.event->row && cell.event->row->isCarriage() &&
            marchesAround(world, {cell.place}).empty())
            return insist(order(neighbour, EXPED_STATE_PILLAGE, cell.centre, detach(neighbour, 0.25, 200)));
}

// --- Set-up ---

int readOffset(Words& words)
{
    const std::optional<double> offset = parseNumber(words.word());
    if (!offset || std::abs(*offset) > HOME_GRID.width())
        throw SetupMistake{"DX and DY are tiles from the city, such as -3"};
    return int(*offset);
}

void setUpMarch(Player& player, Words& words)
{
    static const std::map<std::string_view, MarchStatus> KINDS{{"attack", EXPED_STATE_OCC},
                                                               {"explore", EXPED_STATE_PILLAGE},
                                                               {"station", EXPED_STATE_STATION},
                                                               {"dig", EXPED_STATE_ARCH},
                                                               {"scout", TEAM_SPY}};
    const auto kind = KINDS.find(words.word());
    if (kind == KINDS.end())
        throw SetupMistake{"KIND is attack, explore, station, dig or scout"};
    Tile target = homeOf(player);
    target.x += readOffset(words);
    target.y += readOffset(words);
    insist(order(player, kind->second, target, detach(player, 1, words.numberOr(100)), 1));
}

Tile firstStrongholdOf(const Player& player)
{
    const std::vector<land::Stronghold> own = land::strongholdsOf(player);
    if (own.empty())
        throw SetupMistake{"this lord has no stronghold"};
    return own.front().tile;
}

// The first neighbour who can; one moves in where there is none.
void setUpRaid(Player& player, Words& words)
{
    const std::string_view kind = words.atEnd() ? "" : words.word();
    const Tile target = kind == "stronghold" ? firstStrongholdOf(player) : homeOf(player);
    if (neighboursOf(player.world()).empty())
        if (const std::string problem = problemOf(player, "neighbours 1"); !problem.empty())
            throw SetupMistake{problem};
    dropShield(player);
    for (const Player& neighbour : neighboursOf(player.world())) {
        dropShield(neighbour);
        for (March& march : marchesOf(neighbour))
            if (march.against == 0) // his gatherers may hold his only slot
                disband(player.world(), march);
        if (!order(neighbour, kind == "scout" ? TEAM_SPY : EXPED_STATE_OCC, target, detach(neighbour, 0.5)))
            return;
    }
    throw SetupMistake{"no neighbour can march on this lord"};
}

const Feature feature({
    .name = "raids",
    .hooks = {Habit{.name = "raid", .turn = raid}, Habit{.name = "gather", .turn = gather},
              Setup{"march", "KIND DX DY [COUNT]",
                    "sends 100 soldiers to attack, explore, station, dig or scout so far from the city",
                    setUpMarch},
              Setup{"raid", "[scout or stronghold]",
                    "takes the lord's shield, and a neighbour marches on him", setUpRaid}},
});

} // namespace
} // namespace realm::war
