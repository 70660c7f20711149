// The course of the battle, and what clients hear of it. Its timer runs only while somebody looks on or has
// soldiers in it.
#include "realm/god_generals/battle.hpp"

#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/army/army.hpp"
#include "realm/chat/chat.hpp"
#include "realm/forts/forts.hpp"
#include "realm/goods.hpp"
#include "realm/housekeeping.hpp"
#include "realm/lord.hpp"
#include "realm/mail/mail.hpp"
#include "realm/map/view.hpp"
#include "realm/neighbours.hpp"
#include "realm/setups.hpp"
#include "realm/war/orders.hpp"

namespace realm::god_battle {
namespace {

using war::March;
using war::MarchKind;

constexpr std::string_view TURNS = "god battle";
constexpr MarchStatus ROUND[]{GODGENERAL_WAIT, GODGENERAL_FIGHT, GODGENERAL_REST}; // the calendar's phases
constexpr std::int64_t FIRST_COLUMN = 2'000'000'000;                               // no march gets such an id
constexpr NoticeId BATTLE_BEGINS{806}, BATTLE_WON{808}, HOSTS_MARCH{810};
constexpr MailTemplateId MAIL_CALL{20};

const CalendarRow& calendarOf(const World& world)
{
    return *world.config().all<CalendarRow>().find(ACTIVITY_ID_FORTFIGHT);
}

Millis timeLeft(const World& world, const Battle& battle)
{
    return std::max(0ms, battle.ends - world.now());
}

std::optional<Side> sideOf(const Player& player, const Battle& battle)
{
    return god_battle::sideOf(player.world(), battle, alliance::idOf(player));
}

// --- What clients hear ---

JsonWriter describeForts(const Battle& battle)
{
    std::vector<JsonWriter> list;
    if (battle.isShown())
        for (const GodFightRow::Side& side : battle.row->sides)
            list.push_back(JsonWriter().member("heroId", side.heroId).member("defId", side.buildId));
    return JsonWriter().member("num", battle.row->id).member("isEnd", !battle.runs()).member("list", list);
}

JsonWriter describeSupport(const Player& player, const Battle& battle)
{
    const std::optional<Side> side = sideOf(player, battle);
    return JsonWriter().member("heroId", side ? battle.row->sides[*side].heroId : SoldierId());
}

JsonWriter describeArmy(World& world, const March& march)
{
    const Player lord(world, march.lord);
    JsonWriter army = JsonWriter().member("na", nameOf(lord)).member("ls", asPairs(march.soldiers));
    if (const std::optional<Alliance> own = alliance::of(lord))
        army.member("fsn", own->shortName).member("flag", own->flag);
    return army;
}

JsonWriter describeHosts(World& world, const Battle& battle)
{
    std::vector<JsonWriter> list;
    for (const Side side : SIDES) {
        const std::vector<March> host = hostOf(world, battle, side);
        std::vector<JsonWriter> armies;
        for (const March& march : host)
            armies.push_back(describeArmy(world, march));
        list.push_back(JsonWriter()
                           .member("tid", FIRST_COLUMN + std::int64_t(side))
                           .member("hid", battle.row->sides[side].heroId)
                           .member("num", soldiersIn(host))
                           .member("list", armies));
    }
    return JsonWriter().member("list", list);
}

JsonWriter describeColumns(const World& world, const Battle& battle)
{
    const MarchStatus status = battle.status == GODGENERAL_WAIT ? HERO_FIGHT_TEAM_NORMAL : battle.status;
    std::vector<JsonWriter> list;
    for (const Side side : SIDES) {
        const Tile from = battle.row->sides[side].pos, to = battle.row->sides[1 - side].pos;
        list.push_back(entryAt(to)
                           .member("id", FIRST_COLUMN + std::int64_t(side))
                           .member("st", int(status))
                           .member("ox", from.x)
                           .member("oy", from.y)
                           .member("time", calendarOf(world).phases.at(1).count())
                           .member("countDown", timeLeft(world, battle).count()));
    }
    return JsonWriter().member("list", list);
}

void writeFort(const Player& viewer, const FortRow& fort, JsonWriter& entry)
{
    const Battle battle = current(viewer.world());
    const std::optional<Side> side = battle.isShown() ? battle.row->sideAt(fort.id) : std::nullopt;
    entry.member("act", int(side.has_value()));
    if (side)
        entry.member("st", int(battle.status))
            .member("snum", soldiersIn(hostOf(viewer.world(), battle, *side)))
            .member("time", timeLeft(viewer.world(), battle).count());
}

void tellBattle(const Player& viewer, const Battle& battle)
{
    World& world = viewer.world();
    viewer.send(MsgCode::HERO_FIGHT_FORT_IDS, describeForts(battle));
    if (!battle.isShown())
        return;
    viewer.send(MsgCode::HERO_FIGHT_ADD, describeSupport(viewer, battle));
    viewer.send(MsgCode::HERO_FIGHT_WAR, describeColumns(world, battle));
    viewer.send(MsgCode::HERO_FIGHT_SOLIDER_NUM, describeHosts(world, battle));
}

void tellSides(const Player& player, const Battle& battle)
{
    World& world = player.world();
    std::vector<JsonWriter> list;
    for (const Side side : SIDES) {
        const std::vector<March> host = hostOf(world, battle, side);
        std::int64_t power = 0;
        for (const March& march : host)
            power += war::powerOf(world, march);
        list.push_back(entryAt(battle.forts[side])
                           .member("id", battle.row->sides[side].heroId)
                           .member("state", int(sideOf(player, battle) == side))
                           .member("num", soldiersIn(host))
                           .member("power", power)
                           .member("hp", battle.hp[side]));
    }
    player.send(MsgCode::GOD_GENERAL_BATTLE, JsonWriter()
                                                 .member("status", int(battle.status))
                                                 .member("time", timeLeft(world, battle).count())
                                                 .member("list", list));
}

// --- Its course ---

bool hasSides(const World& world, const Battle& battle)
{
    return world.db().has("SELECT 1 FROM god_side WHERE run = ?", battle.run.number);
}

void awaitTurn(World& world, const Battle& battle)
{
    const bool hasBegun = world.now() >= battle.run.begins;
    if (world.signedIn().empty() && !(battle.runs() && hasSides(world, battle)))
        return;
    world.setTimer(TURNS, 0, hasBegun ? battle.ends : battle.run.begins);
}

// Once, after its last round.
void conclude(World& world, const Battle& battle)
{
    if (!hasSides(world, battle) ||
        !world.db().has("INSERT OR IGNORE INTO god_ended VALUES (?) RETURNING 1", battle.run.number))
        return;
    reward(world, battle);
    chat::broadcast(world, BATTLE_WON, {letterOf(battle.winner()), concat(battle.row->id.number())},
                    mayTakePart);
    for (const std::int64_t id : world.signedIn())
        if (const std::optional<Side> side = sideOf({world, id}, battle))
            world.send(id, MsgCode::HERO_FIGHT_END, JsonWriter().member("st", int(side == battle.winner())));
}

void proclaimState(World& world, const Battle& battle)
{
    const std::string id = concat(battle.row->id.number());
    if (battle.status == GODGENERAL_WAIT && battle.run.phase == 0)
        chat::broadcast(world, BATTLE_BEGINS, {letterOf(0), "0", id}, mayTakePart);
    else if (battle.status == GODGENERAL_FIGHT && hasSides(world, battle))
        chat::broadcast(world, HOSTS_MARCH, {letterOf(0), id}, mayTakePart);
}

void turn(World& world, std::int64_t)
{
    if (const Battle before = current(world); before.status != GODGENERAL_FIGHT)
        fightRound(world, before);
    const Battle battle = current(world);
    proclaimState(world, battle);
    for (const std::int64_t id : world.signedIn())
        tellBattle({world, id}, battle);
    for (const Side side : SIDES) {
        for (March& march : hostOf(world, battle, side))
            if (battle.status == GODGENERAL_FIGHT)
                war::stay(world, march, HERO_FIGHT_TEAM_FIGHT, timeLeft(world, battle));
        showCell(world, {battle.forts[side]});
    }
    if (battle.status == GODGENERAL_WAIT && hasSides(world, battle))
        musterNeighbours(world, battle);
    if (!battle.runs())
        conclude(world, battle);
    awaitTurn(world, battle);
}

// --- Requests ---

Battle running(const World& world)
{
    const Battle battle = current(world);
    if (!battle.runs())
        throw Refusal{"HERO_FIGHT_IS_END"};
    return battle;
}

void showForts(Player& player, const Json&)
{
    const Battle battle = current(player.world());
    tellBattle(player, battle);
    awaitTurn(player.world(), battle);
}

void showSides(Player& player, const Json&)
{
    const Battle battle = current(player.world());
    if (!battle.isShown())
        throw Refusal{"HERO_FIGHT_IS_END"};
    if (battle.status == GODGENERAL_WAIT && !hasSides(player.world(), battle))
        musterNeighbours(player.world(), battle);
    tellSides(player, battle);
}

void signUp(Player& player, const Json& content)
{
    World& world = player.world();
    const std::int64_t own = alliance::require(player).id;
    const Battle battle = running(world);
    const std::optional<Side> side = battle.row->sideOf(SoldierId(content["heroId"].toInt()));
    if (!maySignUp(player))
        throw Refusal{"GOD_BATTLE_LEADERS_SIGN_UP"};
    if (!side)
        throw Refusal{"NOT_ZHICHI_HERO"};
    if (sideOf(player, battle))
        throw Refusal{"ACT_ALRDY"};
    world.db().run("INSERT INTO god_side VALUES (?, ?, ?)", battle.run.number, own, int(*side));
    alliance::sendToMembers(world, own, MsgCode::HERO_FIGHT_ADD, describeSupport(player, battle));
    for (const Player& member : alliance::membersOf(world, own))
        mail(member, MAIL_CALL, {},
             {concat(battle.row->id.number()), letterOf(*side), concat(battle.forts[*side].x),
              concat(battle.forts[*side].y)});
    awaitTurn(world, battle);
    if (battle.status == GODGENERAL_WAIT && !isNeighbour(player))
        musterNeighbours(world, battle);
}

// --- Marches ---

std::int64_t checkMuster(const Player& player, const March& march)
{
    alliance::require(player);
    const Battle battle = running(player.world());
    const std::optional<Side> side = sideOf(player, battle);
    if (!side || march.map != HOME_MAP || march.target != battle.forts[*side])
        throw Refusal{"NOT_ZHICHI_HERO"};
    if (battle.status != GODGENERAL_WAIT)
        throw Refusal{battle.status == GODGENERAL_FIGHT ? "FIGHTING_NOT_TROOP" : "TRUCEING_NOT_TROOP"};
    return 0;
}

void joinHost(Player& player, March& march)
{
    World& world = player.world();
    const Battle battle = current(world);
    war::stay(world, march, HERO_FIGHT_LINE_WAIT, timeLeft(world, battle));
    world.sendToAll(world.signedIn(), MsgCode::HERO_FIGHT_SOLIDER_NUM, describeHosts(world, battle));
}

// A host's times are only shown: the battle's own turn, at the same moment, moves it on.
void awaitOrders(Player&, March&) {}

void muster(Player& player, const Json& content)
{
    std::vector<JsonWriter> army;
    for (const Json stack : content["armyList"])
        army.push_back(JsonWriter().member("id", stack["id"].toInt()).member("num", stack["num"].toInt()));
    const JsonWriter company = JsonWriter()
                                   .member("army", army)
                                   .member("servants", content["servantIds"].toText())
                                   .member("petDefId", content["petId"].toInt());
    March march = war::plan(player, GODGENERAL_BATTLE_MASS, content);
    war::equip(player, march, Json::parse(company.text()).value());
    war::dispatch(player, march, false);

    std::vector<SoldierId> kinds;
    for (const auto& [kind, count] : march.soldiers)
        kinds.push_back(kind);
    player.send(MsgCode::HERO_FIGHT_RALLY, entryAt(march.target)
                                               .member("id", march.id)
                                               .member("status", int(march.status))
                                               .member("ox", march.origin.x)
                                               .member("oy", march.origin.y)
                                               .member("time", march.way.count())
                                               .member("countdown", march.way.count())
                                               .member("speed", march.speed)
                                               .member("pro", march.bonus)
                                               .member("uid", player.id())
                                               .member("userName", nameOf(player))
                                               .member("heros", march.heroes)
                                               .member("power", war::powerOf(player.world(), march))
                                               .member("army", kinds));
}

template<MsgCode CODE>
void speedUp(Player& player, const Json& content)
{
    war::speedUp(player, content);
    const std::optional<March> march = war::findMarch(player.world(), MarchId(content["armyUid"].toInt()));
    player.send(CODE, JsonWriter()
                          .member("id", content["armyUid"].toInt())
                          .member("uid", player.id())
                          .member("etcId", content["id"].toInt())
                          .member("countDown", march ? (march->ends - player.now()).count() : 0));
}

// --- What it forbids ---

void refuseSiege(const Player& attacker)
{
    if (current(attacker.world()).runs())
        throw Refusal{"GOD_BATTLE_RUNS"};
}

void refuseDesertion(const Player& player)
{
    if (const Battle battle = current(player.world()); battle.runs() && sideOf(player, battle))
        throw Refusal{"HERO_FIGHT_NOT_ESC_FAMILY"};
}

void skipToNextState(Player& player, Words&)
{
    const Battle battle = current(player.world());
    if (!battle.runs())
        throw SetupMistake{"no battle runs: open 42"};
    skipTime(player.world(), timeLeft(player.world(), battle));
}

void setUpSide(Player& player, Words& words)
{
    const SoldierId god = running(player.world()).row->sides[words.number() == 1 ? 0 : 1].heroId;
    signUp(player, Json::parse(JsonWriter().member("heroId", god).text()).value());
}

MarchKind inHost(MarchStatus status)
{
    return {.status = status,
            .way = MarchKind::Staying,
            .arrive = awaitOrders,
            .homeward = GODGENERAL_BATTLE_BACK};
}

void forgetOldBattles(World& world)
{
    for (const char* const table : {"god_side", "god_ended", "god_damage"})
        world.db().run(concat("DELETE FROM ", table, " WHERE run < ?"),
                       calendar::oldestRun(world, ACTIVITY_ID_FORTFIGHT));
}

const Feature feature({
    .name = "god battle",
    .tables =
        {"CREATE TABLE god_side (run INTEGER, alliance INTEGER, side INTEGER, PRIMARY KEY (run, alliance))",
         "CREATE TABLE god_ended (run INTEGER PRIMARY KEY)"},
    .requests = {{MsgCode::HERO_FIGHT_FORT_IDS, showForts},
                 {MsgCode::GOD_GENERAL_BATTLE, showSides},
                 {MsgCode::HERO_FIGHT_ADD, signUp},
                 {MsgCode::HERO_FIGHT_RALLY, muster},
                 {MsgCode::GODGENERAL_FIGHT_SPEED, speedUp<MsgCode::GODGENERAL_FIGHT_SPEED>},
                 {MsgCode::GODGENERAL_HOME_SPEED, speedUp<MsgCode::GODGENERAL_HOME_SPEED>}},
    .realmTimers = {{TURNS, turn}},
    .hooks = {Forgets{forgetOldBattles},
              MarchKind{.status = GODGENERAL_BATTLE_MASS,
                        .check = checkMuster,
                        .arrive = joinHost,
                        .homeward = GODGENERAL_BATTLE_BACK},
              inHost(HERO_FIGHT_LINE_WAIT), inHost(HERO_FIGHT_TEAM_FIGHT),
              MarchKind{.status = GODGENERAL_BATTLE_BACK, .way = MarchKind::Home}, forts::InEntry{writeFort},
              forts::MayAttack{refuseSiege}, alliance::MayLeave{refuseDesertion},
              Setup{"god-side", "1|2", "the alliance signs up for that side of the battle", setUpSide},
              Setup{"god-battle", "", "skips to the next state of the god-generals' battle",
                    skipToNextState}},
});

} // namespace

Battle current(const World& world)
{
    return battleOf(world, calendar::runOf(world, ACTIVITY_ID_FORTFIGHT));
}

Battle battleOf(const World& world, const calendar::Run& run)
{
    const auto& rows = world.config().all<GodFightRow>();
    Battle battle{.run = run, .row = &*std::next(rows.begin(), run.number % std::int64_t(rows.size()))};
    for (const Side side : SIDES) {
        const FortRow& fort = world.config()[battle.row->sides[side].buildId];
        battle.forts[side] = {fort.x, fort.y};
        std::int64_t& hp = battle.hp[side] = fullHealthOf(world.config(), battle.row->sides[side].heroId);
        for (const auto& [lord, damage] : standingsOf(world, battle, 1 - side))
            hp = std::max<std::int64_t>(0, hp - damage);
    }
    battle.ends = run.ends + calendarOf(world).lingers;
    if (run.isOpen() && std::ranges::min(battle.hp) > 0) {
        battle.status = ROUND[std::size_t(run.phase) % std::size(ROUND)];
        battle.ends = run.phaseEnds;
    }
    return battle;
}

std::optional<Side> sideOf(const World& world, const Battle& battle, std::int64_t allianceId)
{
    DbRows rows = world.db().query("SELECT side FROM god_side WHERE run = ? AND alliance = ?",
                                   battle.run.number, allianceId);
    return rows.first() ? std::optional(Side(rows.first()->integer(0))) : std::nullopt;
}

bool mayTakePart(const Player& lord)
{
    return alliance::idOf(lord) != 0;
}

bool maySignUp(const Player& member)
{
    const Degree degree = alliance::degreeOf(member);
    return degree == DEGREE_LEADER || degree == DEGREE_DEPUTY;
}

std::vector<March> hostOf(const World& world, const Battle& battle, Side side)
{
    std::vector<March> host = war::marchesStayingAt(world, {battle.forts[side]});
    std::erase_if(host, [](const March& march) {
        return march.status != HERO_FIGHT_LINE_WAIT && march.status != HERO_FIGHT_TEAM_FIGHT;
    });
    return host;
}

} // namespace realm::god_battle
