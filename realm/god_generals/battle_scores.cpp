// What a round of the battle brings: damage, and with it merit, ranks and rewards.
#include "data/config/constants.hpp"
#include "data/config/currencies.hpp"
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/buffs.hpp"
#include "realm/chat/chat.hpp"
#include "realm/god_generals/battle.hpp"
#include "realm/goods.hpp"
#include "realm/lord.hpp"
#include "realm/mail/mail.hpp"
#include "realm/neighbours.hpp"
#include "realm/war/battle.hpp"

namespace realm::god_battle {
namespace {

using war::March;

constexpr std::int64_t DAMAGE_FOR_A_MERIT = 100;
constexpr std::size_t MOST_RANKS = 100;
constexpr std::int64_t EMBLEMS_OF_WINNERS = 60, EMBLEMS_OF_LOSERS = 20;
constexpr std::int64_t EMBLEMS_OF_THE_FIRST_BLOW = 15, EMBLEMS_OF_THE_LAST_BLOW = 40;
constexpr Millis FAVOUR_LASTS = 4h;
constexpr MailTemplateId MAIL_WON{14}, MAIL_LOST{15}, MAIL_RANK_OF_WINNERS{17}, MAIL_RANK_OF_LOSERS{18};
constexpr MailTemplateId MAIL_LAST_BLOW{16}, MAIL_FIRST_BLOW{19};
constexpr NoticeId GOD_FELLED{807}, HOST_BEATEN{811};

enum Claim // `st` of a step of merit
{
    UNMET = 0,
    CLAIMED = 1,
    CLAIMABLE = 2
};

// What all mails of the battle take.
std::vector<std::string> namesOf(const Battle& battle, Side side)
{
    return {concat(battle.row->sides[side].heroId.number()), concat(battle.row->id.number()), letterOf(side)};
}

// The first at a god-general and the one that fells him; before it is scored.
void honourBlow(const Player& lord, const Battle& battle, Side side, std::int64_t damage)
{
    const Side struck = 1 - side;
    const SoldierId god = battle.row->sides[struck].heroId;
    const std::int64_t left = battleOf(lord.world(), battle.run).hp[struck];
    if (damage > 0 && left == fullHealthOf(lord.config(), god))
        mail(lord, MAIL_FIRST_BLOW, {{SACRED_EMBLEM, EMBLEMS_OF_THE_FIRST_BLOW}}, namesOf(battle, struck));
    if (left == 0 || damage < left)
        return;
    mail(lord, MAIL_LAST_BLOW, {{SACRED_EMBLEM, EMBLEMS_OF_THE_LAST_BLOW}}, namesOf(battle, struck));
    chat::broadcast(lord.world(), GOD_FELLED,
                    {letterOf(side), concat(god.number()), concat(battle.row->id.number())}, mayTakePart);
}

void score(World& world, const Battle& battle, Side side, std::int64_t lord, std::int64_t damage)
{
    honourBlow({world, lord}, battle, side, damage);
    world.db().run("INSERT INTO god_damage VALUES (?, ?, ?, ?)"
                   " ON CONFLICT DO UPDATE SET damage = damage + excluded.damage",
                   battle.run.number, int(side), lord, damage);
    did({world, lord}, "godBattle", damage);
}

// The sides take turns at attacking, since defenders lose fewer for good.
void clash(World& world, const Battle& battle, std::array<std::vector<March>, 2>& hosts)
{
    const Side attacking = Side(battle.run.phase / 3 + battle.run.number) % 2, defending = 1 - attacking;
    std::vector<war::Party> defenders;
    for (const March& march : hosts[defending])
        defenders.push_back(war::partyOf(world, march));
    const war::BattleReport result =
        war::battle(world, hosts[attacking], std::move(defenders), FightKind::GodBattle);
    for (const war::Member& member : result.attackers)
        score(world, battle, attacking, member.party.lord, member.outcome.damage);
    for (const war::Member& member : result.defenders)
        score(world, battle, defending, member.party.lord, member.outcome.damage);
    war::conclude(world, result);
    chat::broadcast(world, HOST_BEATEN,
                    {letterOf(result.attackersWon ? attacking : defending), concat(battle.row->id.number())},
                    mayTakePart);
    hosts[defending] = hostOf(world, battle, defending); // the beaten have turned home
    if (result.attackersWon)
        return;
    for (March& march : std::exchange(hosts[attacking], {}))
        war::turnHome(world, march);
}

// A host strikes at the other side's god-general and goes home.
void strike(World& world, const Battle& battle, Side side, std::span<March> host)
{
    if (host.empty())
        return;
    war::BattleReport report{
        .place = host.front().place(), .ground = FightKind::GodStruck, .attackersWon = true};
    for (March& march : host) {
        war::Party party = war::partyOf(world, march);
        const std::int64_t blows = wholePart(war::attackOf(world.config(), party));
        report.worn += blows;
        report.attackers.push_back(war::unharmed(std::move(party)));
        score(world, battle, side, march.lord, blows);
        war::turnHome(world, march);
    }
    const SoldierId god = battle.row->sides[1 - side].heroId;
    report.defenders = {
        war::unharmed({.name = concat("npc_hero_fight:", god.number(), ':', battle.row->id.number()),
                       .soldiers = {{god, battleOf(world, battle.run).hp[1 - side]}}})};
    war::report(&war::HearsOfWar::battle, world, report);
}

// --- Requests ---

Battle shown(const World& world)
{
    const Battle battle = current(world);
    if (!battle.isShown())
        throw Refusal{"HERO_FIGHT_IS_END"};
    return battle;
}

// Each god-general with those who have struck at him.
void showRanks(Player& player, const Json&)
{
    World& world = player.world();
    const Battle battle = shown(world);
    std::vector<JsonWriter> camps;
    for (const Side side : SIDES) {
        std::vector<JsonWriter> list;
        for (const auto& [id, damage] : standingsOf(world, battle, 1 - side)) {
            if (list.size() == MOST_RANKS)
                break;
            const Player lord(world, id);
            JsonWriter& entry = list.emplace_back();
            entry.member("id", id)
                .member("dm", nameOf(lord))
                .member("lv", levelOf(lord))
                .member("nm", damage);
            if (const std::optional<Alliance> own = alliance::of(lord))
                entry.member("sfname", own->shortName);
        }
        camps.push_back(JsonWriter().member("heroId", battle.row->sides[side].heroId).member("list", list));
    }
    player.send(MsgCode::GOD_GENERAL_BATTLE_RANK, JsonWriter().member("list", camps));
}

void showRewards(Player& player, const Json&)
{
    const Battle battle = shown(player.world());
    const std::int64_t merit = meritOf(player, battle);
    std::vector<JsonWriter> list;
    for (const GodRewardRow& step : player.config().all<GodRewardRow>()) {
        const Claim open = merit >= step.awardCondition ? CLAIMABLE : UNMET;
        const Claim state = calendar::isClaimed(player, battle.run, step.id.number()) ? CLAIMED : open;
        list.push_back(JsonWriter().member("defId", step.id).member("st", int(state)));
    }
    player.send(MsgCode::GOD_GENERAL_BATTLE_REWORD, JsonWriter().member("sc", merit).member("list", list));
}

void claim(Player& player, const Json& content)
{
    const Battle battle = shown(player.world());
    const GodRewardRow* const step = player.config().find(GodRewardId(content["defId"].toInt()));
    if (!step || meritOf(player, battle) < step->awardCondition)
        throw Refusal{"GOD_BATTLE_MERIT_LOW"};
    calendar::claimOnce(player, battle.run, step->id.number(), step->award);
    player.send(MsgCode::GOD_GENERAL_BATTLE_RECEIVE, JsonWriter().member("defId", step->id));
}

void mailMerit(const Player& player, const Battle& battle)
{
    const std::int64_t merit = meritOf(player, battle);
    ItemAmounts left;
    for (const GodRewardRow& step : player.config().all<GodRewardRow>())
        if (merit >= step.awardCondition && !calendar::isClaimed(player, battle.run, step.id.number())) {
            calendar::markClaimed(player, battle.run, step.id.number());
            addTo(left, step.award);
        }
    calendar::mailUncollected(player, battle.run, left);
}

void describeActivity(const Player& player, const calendar::Run& run, JsonWriter& detail)
{
    const Battle battle = battleOf(player.world(), run);
    std::vector<ItemId> items;
    for (const auto& [item, count] : player.config()[GodRewardId(1)].awards)
        items.push_back(item);
    detail.member("items", items);
    for (const Side side : SIDES) {
        const std::string letter = letterOf(side);
        detail.member(concat("hero", letter), battle.row->sides[side].heroId)
            .member(concat("fort", letter, 'x'), battle.forts[side].x)
            .member(concat("fort", letter, 'y'), battle.forts[side].y);
    }
    if (player.now() < run.begins || battle.runs())
        detail.member(battle.runs() ? "endIn" : "startIn", run.left(player.now()).count());
    else
        detail.member("isEnd", true);
}

const Feature feature({
    .name = "god battle scores",
    .tables = {"CREATE TABLE god_damage (run INTEGER, side INTEGER, lord INTEGER, damage INTEGER,"
               " PRIMARY KEY (run, side, lord))"},
    .requests = {{MsgCode::GOD_GENERAL_BATTLE_RANK, showRanks},
                 {MsgCode::GOD_GENERAL_BATTLE_REWORD, showRewards},
                 {MsgCode::GOD_GENERAL_BATTLE_RECEIVE, claim}},
    .hooks = {calendar::Activity{.id = ACTIVITY_ID_FORTFIGHT, .describe = describeActivity}},
});

} // namespace

std::vector<Score> standingsOf(const World& world, const Battle& battle, Side side)
{
    std::vector<Score> standings;
    for (const DbRow& row : world.db().query(
             "SELECT lord, damage FROM god_damage WHERE run = ? AND side = ? ORDER BY damage DESC, lord",
             battle.run.number, int(side)))
        standings.push_back({row.integer(0), row.integer(1)});
    return standings;
}

std::int64_t meritOf(const Player& player, const Battle& battle)
{
    return player.db().integer("SELECT sum(damage) FROM god_damage WHERE run = ? AND lord = ?",
                               battle.run.number, player.id()) /
           DAMAGE_FOR_A_MERIT;
}

void fightRound(World& world, const Battle& battle)
{
    std::array<std::vector<March>, 2> hosts;
    for (const Side side : SIDES)
        for (const March& march : hostOf(world, battle, side))
            if (march.status == HERO_FIGHT_TEAM_FIGHT)
                hosts[side].push_back(march);
    if (!hosts[0].empty() && !hosts[1].empty())
        clash(world, battle, hosts);
    for (const Side side : SIDES)
        strike(world, battle, side, hosts[side]);
}

void reward(World& world, const Battle& battle)
{
    const BuffId favour(std::int64_t(constant(world.config(), ConstKey::CK_HEROATTACKBUFFID)));
    for (const Side side : SIDES) {
        const bool won = side == battle.winner();
        const std::vector<std::string> names = namesOf(battle, side);
        std::int64_t rank = 0;
        for (const auto& [id, damage] : standingsOf(world, battle, side)) {
            Player lord(world, id);
            mail(lord, won ? MAIL_WON : MAIL_LOST,
                 {{SACRED_EMBLEM, won ? EMBLEMS_OF_WINNERS : EMBLEMS_OF_LOSERS}}, names);
            if (const GodRewardRow* const prize = world.config().find(GodRewardId(++rank)))
                mail(lord, won ? MAIL_RANK_OF_WINNERS : MAIL_RANK_OF_LOSERS, prize->awards, names);
            if (!isNeighbour(lord))
                mailMerit(lord, battle);
            if (won)
                startBuff(lord, favour, FAVOUR_LASTS);
        }
    }
}

} // namespace realm::god_battle
