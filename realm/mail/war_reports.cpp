// What comes of marches, as reports and event notices for the lords who took part.
#include "data/config/god_gifts.hpp"
#include "data/config/heroes.hpp"
#include "data/reports.hpp"
#include "data/resources.hpp"
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/army/army.hpp"
#include "realm/goods.hpp"
#include "realm/heroes/heroes.hpp"
#include "realm/lord.hpp"
#include "realm/mail/mail.hpp"
#include "realm/mail/mailbox.hpp"
#include "realm/mail/reports.hpp"
#include "realm/presence.hpp"
#include "realm/setups.hpp"
#include "realm/war/city_defence.hpp"

namespace realm {
namespace {

constexpr EventNoticeId LAND_TAKEN{2}, OWN_PART{12}, GATHERED{13}, CHEST_OPENED{14}, SPOILS{15},
    TURNED_BACK{20}, CAME_SECOND{21}, CITY_ATTACKED{32}, LAND_CONQUERED{37}, DUG_UP{102}, RALLY_OVER{286};

using Lines = std::vector<std::vector<std::int64_t>>;
using Side = std::vector<war::Member>;

Player lordOn(World& world, std::int64_t lord, Place place)
{
    return {world, lord, place.map == CROSS_MAP ? Link::Cross : Link::Game};
}

std::string pointOf(Place place)
{
    return concat(place.tile.x, ':', place.tile.y);
}

// Only what counts in a fight, each as [key, value].
std::vector<Json> fightingProperties(const Properties& properties)
{
    std::vector<Json> list;
    for (const auto& [key, value] : properties)
        if (value != 0 && (key.starts_with("Atk") || key.starts_with("Def") || key.starts_with("Hp") ||
                           key == PROPERTYVALUE_DAMAGE))
            list.push_back(Json::parse(concat("[\"", key, "\",", plainNumber(value), ']')).value_or(Json()));
    return list;
}

// What all reports begin with.
JsonWriter headOf(ReportRole role, Tile place, const war::Party& attacker, const war::Party& defender)
{
    return entryAt(place)
        .member("rType", int(role))
        .member("attacker", attacker.name)
        .member("alv", attacker.level)
        .member("defender", defender.name)
        .member("dlv", defender.level);
}

// --- Battles ---

JsonWriter summaryOf(const Config& config, const Side& side)
{
    war::Fate sum;
    std::optional<std::int64_t> trapsLost;
    for (const war::Member& member : side) {
        sum.kills += member.outcome.kills();
        for (const auto& [kind, fate] : member.outcome.stacks) {
            if (config[kind].isTrap()) {
                trapsLost = trapsLost.value_or(0) + fate.dead + fate.wounded;
                continue;
            }
            sum.alive += config[kind].bigType == SoldierKind::Ship ? 0 : fate.alive;
            sum.dead += fate.dead;
            sum.wounded += fate.wounded;
        }
    }
    const war::Party& first = side.front().party;
    JsonWriter summary;
    summary.member("x", first.home.x).member("y", first.home.y).member("kill", sum.kills);
    summary.member("lose", sum.dead).member("disabled", sum.wounded).member("alive", sum.alive);
    summary.member("loseAtkTrap", trapsLost).member("property", fightingProperties(first.properties));
    return summary;
}

JsonWriter summaryOf(const Config& config, const war::BattleReport& battle, const ItemAmounts& loot)
{
    Stock resources;
    ItemAmounts items;
    for (const auto& [item, count] : loot)
        if (const Resource* const resource = findResource(&Resource::item, item))
            resources.*resource->amount += count;
        else
            items.emplace_back(item, count);
    JsonWriter summary;
    for (const Resource& resource : RESOURCES)
        summary.member(resource.key, resources.*resource.amount);
    summary.member("itemList", asPairs(items));
    summary.member("attacker", summaryOf(config, battle.attackers));
    summary.member("defender", summaryOf(config, battle.defenders));
    return summary;
}

Lines linesOf(const Config& config, std::span<const war::Member> members)
{
    Lines lines;
    for (const war::Member& member : members) {
        for (std::size_t i = 0; i < member.party.heroes.size(); ++i) {
            const ServantData& hero = member.party.heroes[i];
            const std::int64_t kills = i < member.outcome.heroKills.size() ? member.outcome.heroKills[i] : 0;
            lines.push_back({config[hero.id].soldierId.number(), 1, 0, kills, 0, hero.step, hero.lv});
        }
        for (const bool traps : {false, true})
            for (const auto& [kind, fate] : member.outcome.stacks)
                if (config[kind].isTrap() == traps)
                    lines.push_back({kind.number(), fate.alive, fate.dead, fate.kills, fate.wounded});
        if (const BuildingId tower = member.party.tower.building; tower != BuildingId())
            lines.push_back({-tower.number(), 1, 0, member.outcome.towerKills, 0});
    }
    return lines;
}

std::vector<JsonWriter> armiesOf(const Config& config, const Side& side)
{
    std::vector<JsonWriter> armies;
    for (const war::Member& member : side)
        armies.push_back(
            JsonWriter().member("name", member.party.name).member("army", linesOf(config, {&member, 1})));
    return armies;
}

// A god-general's host is one even where a single lord has come.
bool areHosts(const war::BattleReport& battle)
{
    return battle.ground == FightKind::GodBattle || battle.ground == FightKind::GodStruck;
}

// Who attacks alone sees the defenders as one army, also where they see each other as members.
JsonWriter troopsOf(const Config& config, const war::BattleReport& battle)
{
    JsonWriter troops;
    if (battle.attackers.size() == 1)
        troops.member("attacker", linesOf(config, battle.attackers))
            .member("defender", linesOf(config, battle.defenders));
    if (areHosts(battle) || battle.attackers.size() > 1 || battle.defenders.size() > 1)
        troops.member("teamAttacker", armiesOf(config, battle.attackers))
            .member("teamDefneder", armiesOf(config, battle.defenders));
    return troops;
}

ReportRole roleOf(const war::BattleReport& battle, bool attacked)
{
    const bool isRally = areHosts(battle) || battle.attackers.size() > 1;
    if (attacked)
        return isRally ? ReportRole::RallyAttack : ReportRole::Attack;
    return isRally || battle.defenders.size() > 1 ? ReportRole::RallyDefence : ReportRole::Defence;
}

bool hasChangedHands(const World& world, const war::BattleReport& battle)
{
    if (battle.ground == FightKind::Stronghold) // it isn't taken, but razed
        return cellAt(world, battle.place).type != POINT_STRONG_HOLD;
    const bool isOnMap = battle.ground == FightKind::Land || battle.ground == FightKind::City;
    return battle.taken || (battle.attackersWon && isOnMap &&
                            cellAt(world, battle.place).lord == battle.attackers.front().party.lord);
}

std::optional<Alliance> allianceOf(World& world, const war::Party& party)
{
    return party.lord == 0 ? std::nullopt : alliance::of({world, party.lord});
}

JsonWriter headOf(World& world, const war::BattleReport& battle, bool attacked)
{
    const war::Party &attacker = battle.attackers.front().party, &defender = battle.defenders.front().party;
    const auto flagOf = [&world](const war::Party& party) {
        const std::optional<Alliance> own = allianceOf(world, party);
        return own ? own->flag : 0;
    };
    const LandRow& land = *cellAt(world, battle.place).land;
    const bool overLand = battle.ground == FightKind::Land;
    JsonWriter head = headOf(roleOf(battle, attacked), battle.place.tile, attacker, defender);
    head.member("win", attacked == battle.attackersWon ? 1 : 2);
    head.member("ft", int(battle.ground)).member("pt", int(battle.contest));
    head.member("loseArmy", int(battle.contest == NoFight::Fought)).member("npc", defender.lord == 0);
    head.member("nm", overLand ? concat("npc_point:", land.id.number()) : "nil");
    head.member("llv", overLand ? land.landlv : 0).member("tp", int(hasChangedHands(world, battle)));
    head.member("zm", battle.worn);
    head.member("aFamilyFlag", flagOf(attacker)).member("dFamilyFlag", flagOf(defender));
    head.member("atcNum", battle.attackers.size()).member("defNum", battle.defenders.size());
    return head;
}

std::vector<std::string> withAttacker(World& world, const war::Party& attacker,
                                      std::vector<std::string> values)
{
    if (const std::optional<Alliance> own = allianceOf(world, attacker))
        values.push_back(own->name);
    values.push_back(attacker.name);
    return values;
}

// As a value of a notice: the row that stands behind the name of who has no lord.
std::string valueOf(const war::Party& party)
{
    constexpr std::pair<std::string_view, std::string_view> ROWS[]{
        {"npc_point:", "18@"}, {"npc_fort_even:", "19@"}, {"npc_boss:", "114@"}};
    for (const auto& [kind, table] : ROWS)
        if (party.name.starts_with(kind))
            return concat(table, party.name.substr(kind.size()));
    return party.name;
}

void notifyOfBattle(World& world, const war::BattleReport& battle)
{
    const war::Party &attacker = battle.attackers.front().party, &defender = battle.defenders.front().party;
    const Player winner = lordOn(world, attacker.lord, battle.place);
    const Player holder = lordOn(world, defender.lord, battle.place);
    const LandRow& land = *cellAt(world, battle.place).land;
    const std::string name = concat("18@", land.id.number()), level = concat(land.landlv);
    const std::string place = pointOf(battle.place);
    // Who comes back later finds the report, which says when it was.
    const auto alarm = [&](EventNoticeId words, const std::vector<std::string>& values) {
        if (isSignedIn(holder))
            notify(holder, words, values);
    };
    if (battle.ground == FightKind::City) {
        alarm(CITY_ATTACKED, withAttacker(world, attacker, {}));
    } else if (battle.ground == FightKind::Land && hasChangedHands(world, battle)) {
        notify(winner, LAND_TAKEN, {name, level, place, concat(land.id.number())});
        std::vector<std::string> loss = withAttacker(world, attacker, {name, level});
        loss.push_back(place);
        alarm(LAND_CONQUERED, loss);
    } else if (defender.name.starts_with("npc_fort_even:") && !battle.loot.empty()) {
        notify(winner, SPOILS, {valueOf(defender), concat(defender.level), place, noticeOf(battle.loot)});
    }
}

// Who came alone against a lord has seen it in the report that pops up. Others hear of their own part.
void notifyOfParts(World& world, const war::BattleReport& battle)
{
    const war::Party& beaten = battle.defenders.front().party;
    if (beaten.lord != 0 && battle.attackers.size() == 1)
        return;
    for (const war::Member& member : battle.attackers)
        if (!member.loot.empty())
            notify(lordOn(world, member.party.lord, battle.place), OWN_PART,
                   {valueOf(beaten), concat(beaten.level), pointOf(battle.place), noticeOf(member.loot)});
}

// Gatherers who have been robbed at a carriage: what was taken, and from whom.
void reportRaid(World& world, const war::BattleReport& battle)
{
    const war::Party &robber = battle.attackers.front().party, &robbed = battle.defenders.front().party;
    const std::int64_t report = reports::keep(
        world, JsonWriter().member("item", asPairs(battle.loot)).member("army", asPairs(robbed.soldiers)));
    for (const ReportRole role : {ReportRole::Attack, ReportRole::Defence}) {
        const JsonWriter head = headOf(role, battle.place.tile, robber, robbed);
        mailbox::deliver(lordOn(world, role == ReportRole::Attack ? robber.lord : robbed.lord, battle.place),
                         {.type = MAILCARAVAN, .content = head.text(), .report = report});
    }
}

// Only that is worth interrupting them on the map.
bool isBetweenLords(const war::BattleReport& battle)
{
    return battle.attackers.front().party.lord != 0 && battle.defenders.front().party.lord != 0;
}

struct Report
{
    JsonWriter summary, troops;
    std::int64_t id = 0;
};

Report keepReport(World& world, const war::BattleReport& battle, const ItemAmounts& loot)
{
    Report report{summaryOf(world.config(), battle, loot), troopsOf(world.config(), battle)};
    report.id = reports::keep(world, report.summary, report.troops);
    return report;
}

void deliver(const Player& lord, const war::BattleReport& battle, const JsonWriter& head,
             const Report& report)
{
    const int errand = battle.ground == FightKind::Wilds ? EXPED_STATE_PILLAGE : EXPED_STATE_OCC;
    mailbox::deliver(lord,
                     {.type = MAILFIGHT, .content = head.text(), .process = errand, .report = report.id});
    if (isBetweenLords(battle))
        lord.send(MsgCode::BATTLE_INTERFACE, JsonWriter()
                                                 .member("share", head)
                                                 .member("index1", report.summary)
                                                 .member("index2", report.troops));
}

void reportBattle(World& world, const war::BattleReport& battle)
{
    std::map<ItemAmounts, Report> kept; // by the loot that each tells of
    for (const bool attacked : {true, false}) {
        const JsonWriter head = headOf(world, battle, attacked);
        std::set<std::int64_t> told{0};
        for (const war::Member& member : attacked ? battle.attackers : battle.defenders) {
            if (!told.insert(member.party.lord).second)
                continue;
            const ItemAmounts& loot = attacked && battle.attackers.size() > 1 ? member.loot : battle.loot;
            if (!kept.contains(loot))
                kept.emplace(loot, keepReport(world, battle, loot));
            deliver(lordOn(world, member.party.lord, battle.place), battle, head, kept.at(loot));
        }
    }
    if (isBetweenLords(battle) && battle.ground == FightKind::Wilds && !battle.loot.empty())
        reportRaid(world, battle);
    notifyOfBattle(world, battle);
    notifyOfParts(world, battle);
}

// --- Scouts ---

void writeForce(const Config& config, const war::ScoutReport& seen, bool traps, JsonWriter& out)
{
    Lines kinds;
    std::int64_t total = 0;
    for (const auto& [kind, count] : seen.target.soldiers)
        if (config[kind].isTrap() == traps && count > 0) {
            kinds.push_back({kind.number(), count});
            total += count;
        }
    const std::string_view key = traps ? "trap" : "army";
    if (seen.tellsKinds && total > 0)
        out.member(key, kinds);
    else
        out.member(key, JsonWriter().member("num", total));
}

JsonWriter findingsOf(const Config& config, const war::ScoutReport& seen)
{
    Lines stores;
    std::int64_t all = 0, plunder = 0;
    for (const war::ScoutReport::Store& store : seen.stores) {
        stores.push_back({store.item.number(), store.total, store.plunder});
        all += store.total;
        plunder += store.plunder;
    }
    JsonWriter found;
    found.member("npc", seen.target.lord == 0).member("fightPower", seen.power);
    found.member("item", stores).member("allResource", all).member("plunderingResource", plunder);
    writeForce(config, seen, false, found);
    writeForce(config, seen, true, found);
    if (const war::Tower& tower = seen.target.tower; tower.building != BuildingId())
        found.member("tower", std::vector<std::int64_t>{tower.building.number(), tower.attack, tower.shots});
    if (seen.tellsKinds)
        found.member("property", fightingProperties(seen.target.properties));
    return found;
}

void reportScouting(World& world, const war::ScoutReport& seen)
{
    const Player scout = lordOn(world, seen.scout, seen.place);
    const war::Party sender{.name = nameOf(scout), .level = levelOf(scout)};
    const auto tell = [&](const Player& lord, ReportRole role, const JsonWriter& found) {
        const JsonWriter head = headOf(role, seen.place.tile, sender, seen.target);
        mailbox::deliver(lord,
                         {.type = MAILSPY, .content = head.text(), .report = reports::keep(world, found)});
    };
    tell(scout, ReportRole::Attack, findingsOf(world.config(), seen));
    if (seen.target.lord != 0)
        tell(lordOn(world, seen.target.lord, seen.place), ReportRole::Defence, {});
}

// --- What needs no report ---

void notifyOfHaul(World& world, const war::HaulReport& haul)
{
    if (haul.goods.empty())
        return;
    const Player lord = lordOn(world, haul.lord, haul.place);
    const LandRow& land = *cellAt(world, haul.place).land;
    const std::string place = pointOf(haul.place), goods = noticeOf(haul.goods);
    if (haul.kind == war::HaulReport::Dug)
        notify(lord, DUG_UP, {concat("18@", land.id.number()), concat(land.landlv), place, goods});
    else
        notify(lord, haul.kind == war::HaulReport::Found ? CHEST_OPENED : GATHERED,
               {concat("19@", haul.event.number()), concat(world.config()[haul.event].level), place, goods});
}

void notifyOfReturn(const Player& lord, Place place, const Refusal& why)
{
    const bool isTaken = why.alert == "OTHER_PLAYER_POINT" || why.alert == "FRIENDLY_COLLECTIONTING";
    const bool isGone = why.alert == "TEAM_NOT_THE_SAME_TARGET";
    notify(lord, isTaken ? CAME_SECOND : isGone ? RALLY_OVER : TURNED_BACK, {pointOf(place)});
}

// --- Set-ups: reports of what never happened ---

war::Party doubleOf(const Player& lord, std::string_view name)
{
    war::Party party = war::garrisonOf(lord);
    party.lord = 0;
    party.name = name;
    party.home.x += 8;
    for (auto& [kind, count] : party.soldiers)
        count = count * 2 / 3;
    return party;
}

void stageBattle(Player& player, Words& words)
{
    std::vector<war::Party> attackers{war::garrisonOf(player)};
    const std::vector<war::Party> defenders{doubleOf(player, words.word())};
    for (const std::int64_t members = words.numberOr(1); std::ssize(attackers) < members;)
        attackers.push_back(doubleOf(player, concat("Ally ", attackers.size())));
    for (war::Party& party : attackers) {
        party.tower = {};
        std::erase_if(party.soldiers,
                      [&](const auto& stack) { return player.config()[stack.first].isTrap(); });
    }
    attackers[0].heroes = heroes::all(player);
    attackers[0].heroes.resize(std::min<std::size_t>(attackers[0].heroes.size(), 2));
    const war::Outcome outcome = war::fight(player.config(), attackers, defenders);
    war::BattleReport battle{.place = {defenders[0].home},
                             .ground = FightKind::City,
                             .attackersWon = outcome.attackersWin,
                             .defenders = {{defenders[0], outcome.defenders[0]}},
                             .loot = asItems({.food = 12400, .wood = 8600})};
    for (std::size_t i = 0; i < attackers.size(); ++i)
        battle.attackers.push_back({attackers[i], outcome.attackers[i]});
    battle.attackers.front().loot = battle.loot;
    reportBattle(player.world(), battle);
}

void stageScouting(Player& player, Words& words)
{
    war::ScoutReport seen{.scout = player.id(), .place = {}, .target = doubleOf(player, words.word())};
    seen.place.tile = seen.target.home;
    seen.power = powerOf(player);
    seen.tellsKinds = true;
    seen.stores = war::storesOf(player);
    reportScouting(player.world(), seen);
}

void stageRaid(Player& player, Words& words)
{
    const ItemAmounts cargo{{FOOD_GET, words.number()}};
    const JsonWriter guards = JsonWriter().member("num", words.number());
    const war::Party robber = war::garrisonOf(player);
    const war::Party robbed{.name = std::string(words.rest()), .level = 1};
    const JsonWriter head = headOf(ReportRole::Attack, {robber.home.x + 2, robber.home.y}, robber, robbed);
    const std::int64_t report =
        reports::keep(player.world(), JsonWriter().member("item", asPairs(cargo)).member("army", guards));
    mailbox::deliver(player, {.type = MAILCARAVAN, .content = head.text(), .report = report});
}

const Feature feature({
    .name = "warReports",
    .hooks = {war::HearsOfWar{.battle = reportBattle,
                              .scouting = reportScouting,
                              .haul = notifyOfHaul,
                              .turnedBack = notifyOfReturn},
              Setup{"battle-report", "FOE [MEMBERS]", "mails the report of a battle that costs nothing",
                    stageBattle},
              Setup{"scout-report", "FOE", "mails what scouts would find of a lord like this one",
                    stageScouting},
              Setup{"raid-report", "FOOD GUARDS NAME", "mails the report of a raid on a carriage",
                    stageRaid}},
});

} // namespace
} // namespace realm
