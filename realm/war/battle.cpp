#include "realm/war/battle.hpp"

#include "net/codes.hpp"
#include "realm/alliance/captives.hpp"
#include "realm/army/army.hpp"
#include "realm/army/upkeep.hpp"
#include "realm/cross/war.hpp"
#include "realm/deeds.hpp"
#include "realm/land/strongholds.hpp"
#include "realm/lord.hpp"
#include "realm/map/homes.hpp"
#include "realm/map/view.hpp"

#include <numeric>
#include <set>

namespace realm::war {
namespace {

// Of a hundred fallen, so many are only wounded.
constexpr int WOUNDED_BY_THE_WILD = 90, WOUNDED_IN_DEFENCE = 80, WOUNDED_IN_ATTACK = 70;

constexpr int DEFEAT = 98, VICTORY = 99; // the notices that the map shows as banners
constexpr int TOP_TIER = 10;
constexpr std::int64_t SOLDIERS_FOR_A_STONE = 4;                     // a siege engine breaks one alone
constexpr std::int64_t INFANTRY = 100, CAVALRY = 200, ARCHERS = 300; // and the tier: their ids

// A boss is as many soldiers as have its health, or as few as its strength says, who share all of it.
Party partyOf(const Config& config, const Cell& cell, const Event& event)
{
    if (event.row)
        return wildParty(concat("npc_fort_even:", event.row->id.number()), cell.centre, event.row->level,
                         event.row->npc);
    Party boss = wildParty(concat("npc_boss:", event.boss->id.number()), cell.centre, event.boss->level, 0);
    const SoldierId kind(INFANTRY + std::clamp(event.boss->level, 1, TOP_TIER));
    std::int64_t count = (event.left + config[kind].hp - 1) / config[kind].hp;
    if (event.boss->strength > 0 && count > event.boss->strength) {
        count = event.boss->strength;
        boss.properties["HpBigType5"] = double(event.left) / double(count * config[kind].hp) - 1;
    }
    boss.soldiers = {{kind, count}};
    boss.isOne = true;
    return boss;
}

// Who finds no bed dies after all.
void bookLosses(World& world, Member& member, FightKind ground)
{
    if (member.party.lord == 0)
        return;
    const Player lord(world, member.party.lord);
    const army::Place place =
        member.party.march || ground == FightKind::Stronghold ? army::Place::Away : army::Place::Home;
    army::lose(lord, place, member.outcome.count(&Fate::dead));
    if (const SoldierCounts hurt = member.outcome.count(&Fate::wounded); !hurt.empty())
        for (const auto& [kind, count] : army::wound(lord, place, hurt)) {
            member.outcome.stacks[kind].wounded -= count;
            member.outcome.stacks[kind].dead += count;
        }
}

std::vector<Member> book(World& world, std::vector<Party> parties, std::vector<PartyOutcome> outcomes,
                         FightKind ground)
{
    std::vector<Member> members;
    for (std::size_t i = 0; i < parties.size(); ++i)
        bookLosses(world, members.emplace_back(Member{std::move(parties[i]), std::move(outcomes[i])}),
                   ground);
    return members;
}

// What a beaten march has loaded goes home with its survivors, and is told to its lord either way.
void settleDefender(World& world, const Member& member, bool isBeaten)
{
    March march = findMarch(world, member.party.march).value();
    march.soldiers = member.outcome.count(&Fate::alive);
    if (isBeaten || march.soldiers.empty())
        turnHome(world, march);
    else
        keepAndTell(world, march);
}

void settleGarrison(World& world, Place place, const Member& member)
{
    land::Stronghold stronghold = land::strongholdAt(world, place).value();
    stronghold.soldiers = member.outcome.count(&Fate::alive);
    land::keepAndTell(world, stronghold);
}

bool hasSoldiers(const Party& party)
{
    return sumOf(party.soldiers) > 0;
}

void showFlash(World& world, Place place)
{
    for (const Player& viewer : watchersOf(world, place))
        viewer.send(MsgCode::WORLD_BATTLE_INFO, entryAt(place.tile));
}

void showResult(World& world, Place place, const std::vector<Member>& side, bool hasWon)
{
    std::set<std::int64_t> told{0};
    for (const Member& member : side)
        if (told.insert(member.party.lord).second)
            world.send(member.party.lord, MsgCode::ROLE_NOTICE,
                       JsonWriter().member("id", hasWon ? VICTORY : DEFEAT), Link(place.map));
}

void shareLoot(const Config& config, BattleReport& result, std::span<March> marches)
{
    std::vector<std::int64_t> rooms;
    for (const March& march : marches)
        rooms.push_back(roomIn(config, march));
    const std::int64_t all = std::max<std::int64_t>(1, std::reduce(rooms.begin(), rooms.end()));
    for (const auto& [item, count] : result.loot) {
        std::int64_t left = count;
        for (std::size_t i = marches.size(); i-- > 0;) { // the leader gets what doesn't divide
            const std::int64_t part =
                i == 0 ? left : wholePart(double(count) * double(rooms[i]) / double(all));
            addTo(marches[i].load, {{item, part}});
            addTo(result.attackers[i].loot, {{item, part}});
            left -= part;
        }
    }
}

void fightFor(const Player& leader, const Cell& cell, const Target& target, std::span<March> attackers)
{
    World& world = leader.world();
    BattleReport result = battle(world, attackers, defendersAt(leader, cell), target.ground);
    if (result.attackersWon) {
        std::int64_t room = 0;
        for (const March& march : attackers)
            room += roomIn(world.config(), march);
        result.loot = target.fall(leader, cell, room);
        shareLoot(world.config(), result, attackers);
    }
    conclude(world, result);
}

} // namespace

bool isOurs(const Player& player, const Cell& cell)
{
    const Target* const target = hookFor<Target>(cell);
    return target && target->isOurs && target->isOurs(player, cell);
}

Properties propertiesAtWar(const Player& lord)
{
    Properties properties = propertiesOf(lord.on(Link::Game));
    if (mapOf(lord) == CROSS_MAP)
        addTo(properties, cross::bonusOf(lord));
    return properties;
}

std::int64_t blowsOf(const Config& config, std::span<const March> attackers)
{
    std::int64_t soldiers = 0;
    for (const March& march : attackers)
        for (const auto& [kind, count] : march.soldiers)
            soldiers += count * (config[kind].bigType == SoldierKind::Siege ? SOLDIERS_FOR_A_STONE : 1);
    return (soldiers + SOLDIERS_FOR_A_STONE - 1) / SOLDIERS_FOR_A_STONE;
}

Party partyOf(const Player& lord, std::vector<ServantData> heroes)
{
    Party party{.lord = lord.id(),
                .name = nameOf(lord),
                .level = levelOf(lord),
                .home = cityOf(lord),
                .heroes = std::move(heroes),
                .properties = propertiesAtWar(lord),
                .isHungry = army::isHungry(lord)};
    addTo(party.properties, skillsOf(lord.config(), party.heroes));
    return party;
}

Party partyOf(World& world, const March& march)
{
    Party party = partyOf({world, march.lord, march.link()}, heroesOf(world, march));
    party.march = march.id;
    party.soldiers = march.soldiers;
    return party;
}

double attackOf(const Config& config, const Party& party)
{
    double attack = 0;
    for (const auto& [kind, count] : party.soldiers)
        attack += double(config[kind].attack * count) *
                  (1 + bonusOf(config, config[kind], party.properties).attack);
    return attack;
}

Party wildParty(std::string name, Tile tile, int level, std::int64_t count)
{
    const int tier = std::clamp(level, 1, TOP_TIER);
    const std::int64_t riders = count / 5, archers = count * 3 / 10;
    Party party{.name = std::move(name),
                .level = level,
                .home = tile,
                .soldiers = {{SoldierId(INFANTRY + tier), count - riders - archers},
                             {SoldierId(CAVALRY + tier), riders},
                             {SoldierId(ARCHERS + tier), archers}}};
    std::erase_if(party.soldiers, [](const auto& some) { return some.second == 0; });
    return party;
}

std::vector<Party> defendersAt(const Player& attacker, const Cell& cell)
{
    World& world = attacker.world();
    if (alliance::comesToRescue(attacker, cell))
        return {alliance::occupiersOf({world, cell.lord, attacker.link()})};
    std::vector<Party> parties;
    const Target* const target = hookFor<Target>(cell);
    if (cell.event)
        parties.push_back(partyOf(world.config(), cell, *cell.event));
    else if (target)
        parties.push_back(target->garrison(world, cell));
    for (const March& march : marchesStayingAt(world, cell.place))
        if (march.rally == 0 && areEnemies(attacker, march.lord))
            parties.push_back(partyOf(world, march));
    if (parties.size() > 1 && cell.type == POINT_NORMAL && !hasSoldiers(parties.front()))
        parties.erase(parties.begin());
    return parties;
}

std::int64_t wildDefendersAt(const Player& attacker, Place place)
{
    std::int64_t count = 0;
    for (const Party& party : defendersAt(attacker, cellAt(attacker.world(), place)))
        count += party.lord == 0 ? sumOf(party.soldiers) : 0;
    return count;
}

bool areEnemies(const Player& player, std::int64_t other)
{
    const OccState state = relationOf(player, other);
    return state == OCC_STATE_HOSTILE || state == OCC_STATE_CAPTIVE_ALLYED ||
           state == OCC_STATE_CAPTIVE_MATSTER_FAMILY;
}

void requireEnemy(const Player& player, std::int64_t other)
{
    if (!areEnemies(player, other))
        throw Refusal{other == player.id() ? "MINE_LAND" : "FAMILY_MEMBER_LAND"};
}

std::int64_t enemyStayingAt(const Player& player, Place place)
{
    for (const March& there : marchesStayingAt(player.world(), place))
        if (areEnemies(player, there.lord))
            return there.lord;
    return 0;
}

BattleReport battle(World& world, std::span<March> attackers, std::vector<Party> defenders, FightKind ground)
{
    std::vector<Party> parties;
    for (const March& march : attackers)
        parties.push_back(partyOf(world, march));
    return battle(world, attackers, std::move(parties), std::move(defenders), ground);
}

BattleReport battle(World& world, std::span<March> attackers, std::vector<Party> parties,
                    std::vector<Party> defenders, FightKind ground)
{
    const bool againstLords = std::ranges::any_of(defenders, &Party::lord);
    for (Party& party : parties)
        party.woundedPercent = againstLords ? WOUNDED_IN_ATTACK : WOUNDED_BY_THE_WILD;
    for (Party& party : defenders)
        party.woundedPercent = party.lord != 0 ? WOUNDED_IN_DEFENCE : 0;
    Outcome outcome = fight(world.config(), parties, defenders);

    BattleReport result{
        .place = attackers.front().place(), .ground = ground, .attackersWon = outcome.attackersWin};
    result.contest = std::ranges::any_of(defenders, hasSoldiers) ? NoFight::Fought : NoFight::Undefended;
    result.attackers = book(world, std::move(parties), std::move(outcome.attackers), ground);
    result.defenders = book(world, std::move(defenders), std::move(outcome.defenders), ground);
    if (result.contest == NoFight::Fought && result.place.map != SEA_MAP)
        showFlash(world, result.place);
    for (std::size_t i = 0; i < attackers.size(); ++i)
        attackers[i].soldiers = result.attackers[i].outcome.count(&Fate::alive);
    for (const Member& member : result.defenders)
        if (member.party.march)
            settleDefender(world, member, result.attackersWon);
        else if (ground == FightKind::Stronghold)
            settleGarrison(world, result.place, member);
    return result;
}

Member unharmed(Party party)
{
    PartyOutcome outcome;
    for (const auto& [kind, count] : party.soldiers)
        outcome.stacks[kind].alive = count;
    return {std::move(party), std::move(outcome)};
}

void conclude(World& world, const BattleReport& battle)
{
    const auto isLord = [](const Member& member) { return member.party.lord != 0; };
    const auto credit = [&](const std::vector<Member>& side, bool hasDefended) {
        for (const Member& member : side) {
            if (!isLord(member))
                continue;
            const Player lord(world, member.party.lord);
            if (const std::int64_t kills = member.outcome.kills(); kills > 0)
                did(lord, "pvpKillNum", kills);
            if (hasDefended && !battle.attackersWon)
                did(lord, "pvpDefVic");
        }
    };
    if (battle.contest == NoFight::Fought && std::ranges::any_of(battle.defenders, isLord)) {
        credit(battle.attackers, false);
        credit(battle.defenders, true);
    }
    report(&HearsOfWar::battle, world, battle);
    if (battle.contest != NoFight::Shielded) {
        showResult(world, battle.place, battle.attackers, battle.attackersWon);
        showResult(world, battle.place, battle.defenders, !battle.attackersWon);
    }
}

void assault(const Player& leader, std::span<March> attackers)
{
    World& world = leader.world();
    const Cell cell = cellAt(world, attackers.front().place());
    const Target& target = *hookFor<Target>(cell);
    if (target.storm)
        target.storm(leader, attackers);
    else
        fightFor(leader, cell, target, attackers);
    for (March& march : attackers)
        if (march.status != THRONE_DEFEND)
            turnHome(world, march);
}

void standGuard(World& world, March& march)
{
    if (const auto leave = kindOf(march).leave) // it steps out of its rally
        leave({world, march.lord, march.link()}, march);
    stay(world, march, THRONE_DEFEND);
}

} // namespace realm::war
