// Scouts ride fast, without soldiers, and nobody stops them.
#include "net/codes.hpp"
#include "realm/deeds.hpp"
#include "realm/lord.hpp"
#include "realm/properties.hpp"
#include "realm/shield.hpp"
#include "realm/war/battle.hpp"
#include "realm/war/city_defence.hpp"
#include "realm/war/orders.hpp"
#include "rules/troops.hpp"

namespace realm::war {
namespace {

constexpr int SPEED = 30;
constexpr int TOWER_LEAD = 3; // a tower so much higher than the scout's own hides what kinds there are

std::int64_t checkScouting(const Player& player, const March& march)
{
    const Cell cell = cellAt(player.world(), march.place());
    if (cell.lord != 0 && !cell.event)
        requireEnemy(player, cell.lord);
    if (cell.type == POINT_CITY && isShielded({player.world(), cell.lord, player.link()}))
        throw Refusal{"PROTECTED_PALYER"};
    const std::vector<Party> defenders = defendersAt(player, cell);
    if (defenders.empty() || cell.centre != march.target)
        throw Refusal{"NOT_VAILD_POINT"};
    return defenders.front().lord;
}

void sendScouts(Player& player, const Json& content)
{
    March march = plan(player, TEAM_SPY, content);
    march.speed = SPEED;
    march.bonus = speedBonus(march.armyType(), propertiesOf(player), {});
    march.way = march.timeThere();
    dispatch(player, march, false);
}

void lookAround(Player& player, March& march)
{
    World& world = player.world();
    const Cell cell = cellAt(world, march.place());
    const std::vector<Party> defenders = defendersAt(player, cell);
    ScoutReport found{
        .scout = player.id(), .place = cell.place, .target = defenders.front(), .tellsKinds = true};
    for (const Party& party : defenders | std::views::drop(1))
        for (const auto& [kind, count] : party.soldiers)
            found.target.soldiers[kind] += count;
    found.power = powerOf(world.config(), found.target.soldiers);
    if (const Player lord(world, found.target.lord); lord.id() != 0) {
        found.power = powerOf(lord);
        found.tellsKinds = towerLevel(lord) < towerLevel(player) + TOWER_LEAD;
        if (cell.type == POINT_CITY)
            found.stores = storesOf(lord);
        did(player, "spyPlayer");
    }
    report(&HearsOfWar::scouting, world, found);
    turnHome(world, march);
}

const Feature feature({
    .name = "scouting",
    .requests = {{MsgCode::WORLD_MAP_SPY, sendScouts}},
    .hooks = {MarchKind{
        .status = TEAM_SPY, .check = checkScouting, .arrive = lookAround, .hasSoldiers = false}},
});

} // namespace
} // namespace realm::war
