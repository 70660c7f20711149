// Alliances as they are kept, and as their members and the map see them.
#include "data/config/currencies.hpp"
#include "net/codes.hpp"
#include "realm/alliance/changes.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/lord.hpp"
#include "realm/mail/mail.hpp"
#include "realm/map/homes.hpp"
#include "realm/map/view.hpp"
#include "realm/neighbours.hpp"
#include "realm/presence.hpp"
#include "realm/profile.hpp"

namespace realm::alliance {
namespace {

constexpr MailTemplateId MAIL_OF_EXPULSION{2701}; // for one who is away
constexpr std::string_view COLUMNS =
    "id, name, short_name, notice, flag, free_flags, level, exp, activity,"
    " recruits, min_level, min_power, needs_pack, heir, handed_over, dissolved";

Alliance read(const DbRow& row)
{
    return {.id = row.integer(0),
            .name = std::string(row.text(1)),
            .shortName = std::string(row.text(2)),
            .notice = std::string(row.text(3)),
            .flag = int(row.integer(4)),
            .freeFlags = int(row.integer(5)),
            .level = int(row.integer(6)),
            .exp = row.integer(7),
            .activity = row.integer(8),
            .recruits = row.integer(9) != 0,
            .minLevel = int(row.integer(10)),
            .minPower = row.integer(11),
            .needsPack = row.integer(12) != 0,
            .heir = row.integer(13),
            .handedOverAt = Millis(row.integer(14)),
            .dissolvedAt = Millis(row.integer(15))};
}

std::int64_t number(const World& world, std::string_view query, std::int64_t subject)
{
    DbRows rows = world.db().query(query, subject);
    return rows.first() ? rows.first()->integer(0) : 0;
}

// --- Telling ---

JsonWriter describeMember(const Player& member)
{
    const Lord lord = lordOf(member);
    const Tile home = homeOf(member);
    JsonWriter record;
    record.member("uid", member.id())
        .member("name", lord.name)
        .member("level", lord.level)
        .member("power", lord.power)
        .member("faceIcon", faceOf(member))
        .member("degree", int(degreeOf(member)))
        .member("x", home.x)
        .member("y", home.y)
        .member("contribution", contributionOf(member))
        .member("lastlogout", lastLogoutOf(member).count());
    for (const InMember& feature : hooks<InMember>())
        feature.write(member, record);
    return record;
}

void tellBelonging(const Player& player)
{
    const Alliance alliance = of(player).value_or(Alliance());
    player.send(MsgCode::FAMILY_UPDATA_INFO,
                JsonWriter().member("familyUid", alliance.id).member("familyName", alliance.name));
}

void tellMembership(const Player& member)
{
    member.send(MsgCode::FAMILY_MEMBER, describeMember(member));
}

void tellMembers(World& world, std::int64_t id)
{
    for (const Player& member : presentMembers(world, id))
        tellAlliance(member);
}

void reportChange(World& world, std::int64_t id)
{
    for (const Changed& feature : hooks<Changed>())
        feature.hear(world, id);
}

void dissolve(World& world, std::int64_t id)
{
    world.db().run("DELETE FROM alliance WHERE id = ?", id);
    for (const Dissolved& feature : hooks<Dissolved>())
        feature.hear(world, id);
}

// --- What other features ask ---

void describeLord(Player& player, JsonWriter& record)
{
    const Alliance alliance = of(player).value_or(Alliance());
    record.member("familyUid", alliance.id).member("familyName", alliance.name);
    if (alliance.id != 0)
        record.member("degree", int(degreeOf(player)));
}

// Also a client that has lost its connection for a while learns what has happened.
void tell(Player& player)
{
    tellBelonging(player);
    if (idOf(player) == 0)
        return;
    tellMembership(player);
    tellAlliance(player);
}

void settle(Player& player)
{
    if (idOf(player) != 0)
        player.sendIfNew(MsgCode::FAMILY_MEMBER, describeMember(player));
}

std::optional<OccState> relation(const Player& viewer, std::int64_t holder)
{
    return areAllies(viewer, {viewer.world(), holder}) ? std::optional(OCC_STATE_ALLIED) : std::nullopt;
}

void countContribution(const Player& player, const Deed& deed)
{
    if (deed.kind != GAINED || deed.subject != CONTRIBUTION.number() || idOf(player) == 0)
        return;
    player.db().run("UPDATE alliance_member SET contribution = contribution + ? WHERE lord = ?", deed.count,
                    player.id());
    did(player, "contributeToAlliance", deed.count);
}

Progress measureBelonging(const Player& player, const Goal&)
{
    return {.value = idOf(player) != 0};
}

const Feature feature({
    .name = "alliances",
    .tables =
        {"CREATE TABLE alliance (id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT COLLATE NOCASE,"
         " short_name TEXT COLLATE NOCASE, notice TEXT, flag INTEGER, free_flags INTEGER, level INTEGER,"
         " exp INTEGER, activity INTEGER, recruits INTEGER, min_level INTEGER, min_power INTEGER,"
         " needs_pack INTEGER, heir INTEGER, handed_over INTEGER, dissolved INTEGER)",
         "CREATE TABLE alliance_member (lord INTEGER PRIMARY KEY, alliance INTEGER, degree INTEGER,"
         " contribution INTEGER, joined INTEGER)",
         "CREATE INDEX alliance_members ON alliance_member (alliance)"},
    .requests = {{MsgCode::FAMILY_INIT, [](Player& player, const Json&) { tellAlliance(player); }}},
    .hooks = {LordOnMap{writeAllianceOf}, Relation{relation}, Hears{countContribution},
              Measure{"joinUnions", measureBelonging, {"NOT_HAVE_FAMILY"}}},
    .tell = tell,
    .describe = describeLord,
    .settle = settle,
    .comesFirst = 10, // a client must know its alliance before it hears more of it
});

} // namespace

// --- Questions ---

std::int64_t idOf(const Player& player)
{
    return number(player.world(), "SELECT alliance FROM alliance_member WHERE lord = ?", player.id());
}

std::optional<Alliance> of(const Player& player)
{
    return find(player.world(), idOf(player));
}

std::optional<Alliance> find(const World& world, std::int64_t id)
{
    DbRows rows = world.db().query(concat("SELECT ", COLUMNS, " FROM alliance WHERE id = ?"), id);
    return rows.first() ? std::optional(read(*rows.first())) : std::nullopt;
}

std::optional<Alliance> findByName(const World& world, std::string_view name)
{
    DbRows rows = world.db().query(concat("SELECT ", COLUMNS, " FROM alliance WHERE name = ?"), name);
    return rows.first() ? std::optional(read(*rows.first())) : std::nullopt;
}

std::vector<Alliance> all(const World& world)
{
    std::vector<Alliance> alliances;
    for (const DbRow& row : world.db().query(concat("SELECT ", COLUMNS, " FROM alliance ORDER BY id")))
        alliances.push_back(read(row));
    return alliances;
}

Degree degreeOf(const Player& player)
{
    return Degree(number(player.world(), "SELECT degree FROM alliance_member WHERE lord = ?", player.id()));
}

std::int64_t contributionOf(const Player& player)
{
    return number(player.world(), "SELECT contribution FROM alliance_member WHERE lord = ?", player.id());
}

bool areAllies(const Player& one, const Player& other)
{
    const std::int64_t id = idOf(one);
    return id != 0 && id == idOf(other);
}

std::vector<Player> membersOf(World& world, std::int64_t id)
{
    std::vector<Player> members;
    for (const DbRow& row : world.db().query(
             "SELECT lord FROM alliance_member WHERE alliance = ? ORDER BY degree, joined, lord", id))
        members.emplace_back(world, row.integer(0));
    return members;
}

std::vector<Player> presentMembers(World& world, std::int64_t id)
{
    std::vector<Player> present;
    for (const std::int64_t lord : world.signedIn())
        if (idOf({world, lord}) == id)
            present.emplace_back(world, lord);
    return present;
}

Player leaderOf(World& world, std::int64_t id)
{
    return {world, number(world, "SELECT lord FROM alliance_member WHERE alliance = ? AND degree = 1", id)};
}

std::int64_t powerOf(const World& world, std::int64_t id)
{
    return number(world, "SELECT sum(power) FROM alliance_member JOIN lord ON id = lord WHERE alliance = ?",
                  id);
}

const AllianceLevelRow& levelOf(const World& world, const Alliance& alliance)
{
    const auto& levels = world.config().all<AllianceLevelRow>();
    return *levels.find(std::clamp(alliance.level, 1, int(levels.size())));
}

Alliance require(const Player& player)
{
    if (std::optional<Alliance> alliance = of(player))
        return *std::move(alliance);
    throw Refusal{"NOT_HAVE_FAMILY"};
}

Alliance require(const Player& player, AllianceRight right)
{
    Alliance alliance = require(player);
    if (!hasRight(degreeOf(player), right))
        throw Refusal{hasRight(DEGREE_DEPUTY, right) ? "FAMILY_NOT_DEGREE" : "NOT_FAMILY_OWNER"};
    return alliance;
}

Lord lordOf(const Player& player)
{
    for (const DbRow& row :
         player.db().query("SELECT name, level, power FROM lord WHERE id = ?", player.id()))
        return {std::string(row.text(0)), int(row.integer(1)), row.integer(2)};
    throw Refusal{"NOT_FOUND_PLAYER"};
}

// --- Telling ---

void writeAllianceOf(const Player& lord, JsonWriter& entry)
{
    const Alliance alliance = of(lord).value_or(Alliance{.flag = 0});
    entry.member("familyName", alliance.name)
        .member("shorName", alliance.shortName)
        .member("familyFlag", alliance.flag)
        .member("degree", int(degreeOf(lord)));
}

void sendToMembers(World& world, std::int64_t id, MsgCode code, const JsonWriter& content,
                   std::int64_t except, Link link)
{
    for (const Player& member : membersOf(world, id))
        if (member.id() != except)
            member.on(link).send(code, content);
}

JsonWriter describe(World& world, const Alliance& alliance)
{
    const AllianceLevelRow& level = levelOf(world, alliance);
    return JsonWriter()
        .member("uid", alliance.id)
        .member("name", alliance.name)
        .member("shorName", alliance.shortName)
        .member("ownerName", nameOf(leaderOf(world, alliance.id)))
        .member("notice", noticeOf(world, alliance))
        .member("familyFlag", alliance.flag)
        .member("level", alliance.level)
        .member("exp", alliance.exp)
        .member("levelExp", level.exp)
        .member("power", powerOf(world, alliance.id))
        .member("memberNumber", membersOf(world, alliance.id).size())
        .member("maxMember", level.maxMember)
        .member("recruit", alliance.recruits ? 1 : 2)
        .member("minLevel", alliance.minLevel)
        .member("minPower", alliance.minPower)
        .member("needBuyPackage", int(alliance.needsPack))
        .member("buyPackageLevelLimit", PACK_LEVEL);
}

void tellAlliance(const Player& member)
{
    const Alliance alliance = require(member);
    JsonWriter record = describe(member.world(), alliance);
    record.member("freeFlagNum", alliance.freeFlags)
        .member("nowActive", alliance.activity)
        .member("maxActive", levelOf(member.world(), alliance).maxActive)
        .member("quitTime", WAIT_AFTER_LEAVING / 1s)
        .member("time", dissolutionTime(member.world(), alliance));
    for (const InRecord& other : hooks<InRecord>())
        other.write(member, record);
    member.send(MsgCode::FAMILY_INIT, record);
}

JsonWriter memberList(World& world, const Alliance& alliance)
{
    std::vector<JsonWriter> members;
    for (const Player& member : membersOf(world, alliance.id))
        members.push_back(describeMember(member));
    JsonWriter list;
    if (alliance.heir != 0)
        list.member("abdicate", (alliance.handedOverAt - world.now()).count());
    return list.member("list", members);
}

void tellMemberList(World& world, std::int64_t id)
{
    sendToMembers(world, id, MsgCode::MSG_FAMILY_INIT_MEMBER_LIST,
                  memberList(world, find(world, id).value()));
}

std::int64_t dissolutionTime(const World& world, const Alliance& alliance)
{
    return alliance.dissolvedAt == 0ms ? -1 : (alliance.dissolvedAt - world.now()).count();
}

void showOnMap(const Player& lord)
{
    std::set<std::int64_t> viewers{lord.id()};
    std::vector<Tile> tiles = landsOf(lord);
    tiles.push_back(homeOf(lord));
    for (const Tile tile : tiles)
        for (const Player& watcher : watchersOf(lord.world(), {tile}))
            viewers.insert(watcher.id());
    for (const std::int64_t viewer : lord.world().signedIn())
        if (viewers.contains(viewer))
            showView({lord.world(), viewer});
}

// --- Changes ---

void keep(const World& world, Alliance& alliance)
{
    for (const DbRow& row : world.db().query(
             concat("INSERT OR REPLACE INTO alliance (", COLUMNS,
                    ") VALUES (nullif(?, 0), ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?) RETURNING id"),
             alliance.id, alliance.name, alliance.shortName, alliance.notice, alliance.flag,
             alliance.freeFlags, alliance.level, alliance.exp, alliance.activity, alliance.recruits,
             alliance.minLevel, alliance.minPower, alliance.needsPack, alliance.heir,
             alliance.handedOverAt.count(), alliance.dissolvedAt.count()))
        alliance.id = row.integer(0);
}

void change(World& world, Alliance alliance)
{
    keep(world, alliance);
    tellMembers(world, alliance.id);
}

void changeLooks(World& world, const Alliance& alliance)
{
    change(world, alliance);
    for (const Player& member : membersOf(world, alliance.id)) {
        tellBelonging(member);
        showCell(world, {homeOf(member)});
    }
    reportChange(world, alliance.id);
}

void gainExp(World& world, std::int64_t id, std::int64_t exp)
{
    Alliance alliance = find(world, id).value();
    const int before = alliance.level;
    const int highest = int(world.config().all<AllianceLevelRow>().size());
    alliance.exp += exp;
    while (alliance.level < highest && alliance.exp >= levelOf(world, alliance).exp) {
        alliance.exp -= levelOf(world, alliance).exp;
        ++alliance.level;
    }
    alliance.exp = std::min(alliance.exp, levelOf(world, alliance).exp);
    if (alliance.level == before)
        return change(world, alliance);
    log(world, id, AllianceLog::LevelReached, {concat(alliance.level)});
    changePropertiesOfAll(world, id, [&] { changeLooks(world, alliance); });
}

void changePropertiesOfAll(World& world, std::int64_t id, const std::function<void()>& alter)
{
    changeProperties(membersOf(world, id), alter);
}

void changeActivity(World& world, std::int64_t id, std::int64_t points)
{
    Alliance alliance = find(world, id).value();
    if (alliance.activity + points < 0)
        throw Refusal{"ACTIVE_CONTRIBUTION_NOT_ENOUGH"};
    alliance.activity = std::min(alliance.activity + points, levelOf(world, alliance).maxActive);
    change(world, alliance);
}

void join(const Player& player, std::int64_t id, Degree degree)
{
    World& world = player.world();
    changeProperties(player, [&] {
        player.db().run("INSERT INTO alliance_member VALUES (?, ?, ?, 0, ?)", player.id(), id, int(degree),
                        player.now().count());
    });
    log(world, id, degree == DEGREE_LEADER ? AllianceLog::Founded : AllianceLog::Joined, {nameOf(player)});
    tellBelonging(player);
    tellMembership(player);
    tellMembers(world, id);
    tellMemberList(world, id);
    showOnMap(player);
    for (const Joined& other : hooks<Joined>())
        other.hear(player, id);
}

void leave(const Player& player)
{
    World& world = player.world();
    const std::int64_t id = require(player).id;
    changeProperties(player,
                     [&] { player.db().run("DELETE FROM alliance_member WHERE lord = ?", player.id()); });
    tellBelonging(player);
    sendToMembers(world, id, MsgCode::MSG_FAMILY_UPDATA_MEMBER_LIST, JsonWriter().member("uid", player.id()));
    tellMembers(world, id);
    showOnMap(player);
    for (const Left& other : hooks<Left>())
        other.hear(player, id);
    if (membersOf(world, id).empty())
        dissolve(world, id);
}

void expel(const Player& by, const Player& member)
{
    log(by.world(), idOf(member), AllianceLog::Expelled, {nameOf(by), nameOf(member)});
    if (!isNeighbour(member) && lastLogoutOf(member) != 0ms)
        mail(member, MAIL_OF_EXPULSION, {}, {nameOf(by), require(member).name});
    leave(member);
    by.send(MsgCode::FAMILY_BE_KICK, JsonWriter().member("uid", member.id()));
    member.send(MsgCode::FAMILY_NOT_INFOR_HINT, JsonWriter().member("alertId", int(ALERT_EXPELLED)));
}

void setDegree(const Player& member, Degree degree)
{
    changeProperties(member, [&] {
        member.db().run("UPDATE alliance_member SET degree = ? WHERE lord = ?", int(degree), member.id());
    });
    tellMembership(member);
    reportChange(member.world(), idOf(member));
}

} // namespace realm::alliance
