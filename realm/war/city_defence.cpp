#include "realm/war/city_defence.hpp"

#include "data/resources.hpp"
#include "realm/army/army.hpp"
#include "realm/city/buildings.hpp"
#include "realm/goods.hpp"
#include "realm/heroes/heroes.hpp"
#include "realm/war/battle.hpp"

namespace realm::war {
namespace {

constexpr int WALL_A_LEVEL = 3; // percent, of the gate
constexpr int TOWER_ATTACK = 20, TOWER_ATTACK_A_LEVEL = 4;
constexpr std::int64_t HIDDEN = 200; // of load, for each level of the town centre squared

} // namespace

Party garrisonOf(const Player& lord)
{
    Party party = partyOf(lord, heroes::onTheWall(lord));
    party.soldiers = army::at(lord, army::Place::Home);
    party.wall = WALL_A_LEVEL * highestOf(lord, BUILDING_TYPE_DOOR).level;
    if (const BuildingRow& tower = highestOf(lord, BUILDING_TYPE_TOWER); tower.level > 0)
        party.tower = {tower.id, TOWER_ATTACK + TOWER_ATTACK_A_LEVEL * tower.level,
                       std::max(tower.level, tower.level * tower.level / 3)}; // as armies grow
    return party;
}

std::vector<ScoutReport::Store> storesOf(const Player& lord)
{
    const std::int64_t level = centreLevel(lord);
    std::vector<ScoutReport::Store> stores;
    for (const Resource& resource : RESOURCES) {
        const std::int64_t total = owned(lord, resource.item);
        const std::int64_t hidden = HIDDEN * level * level / weightOf(lord.config(), resource.item);
        stores.push_back({resource.item, total, std::max<std::int64_t>(0, total - hidden) / 2});
    }
    return stores;
}

int towerLevel(const Player& lord)
{
    return highestOf(lord, BUILDING_TYPE_TOWER).level;
}

bool meetShield(const Player& player, const March& march, const Refusal& why)
{
    if (why.alert != "PROTECTED_PALYER" || march.against == 0)
        return false;
    World& world = player.world();
    BattleReport met{.place = march.place(), .ground = FightKind::City, .contest = NoFight::Shielded};
    for (const March& attacker : march.rally != 0 ? marchesOfRally(world, march.rally) : std::vector{march})
        met.attackers.push_back(unharmed(partyOf(world, attacker)));
    met.defenders.push_back(unharmed(partyOf({world, march.against})));
    conclude(world, met);
    return true;
}

} // namespace realm::war
