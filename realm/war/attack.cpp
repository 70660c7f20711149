// Attacks on land and on cities.
#include "data/config/currencies.hpp"
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/alliance/captives.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/lord.hpp"
#include "realm/shield.hpp"
#include "realm/war/battle.hpp"
#include "realm/war/city_defence.hpp"
#include "realm/war/events.hpp"

namespace realm::war {
namespace {

constexpr std::string_view LAND_LIMIT = "LandNumAdd";
constexpr int FIRST_LANDS = 4, LANDS_A_LEVEL = 2;
constexpr std::int64_t EXPERIENCE = 5; // for wild land, times its level squared
constexpr Millis TRUCE = 30min;        // on land that a lord has just taken from another

// --- Land ---

std::int64_t checkLand(const Player& player, const Cell& cell)
{
    if (!cell.land->isTaken || cell.land->wall)
        throw Refusal{"NOT_VAILD_POINT"};
    if (cell.lord != 0)
        requireEnemy(player, cell.lord);
    if (cell.status == LAND_PROTECTED)
        throw Refusal{"PROTECTED_LAND_TIME"};
    if (!bordersOn(player, cell.place))
        throw Refusal{"NOT_EXT_LAND"};
    if (std::ssize(landsOf(player, cell.place.map)) >= mostLandsOf(player))
        throw Refusal{"LAND_THAN_MAX", {}, Alert::Dialog};
    return cell.lord != 0 ? cell.lord : enemyStayingAt(player, cell.place);
}

Party garrisonOfLand(World& world, const Cell& cell)
{
    if (cell.lord != 0)
        return partyOf({world, cell.lord, Link(cell.place.map)});
    return wildParty(concat("npc_point:", cell.land->id.number()), cell.centre, cell.land->npclv,
                     cell.land->npc);
}

ItemAmounts takeLand(const Player& player, const Cell& cell, std::int64_t)
{
    holdLand(player, cell.place);
    did(player, "capLand", 1, cell.land->landlv);
    if (cell.lord == 0)
        return {{EXP_GET, EXPERIENCE * cell.land->landlv * cell.land->landlv}};
    Cell taken = cellAt(player.world(), cell.place);
    taken.status = LAND_PROTECTED;
    taken.statusEnds = player.now() + TRUCE;
    keepAndTell(player.world(), taken);
    return {};
}

void grantLands(Player& player, Properties& properties)
{
    properties[std::string(LAND_LIMIT)] += FIRST_LANDS + LANDS_A_LEVEL * levelOf(player);
}

// --- Cities ---

std::int64_t checkCity(const Player& player, const Cell& cell)
{
    if (alliance::comesToRescue(player, cell))
        return 0;
    requireEnemy(player, cell.lord);
    if (isShielded({player.world(), cell.lord, player.link()}))
        throw Refusal{"PROTECTED_PALYER"};
    return cell.lord;
}

// The same share of each resource.
ItemAmounts plunder(const Player& victor, const Cell& cell, std::int64_t room)
{
    const Player victim(victor.world(), cell.lord);
    const std::vector<ScoutReport::Store> stores = storesOf(victim);
    std::int64_t weight = 0;
    for (const ScoutReport::Store& store : stores)
        weight += store.plunder * weightOf(victor.config(), store.item);
    const double share = weight > room ? double(room) / double(weight) : 1;
    ItemAmounts loot;
    for (const ScoutReport::Store& store : stores)
        addTo(loot, {{store.item, std::int64_t(double(store.plunder) * share)}});
    take(victim, loot, Process::Lost);
    victim.on(victor.link()).send(MsgCode::ATTACKEDFAILED_SHOWFIR, entryAt(cell.centre).member("win", false));
    return loot;
}

ItemAmounts stormCity(const Player& victor, const Cell& cell, std::int64_t room)
{
    const Player lord(victor.world(), cell.lord, victor.link());
    if (alliance::comesToRescue(victor, cell)) {
        alliance::liberate(lord);
        return {};
    }
    ItemAmounts loot = plunder(victor, cell, room);
    alliance::breach(victor, lord);
    return loot;
}

// Each lord is credited with what he himself carries off. Who drives out occupiers plunders nobody.
void creditRaiders(World& world, const BattleReport& battle)
{
    if (battle.ground != FightKind::City || !battle.attackersWon || battle.defenders.front().party.lord == 0)
        return;
    for (const Member& raider : battle.attackers) {
        const Player lord(world, raider.party.lord);
        for (const auto& [item, count] : raider.loot)
            did(lord, "pillage", count, item.number());
        did(lord, "pvpCenterVic");
    }
}

// --- The march ---

// What it was sent for stays its aim, whatever comes to the tile or goes meanwhile.
bool goesForEvent(const Player& player, const March& march)
{
    return !march.id && cellAt(player.world(), march.place()).event;
}

std::int64_t checkAttack(const Player& player, const March& march)
{
    if (goesForEvent(player, march))
        return checkEvent(player, march);
    const Cell cell = cellAt(player.world(), march.place());
    const Target* const target = hookFor<Target>(cell);
    if (!target || cell.centre != march.target || cell.event)
        throw Refusal{"CAN_NOT_ATTACK"};
    return target->check(player, cell);
}

void depart(const Player& player, March& march)
{
    if (!goesForEvent(player, march))
        return;
    march.status = EXPED_STATE_PILLAGE;
    departForEvent(player, march);
}

void refuseToJoinWhomHeAttacks(const Player& player, const Alliance& wanted)
{
    for (const March& march : marchesOf(player))
        if (march.against != 0 && wanted.id != 0 &&
            alliance::idOf({player.world(), march.against}) == wanted.id)
            throw Refusal{"CAN_NOT_JOIN_FAMILY_BY_NORMAL_ATTACK"};
}

// On the cross-server map he may still be an enemy.
void spareNewAlly(const Player& lord, std::int64_t allianceId)
{
    for (March& march : marchesAgainst(lord))
        if (march.link() == Link::Game && alliance::idOf({lord.world(), march.lord}) == allianceId)
            turnBack(lord.world(), march, {"FAMILY_MEMBER_LAND"});
}

const Feature feature({
    .name = "attacks",
    .hooks = {MarchKind{.status = EXPED_STATE_OCC,
                        .check = checkAttack,
                        .depart = depart,
                        .arrive =
                            [](Player& player, March& march) {
                                assault(player, {&march, 1});
                            },
                        .thwarted = meetShield},
              alliance::MayJoin{refuseToJoinWhomHeAttacks}, alliance::Joined{spareNewAlly},
              Target{POINT_NORMAL, FightKind::Land, checkLand, garrisonOfLand, takeLand},
              Target{POINT_CITY, FightKind::City, checkCity,
                     [](World& world, const Cell& cell) {
                         return garrisonOf({world, cell.lord, Link(cell.place.map)});
                     },
                     stormCity},
              HearsOfWar{.battle = creditRaiders}},
    .grant = grantLands,
});

} // namespace

std::int64_t mostLandsOf(const Player& player)
{
    return wholePart(propertyOf(propertiesOf(player), LAND_LIMIT));
}

} // namespace realm::war
