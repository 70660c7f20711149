// Soldiers on their way into a stronghold or out of it, and attacks on one.
#include "realm/land/strongholds.hpp"
#include "realm/map/homes.hpp"
#include "realm/properties.hpp"
#include "realm/shield.hpp"
#include "realm/war/battle.hpp"

namespace realm::land {
namespace {

constexpr std::string_view MENDED = "stronghold mended";
constexpr Millis MENDING = 4h; // after the last defeat
constexpr int DEFEATS_TO_RAZE = 2;

// --- Moving soldiers ---

std::int64_t checkMove(const Player& player, const war::March& march)
{
    if (march.target == march.origin)
        throw Refusal{"NOT_VAILD_POINT"};
    if (march.target == homeOf(player))
        return 0;
    const std::optional<Stronghold> hold = quartersAt(player, march.place());
    if (!hold)
        throw Refusal{"STRONG_HOLD_NOT_FOUND"};
    if (sumOf(march.soldiers) > roomIn(player.config(), *hold))
        throw Refusal{"STRONG_HOLD_FULL"};
    return 0;
}

// The roads of the stronghold that they go to speed them up; on the way home, of the one that they leave.
void departOnRoads(const Player& player, war::March& march)
{
    checkMove(player, march);
    const Config& config = player.config();
    const Tile tile = march.target == homeOf(player) ? march.origin : march.target;
    const Properties skills = skillsOf(config, war::heroesOf(player.world(), march), march.pet);
    march.bonus = speedBonus(ARMYTYPEPVEANDPVP, propertiesOf(player), skills) +
                  config[quartersAt(player, {tile, march.map}).value().level].speed / 100.;
    march.way = march.timeThere();
}

void moveIn(Player& player, war::March& march)
{
    march.origin = march.target;
    war::disband(player.world(), march);
}

// --- Attacks ---

std::int64_t checkAttack(const Player& player, const Cell& cell)
{
    war::requireEnemy(player, cell.lord);
    if (isShielded({player.world(), cell.lord}))
        throw Refusal{"PROTECTED_LAND_TIME"};
    return cell.lord;
}

war::Party garrisonOf(World& world, const Cell& cell)
{
    war::Party party = war::partyOf({world, cell.lord});
    party.soldiers = strongholdAt(world, cell.place).value().soldiers;
    return party;
}

// Tells what it has lost.
std::int64_t breach(World& world, Place place)
{
    Stronghold hold = strongholdAt(world, place).value();
    const std::int64_t whole = world.config()[hold.level].defense;
    const std::int64_t worn = std::min(whole - hold.damage, (whole + DEFEATS_TO_RAZE - 1) / DEFEATS_TO_RAZE);
    hold.damage += worn;
    if (hold.damage >= whole) {
        remove(world, hold, true);
    } else {
        keepAndTell(world, hold);
        world.setTimer(MENDED, HOME_GRID.tile(hold.tile).number(), world.now() + MENDING, hold.lord);
    }
    return worn;
}

void storm(const Player& leader, std::span<war::March> attackers)
{
    World& world = leader.world();
    const Place place = attackers.front().place();
    war::BattleReport result =
        war::battle(world, attackers, war::defendersAt(leader, cellAt(world, place)), FightKind::Stronghold);
    if (result.attackersWon)
        result.worn = breach(world, place);
    war::conclude(world, result);
}

void mend(Player& player, std::int64_t tileId)
{
    const Tile tile{HOME_GRID.x(TileId(tileId)), HOME_GRID.y(TileId(tileId))};
    std::optional<Stronghold> hold = strongholdAt(player.world(), {tile});
    if (!hold || hold->lord != player.id())
        return;
    hold->damage = 0;
    keepAndTell(player.world(), *hold);
}

const Feature feature({
    .name = "garrisons",
    .timers = {{MENDED, mend}},
    .hooks = {war::MarchKind{.status = EXPED_STATE_MOBILIZE,
                             .check = checkMove,
                             .depart = departOnRoads,
                             .arrive = moveIn},
              war::Target{POINT_STRONG_HOLD, FightKind::Stronghold, checkAttack, garrisonOf, nullptr, storm}},
});

} // namespace
} // namespace realm::land
