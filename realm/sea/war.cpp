#include "realm/sea/war.hpp"

#include "data/config_row.hpp"
#include "data/texts.hpp"
#include "net/codes.hpp"
#include "realm/activities/calendar.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/city/buildings.hpp"
#include "realm/goods.hpp"
#include "realm/language.hpp"
#include "realm/mail/mail.hpp"
#include "realm/neighbours.hpp"
#include "realm/sea/fleets.hpp"
#include "realm/sea/ships.hpp"

namespace realm::sea {
namespace {

constexpr std::string_view BEGINS = "sea war begins", POINTS = "sea points", ENDS = "sea war ends";
constexpr Millis BETWEEN_POINTS = 3min;
constexpr int POINTS_A_RANK = 10; // of an area that is ruled
constexpr int KEPT_RECORDS = 50;
constexpr MailTemplateId WAR_IS_OVER{3501};

struct ForceRow
{
    static const Table<ForceRow> TABLE;

    int id = 0;
    SeaSide side = SeaSide::None;
    int color = 0;
    std::string name;

    void read(ConfigRow& in) { in("id", id)("side", side)("color", color).text("name", name); }
};
const Table<ForceRow> ForceRow::TABLE("seaForce");

struct Force
{
    const ForceRow* row = nullptr;
    std::int64_t score = 0;
};

std::int64_t scoreOf(const World& world, int force)
{
    return world.db().integer("SELECT score FROM sea_force WHERE id = ?", force);
}

// The best first.
std::vector<Force> forcesOf(const World& world)
{
    std::vector<Force> forces;
    for (const ForceRow& row : world.config().all<ForceRow>())
        forces.push_back({&row, scoreOf(world, row.id)});
    std::ranges::stable_sort(forces, std::greater(), &Force::score);
    return forces;
}

JsonWriter describe(const Force& force)
{
    return JsonWriter()
        .member("groupId", force.row->id)
        .member("groupName", inEachLanguage(force.row->name))
        .member("color", force.row->color)
        .member("score", force.score);
}

// --- The course of a war ---

Millis untilPoints(const World& world)
{
    const Timetable times = timetableOf(world);
    return std::min(BETWEEN_POINTS - (world.now() - times.begins) % BETWEEN_POINTS, times.ends - world.now());
}

void tellDoor(World& world, bool isOpen)
{
    sendToMembers(world, MsgCode::MSG_OCEAN_WAR_FORCE_DOOR_STATE,
                  JsonWriter().member("navalBattleState", int(isOpen)));
}

void tellCountdown(World& world, Millis left)
{
    sendToMembers(world, MsgCode::MSG_OCEAN_WAR_SCORE_COUNTDOWN,
                  JsonWriter().member("countdown", left.count()));
}

// The last points come with the end.
void awaitPoints(World& world)
{
    const Millis left = untilPoints(world);
    if (world.now() + left < timetableOf(world).ends)
        world.setTimer(POINTS, 0, world.now() + left);
    tellCountdown(world, left);
}

void scoreAreas(World& world)
{
    for (const ForceRow& force : world.config().all<ForceRow>()) {
        std::int64_t points = 0;
        for (const OceanAreaRow& area : world.config().all<OceanAreaRow>())
            if (occupancyOf(world, area, force.id) >= SHARE_THAT_RULES)
                points += POINTS_A_RANK * area.rank;
        if (points > 0)
            score(world, force.id, points);
    }
}

void beginWar(World& world, std::int64_t)
{
    tellDoor(world, true);
    awaitPoints(world);
    for (const WarBegins& feature : hooks<WarBegins>())
        feature.hear(world);
}

void givePoints(World& world, std::int64_t)
{
    scoreAreas(world);
    awaitPoints(world);
}

// Only who has fought has a share.
void mailPrizes(World& world)
{
    int place = 0;
    for (const Force& force : forcesOf(world)) {
        const ItemAmounts prize = calendar::prizeFor(world.config(), ACTIVITY_ID_SEAWAR, ++place);
        for (const Member& member : membersOf(world, force.row->id))
            if (const Player lord(world, member.lord); member.contribution > 0 && !isNeighbour(lord))
                mail(lord, WAR_IS_OVER, prize,
                     {concat(place), concat(force.score), concat(member.contribution)});
    }
}

void endWar(World& world, std::int64_t)
{
    scoreAreas(world);
    for (const Member& member : membersOf(world))
        for (war::March& line : linesOf({world, member.lord}))
            war::disband(world, line);
    mailPrizes(world);
    tellCountdown(world, 0ms);
    tellDoor(world, false);
    for (const std::string_view table : {"sea_member", "sea_force", "sea_hold", "sea_record"})
        world.db().run(concat("DELETE FROM ", table));
}

// --- What a client is told ---

std::vector<JsonWriter> describeForces(const World& world)
{
    std::vector<JsonWriter> forces;
    for (const Force& force : forcesOf(world)) {
        std::vector<JsonWriter> shares;
        for (const OceanAreaRow& area : world.config().all<OceanAreaRow>())
            if (const double share = occupancyOf(world, area, force.row->id); share > 0)
                shares.push_back(JsonWriter().member("seaAreaId", area.id).member("occupancy", share));
        forces.push_back(describe(force).member("list", shares));
    }
    return forces;
}

std::vector<JsonWriter> describeMembers(World& world, int force)
{
    std::vector<JsonWriter> members;
    for (const Member& member : membersOf(world, force)) {
        const Player lord(world, member.lord);
        const std::optional<war::March> fleet = fleetOf(lord);
        members.push_back(JsonWriter()
                              .member("uid", member.lord)
                              .member("name", nameOf(lord))
                              .member("seaAreaId", fleet ? areaOf(world.config(), *fleet).id : SeaAreaId())
                              .member("shipId", shipOf(lord).row->id));
    }
    return members;
}

std::vector<Json> recordsOf(const World& world)
{
    std::vector<Json> records;
    for (const DbRow& row : world.db().query("SELECT result FROM sea_record ORDER BY id"))
        records.push_back(Json::parse(row.text(0)).value_or(Json()));
    return records;
}

bool entersFirst(const Player& player)
{
    return player.db().has("UPDATE sea_member SET entered = 1 WHERE lord = ? AND entered = 0 RETURNING 1",
                           player.id());
}

void showForceRank(Player& player, const Json&)
{
    combatant(player);
    const World& world = player.world();
    std::vector<JsonWriter> list;
    for (const Force& force : forcesOf(world)) {
        const ItemAmounts prize =
            calendar::prizeFor(world.config(), ACTIVITY_ID_SEAWAR, int(list.size()) + 1);
        list.push_back(describe(force)
                           .member("num", std::ssize(membersOf(world, force.row->id)))
                           .member("rewards", asPairs(prize)));
    }
    player.send(MsgCode::MSG_OCEAN_WAR_FORCE_RANK, JsonWriter().member("list", list));
}

void showMemberRank(Player& player, const Json&)
{
    std::vector<JsonWriter> list;
    for (const Member& member : membersOf(player.world(), combatant(player).force)) {
        const Player lord(player.world(), member.lord);
        const std::optional<Alliance> allies = alliance::of(lord);
        list.push_back(JsonWriter()
                           .member("id", member.lord)
                           .member("name", nameOf(lord))
                           .member("fname", allies ? allies->shortName : "")
                           .member("ftu", allies ? allies->flag : 0)
                           .member("centerLv", centreLevel(lord))
                           .member("fightpower", powerOf(lord))
                           .member("contribution", member.contribution));
    }
    player.send(MsgCode::MSG_OCEAN_WAR_FORCE_MEMBER_RANK, JsonWriter().member("list", list));
}

const Feature feature({
    .name = "sea war",
    .tables = {"CREATE TABLE sea_member (lord INTEGER PRIMARY KEY, force INTEGER,"
               " contribution INTEGER DEFAULT 0, entered INTEGER DEFAULT 0)",
               "CREATE TABLE sea_force (id INTEGER PRIMARY KEY, score INTEGER)",
               "CREATE TABLE sea_hold (id INTEGER PRIMARY KEY, force INTEGER, hp INTEGER, protected INTEGER)",
               "CREATE TABLE sea_record (id INTEGER PRIMARY KEY, result TEXT)"},
    .requests = {{MsgCode::MSG_OCEAN_WAR_FORCE_RANK, showForceRank},
                 {MsgCode::MSG_OCEAN_WAR_FORCE_MEMBER_RANK, showMemberRank}},
    .realmTimers = {{BEGINS, beginWar}, {POINTS, givePoints}, {ENDS, endWar}},
});

std::vector<Member> selectMembers(const World& world, std::string_view where, const auto&... values)
{
    std::vector<Member> members;
    for (const DbRow& row : world.db().query(
             concat("SELECT lord, force, contribution FROM sea_member WHERE ", where), values...))
        members.push_back({row.integer(0), int(row.integer(1)), row.integer(2)});
    return members;
}

} // namespace

Timetable timetableOf(const World& world)
{
    const calendar::Run run = calendar::runOf(world, ACTIVITY_ID_SEAWAR);
    return {.war = run.number + 1,
            .phase = !run.isOpen()    ? SeaPhase::Closed
                     : run.phase == 0 ? SeaPhase::SignUp
                                      : SeaPhase::War,
            .opens = run.begins,
            .begins = run.begins + world.config().all<CalendarRow>().find(ACTIVITY_ID_SEAWAR)->phases.at(0),
            .ends = run.ends};
}

std::optional<Member> findMember(const Player& player)
{
    const std::vector<Member> found = selectMembers(player.world(), "lord = ?", player.id());
    return found.empty() ? std::nullopt : std::optional(found.front());
}

Member combatant(const Player& player)
{
    if (timetableOf(player.world()).phase != SeaPhase::War)
        throw Refusal{"NAVY_NOT_OPEN"};
    const std::optional<Member> member = findMember(player);
    if (!member)
        throw Refusal{"NOT_JOIN_NAVAL_BATTLE"};
    return *member;
}

std::vector<Member> membersOf(const World& world, int force)
{
    return selectMembers(world, "? IN (0, force) ORDER BY contribution DESC, lord", force);
}

void sendToMembers(World& world, MsgCode code, const JsonWriter& content, int force)
{
    std::vector<std::int64_t> lords;
    for (const Member& member : membersOf(world, force))
        lords.push_back(member.lord);
    world.sendToAll(lords, code, content);
}

SeaSide sideOf(const Player& player)
{
    const std::optional<Member> member = findMember(player);
    const ForceRow* const force = member ? player.config().all<ForceRow>().find(member->force) : nullptr;
    return force ? force->side : SeaSide::None;
}

void enrol(const Player& player, SeaSide side)
{
    World& world = player.world();
    shipOf(player);
    std::optional<std::pair<std::size_t, int>> smallest;
    for (const ForceRow& force : world.config().all<ForceRow>())
        if (const std::pair size(membersOf(world, force.id).size(), force.id);
            force.side == side && (!smallest || size < *smallest))
            smallest = size;
    if (!smallest)
        throw Refusal{"NAVY_ID_ERR"};
    if (membersOf(world).empty()) {
        const Timetable times = timetableOf(world);
        world.setTimer(BEGINS, 0, std::max(times.begins, world.now()));
        world.setTimer(ENDS, 0, times.ends);
    }
    world.db().run("INSERT INTO sea_member (lord, force) VALUES (?, ?)", player.id(), smallest->second);
}

void withdraw(const Player& player)
{
    player.db().run("DELETE FROM sea_member WHERE lord = ?", player.id());
}

void enter(const Player& player)
{
    World& world = player.world();
    const Member member = combatant(player);
    const Ship ship = shipOf(player);
    JsonWriter info;
    info.member("ncId", timetableOf(world).war)
        .member("groupId", member.force)
        .member("hp", ship.hp())
        .member("allHp", ship.row->hp)
        .member("speed", ship.row->speed)
        .member("extSpeedPct", ship.row->speed * speedBonusOf(player))
        .member("length", WAY_TO_THE_SEA)
        .member("countdown", untilPoints(world).count())
        .member("lineData", describeLines(player))
        .member("groupData", describeMembers(world, member.force))
        .member("list", describeForces(world))
        .member("nlist", recordsOf(world));
    if (entersFirst(player))
        info.member("entered", 1);
    player.send(MsgCode::MSG_OCEAN_WAR_INFO, info);
    if (const std::optional<war::March> fleet = fleetOf(player))
        if (const OceanAreaRow& area = areaOf(world.config(), *fleet); area.id)
            tellStrongholds(player, area);
}

Hold holdOf(const World& world, ShipNpcId id)
{
    DbRows rows = world.db().query("SELECT force, hp, protected FROM sea_hold WHERE id = ?", id.number());
    const DbRow* const row = rows.first();
    return row ? Hold{id, int(row->integer(0)), int(row->integer(1)), Millis(row->integer(2))} : Hold{id};
}

void keep(const World& world, const Hold& hold)
{
    world.db().run("INSERT OR REPLACE INTO sea_hold VALUES (?, ?, ?, ?)", hold.id.number(), hold.force,
                   hold.hp, hold.protectedUntil.count());
}

double occupancyOf(const World& world, const OceanAreaRow& area, int force)
{
    std::int64_t held = 0;
    for (const auto& [id, place] : area.defenders)
        held += holdOf(world, id).force == force;
    return ::occupancyOf(held, area.defenders.size());
}

void tellStrongholds(const Player& player, const OceanAreaRow& area)
{
    std::vector<JsonWriter> list;
    for (const auto& [id, place] : area.defenders) {
        const Hold hold = holdOf(player.world(), id);
        list.push_back(JsonWriter()
                           .member("stonId", id)
                           .member("hp", hold.hp)
                           .member("group", hold.force)
                           .member("protectionTime", hold.protection(player.now()).count()));
    }
    player.send(MsgCode::MSG_OCEAN_WAR_AREA_POINTS,
                JsonWriter().member("seaAreaId", area.id).member("list", list));
}

void score(World& world, int force, std::int64_t points)
{
    const std::int64_t sum = scoreOf(world, force) + points;
    world.db().run("INSERT OR REPLACE INTO sea_force VALUES (?, ?)", force, sum);
    sendToMembers(world, MsgCode::MSG_OCEAN_WAR_FORCE_SCORE,
                  JsonWriter().member("groupId", force).member("score", sum));
}

void contribute(const Player& player, std::int64_t points)
{
    player.db().run("UPDATE sea_member SET contribution = contribution + ? WHERE lord = ?", points,
                    player.id());
}

void recordBattle(World& world, const JsonWriter& result)
{
    world.db().run("INSERT INTO sea_record (result) VALUES (?)", result.text());
    world.db().run("DELETE FROM sea_record WHERE id <= (SELECT max(id) FROM sea_record) - ?", KEPT_RECORDS);
    sendToMembers(world, MsgCode::MSG_OCEAN_WAR_BATTLE_POINT_RESULT, result);
}

} // namespace realm::sea
