#include "realm/sea/assault.hpp"

#include "realm/lord.hpp"
#include "realm/sea/ships.hpp"
#include "realm/sea/war.hpp"
#include "realm/war/battle.hpp"

namespace realm::sea {
namespace {

constexpr Millis PROTECTION = 5min;        // of a stronghold that has just been taken
constexpr int POINTS_A_RANK = 5;           // for the force that takes one
constexpr int LEAST_DAMAGE = 5;            // percent of a ship's health, in any battle
constexpr int DAMAGE_WITH_ALL_FALLEN = 50; // and on top of it

// What research has improved at sea counts for all lines.
war::Party atSea(war::Party party)
{
    const double attack = propertyOf(party.properties, "SeaAttack");
    const double defense = propertyOf(party.properties, "SeaDefense");
    party.properties["AtkBigType5"] += attack;
    party.properties["DefBigType5"] += defense;
    return party;
}

std::vector<war::Party> defendersOf(World& world, const Hold& hold, Place place)
{
    const ShipNpcRow& row = world.config()[hold.id];
    std::vector parties{war::wildParty(concat("npc_ship:", row.id.number()), place.tile, row.level,
                                       std::int64_t(row.npc) * hold.hp / Hold::WHOLE)};
    for (const war::March& reinforcement : war::marchesStayingAt(world, place))
        parties.push_back(atSea(war::partyOf(world, reinforcement)));
    return parties;
}

// The ship is no soldier of the lord's, so it fights as a party of its own, as far as it is manned; the
// report has it among his.
war::BattleReport fightFor(const Player& player, war::March& fleet, const Hold& hold)
{
    World& world = player.world();
    const ShipRow& ship = *shipOf(player).row;
    const war::Party crew = atSea(war::partyOf(world, fleet));
    war::Party hull{.soldiers = {{ship.soldierId, 1}}, .properties = crew.properties};
    const double manned = std::min(1., double(sumOf(fleet.soldiers)) / ship.bingli);
    for (const char* const figure : {"AtkBigType5", "HpBigType5"})
        hull.properties[figure] = (1 + hull.properties[figure]) * manned - 1;
    war::BattleReport report = war::battle(world, std::span(&fleet, 1), {crew, hull},
                                           defendersOf(world, hold, fleet.place()), FightKind::Fort);
    report.attackers.front().outcome.stacks[ship.soldierId] = {
        .alive = 1, .kills = report.attackers.back().outcome.kills()};
    report.attackers.pop_back();
    // A report leads to its place, and no map has the sea's.
    report.place = {crew.home};
    report.defenders.front().party.home = crew.home;
    return report;
}

std::int64_t percentOf(std::int64_t part, std::int64_t whole)
{
    return whole > 0 ? 100 * part / whole : 0;
}

} // namespace

void assault(const Player& player, war::March& fleet)
{
    World& world = player.world();
    const Config& config = world.config();
    const ShipNpcRow& stronghold = *seaStrongholdAt(config, fleet.target);
    const OceanAreaRow& area = *seaAreaAt(config, fleet.target);
    const int force = combatant(player).force;
    const Hold before = holdOf(world, stronghold.id);
    const std::int64_t aboard = sumOf(fleet.soldiers);

    war::BattleReport report = fightFor(player, fleet, before);
    const std::int64_t fallen = percentOf(aboard - sumOf(fleet.soldiers), aboard);
    damageShip(player, shipOf(player).row->hp * (LEAST_DAMAGE + DAMAGE_WITH_ALL_FALLEN * fallen / 100) / 100);

    const std::int64_t standing = sumOf(report.defenders.front().outcome.count(&war::Fate::alive));
    Hold after = before;
    after.hp = std::clamp(int(percentOf(standing, stronghold.npc)), 1, before.hp);
    if (report.attackersWon)
        after = {.id = before.id, .force = force, .protectedUntil = world.now() + PROTECTION};
    keep(world, after);

    report.worn = report.attackersWon ? before.hp : before.hp - after.hp;
    report.taken = report.attackersWon;
    contribute(player, stronghold.rank * std::max<std::int64_t>(1, report.worn));
    for (const war::Member& defender : report.defenders)
        contribute({world, defender.party.lord}, stronghold.rank);
    recordBattle(world, JsonWriter()
                            .member("uid", player.id())
                            .member("name", nameOf(player))
                            .member("isWin", int(report.attackersWon))
                            .member("strongholdId", stronghold.id)
                            .member("seaAreaId", area.id)
                            .member("groupId", force)
                            .member("oldGroupId", before.force)
                            .member("occupancy", occupancyOf(world, area, force))
                            .member("hp", after.hp)
                            .member("ownHp", shipOf(player).hp()));
    if (report.attackersWon)
        score(world, force, POINTS_A_RANK * stronghold.rank);
    war::report(&war::HearsOfWar::battle, world, report);
}

} // namespace realm::sea
