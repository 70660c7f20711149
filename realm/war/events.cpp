#include "realm/war/events.hpp"

#include "data/config/constants.hpp"
#include "data/config/currencies.hpp"
#include "net/codes.hpp"
#include "realm/deeds.hpp"
#include "realm/land/holding.hpp"
#include "realm/map/view.hpp"
#include "realm/pace.hpp"
#include "realm/war/battle.hpp"

#include <cmath>

namespace realm::war {
namespace {

enum EventKind // the subject of the deed "event"
{
    A_CARRIAGE = 1,
    BANDITS = 2,
    A_CHEST = 3
};

constexpr std::int64_t EXPERIENCE = 10;         // for bandits, times their level squared
constexpr std::int64_t HEALTH_FOR_A_POINT = 50; // of experience, off a boss
constexpr std::int64_t TELLING_WOUND = 2000;    // a boss drops nothing for less
constexpr int LUCKY_EVERY = 10;                 // of the carriages that a lord begins to load
constexpr Millis CARRIAGES_STAY = 6h;           // who comes back to one meanwhile has begun it already

bool areBandits(const Cell& cell)
{
    return cell.event && cell.event->row && cell.event->row->type == EVENTSKIPLAYER_LIUKOU;
}

std::int64_t banditsLeft(const Player& player)
{
    const std::int64_t aDay = wholePart(constant(player.config(), ConstKey::CK_ROVING_BANDITS_COUNT));
    return std::max<std::int64_t>(0, aDay - tally(player, "event", BANDITS, today(player)));
}

void tellBanditsLeft(const Player& player)
{
    player.sendIfNew(MsgCode::ROVING_BANDITS_COUNT_UPDATE, JsonWriter().member("nm", banditsLeft(player)));
}

// One of each that the cell's panel shows.
ItemAmounts lootOf(const MapEventRow& row)
{
    ItemAmounts loot;
    for (const ItemId item : row.lootInfo)
        loot.emplace_back(item, 1);
    return loot;
}

void count(const Player& player, EventKind kind)
{
    did(player, "explore");
    did(player, "event", 1, kind);
}

ItemAmounts breakUpCamp(const Player& player, const Cell& cell)
{
    const MapEventRow& row = *cell.event->row;
    endEvent(player.world(), cell.place);
    count(player, BANDITS);
    tellBanditsLeft(player);
    ItemAmounts loot = lootOf(row);
    loot.emplace_back(EXP_GET, EXPERIENCE * row.level * row.level);
    return loot;
}

ItemAmounts lootOf(const Event& boss, std::int64_t wounds)
{
    ItemAmounts loot;
    addTo(loot, {{EXP_GET, wounds / HEALTH_FOR_A_POINT}});
    if (wounds >= TELLING_WOUND)
        addTo(loot, boss.boss->drop);
    if (boss.left == 0 && wounds > 0)
        addTo(loot, boss.boss->spoils);
    return loot;
}

// A boss is one: what it has lost and has left is health. The kills, too, add up to what it has lost.
void countHealth(BattleReport& result, std::int64_t left, std::int64_t lost)
{
    std::int64_t kills = 0;
    for (const Member& member : result.attackers)
        kills += member.outcome.kills();
    const double share = double(lost) / double(std::max<std::int64_t>(1, kills));
    std::int64_t soldiers = 0, health = 0; // so far
    const auto inHealth = [&](std::int64_t& killed) {
        soldiers += killed;
        killed = std::llround(double(soldiers) * share) - health;
        health += killed;
    };
    for (Member& member : result.attackers) {
        for (auto& [kind, fate] : member.outcome.stacks)
            inHealth(fate.kills);
        std::ranges::for_each(member.outcome.heroKills, inHealth);
    }
    Member& boss = result.defenders.front();
    for (auto& [kind, fate] : boss.outcome.stacks)
        fate = {.alive = left, .dead = lost, .kills = fate.kills};
    boss.party.properties.clear(); // which gave its soldiers that health
    result.worn = lost;
}

// Its wounds stay, whoever wins. Each attacker is rewarded for his part of them.
void woundBoss(World& world, const Cell& cell, BattleReport& result, std::span<March> attackers)
{
    Event boss = *cell.event;
    std::int64_t blows = 0;
    for (const Member& member : result.attackers)
        blows += member.outcome.damage;
    // A battle is also won by who is less hurt when it ends, but that fells no boss.
    const bool falls = result.attackersWon && 4 * blows >= 3 * boss.left;
    std::int64_t wounds = falls ? boss.left : std::min(boss.left, blows);
    boss.left -= wounds;
    countHealth(result, boss.left, wounds);
    if (boss.left > 0)
        keepAndTell(world, cell.place, boss);
    else
        endEvent(world, cell.place);
    for (std::size_t i = 0; i < attackers.size(); ++i) {
        const std::int64_t own = result.attackers[i].outcome.damage;
        const std::int64_t part =
            own == blows ? wounds : wholePart(double(wounds) * double(own) / double(blows));
        blows -= own;
        wounds -= part;
        did({world, attackers[i].lord}, "bossDamage", part, boss.boss->id.number());
        const ItemAmounts& loot = result.attackers[i].loot = lootOf(boss, part);
        addTo(attackers[i].load, loot);
        addTo(result.loot, loot);
    }
}

std::optional<March> gathererAt(const World& world, Place place)
{
    for (const March& march : marchesStayingAt(world, place))
        if (march.status == EXPED_STATE_COLLECTING)
            return march;
    return {};
}

// True where the march has the event to itself afterwards.
bool clearTheWay(const Player& player, March& march, const Cell& cell)
{
    World& world = player.world();
    if (cell.event->boss) {
        fightBoss(player, {&march, 1});
        return false;
    }
    std::vector<Party> defenders = defendersAt(player, cell);
    if (defenders.front().soldiers.empty())
        return true;
    const std::optional<March> gatherer = gathererAt(world, cell.place);
    BattleReport result = battle(world, {&march, 1}, std::move(defenders), FightKind::Wilds);
    march.stamina = 0;
    if (result.attackersWon && areBandits(cell))
        result.loot = breakUpCamp(player, cell);
    else if (result.attackersWon && gatherer)
        result.loot = robGatherers(world, *gatherer, *cell.event, roomIn(world.config(), march));
    addTo(march.load, result.loot);
    conclude(world, result);
    return result.attackersWon && !areBandits(cell);
}

void openChest(const Player& player, March& march, const MapEventRow& chest)
{
    World& world = player.world();
    const HaulReport haul{player.id(), march.place(), HaulReport::Found, chest.id, lootOf(chest)};
    addTo(march.load, haul.goods);
    endEvent(world, march.place());
    count(player, A_CHEST);
    report(&HearsOfWar::haul, world, haul);
    turnHome(world, march);
}

MarchKind toAnEvent(MarchStatus status)
{
    return {.status = status, .check = checkEvent, .depart = departForEvent, .arrive = arriveAtEvent};
}

const Feature feature({
    .name = "map events",
    .hooks = {toAnEvent(EXPED_STATE_PILLAGE), toAnEvent(BOSS_OCCUPATION), toAnEvent(SPRING_FESTIVAL_ATTACK),
              toAnEvent(MUMBO_ATTACK), InView{[](const Player& viewer, Area) { tellBanditsLeft(viewer); }}},
    .describe = [](Player& player,
                   JsonWriter& record) { record.member("rovingBanditsCount", banditsLeft(player)); },
});

} // namespace

std::int64_t checkEvent(const Player& player, const March& march)
{
    const Cell cell = cellAt(player.world(), march.place());
    if (!cell.event)
        throw Refusal{"NOT_FOUND_EVENT"};
    land::checkShared(player, cell);
    if (cell.event->boss && cell.event->boss->type == 0)
        throw Refusal{"ONLY_BY_RALLY"};
    if (areBandits(cell) && banditsLeft(player) == 0)
        throw Refusal{"ATTACK_ROVING_BANDITS_NUM_NOT_ENOUGH"};
    if (const std::optional<March> gatherer = gathererAt(player.world(), cell.place)) {
        if (!areEnemies(player, gatherer->lord))
            throw Refusal{gatherer->lord == player.id() ? "ARMY_EXITS" : "FRIENDLY_COLLECTIONTING"};
        return gatherer->lord;
    }
    if (const std::int64_t enemy = enemyStayingAt(player, cell.place); enemy != 0)
        return enemy;
    return areEnemies(player, cell.lord) ? cell.lord : 0;
}

void fightBoss(const Player& leader, std::span<March> attackers)
{
    World& world = leader.world();
    const Cell cell = cellAt(world, attackers.front().place());
    BattleReport result = battle(world, attackers, defendersAt(leader, cell), FightKind::Boss);
    woundBoss(world, cell, result, attackers);
    conclude(world, result);
}

void departForEvent(const Player& player, March& march)
{
    if (areBandits(cellAt(player.world(), march.place())))
        march.stamina = banditsStamina(player.config());
}

void arriveAtEvent(Player& player, March& march)
{
    World& world = player.world();
    const bool isOpen = clearTheWay(player, march, cellAt(world, march.place()));
    const std::optional<Event> event = cellAt(world, march.place()).event; // gatherers may have emptied it
    if (!isOpen || !event)
        return turnHome(world, march);
    if (!event->row->isCarriage())
        return openChest(player, march, *event->row);
    if (takeTurn(player, concat("carriage ", march.target.x, ',', march.target.y), CARRIAGES_STAY)) {
        count(player, A_CARRIAGE);
        march.isLucky = tally(player, "event", A_CARRIAGE) % LUCKY_EVERY == 0;
    }
    beginGathering(player, march);
}

} // namespace realm::war
