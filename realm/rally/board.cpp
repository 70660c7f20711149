// What an alliance sees of its rallies, of those against it, and of those that have been fought.
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/city/buildings.hpp"
#include "realm/lord.hpp"
#include "realm/rally/rallies.hpp"
#include "realm/shops.hpp"
#include "realm/war/battle.hpp"
#include "rules/rallies.hpp"

namespace realm::rally {
namespace {

using war::March;

constexpr int WON = 1, LOST = 2, ATTACKED = 3, DEFENDED = 4;
constexpr int KEPT_RECORDS = 50;

// A rally as it stands.
struct Muster
{
    Rally rally;
    std::vector<March> members; // the leader first
    Cell target;

    Muster(const World& world, const Rally& given)
        : rally(given), members(war::marchesOfRally(world, given.id)),
          target(cellAt(world, members.front().place()))
    {}
    [[nodiscard]] bool isOnCity() const { return target.type == POINT_CITY; }
    // They defend the lord's city, and nothing else of his.
    [[nodiscard]] std::vector<March> helpersOf(const Player& lord) const
    {
        return isOnCity() ? reinforcementsOf(lord.on(rally.link)) : std::vector<March>();
    }
};

// What isn't a lord goes by a reference to its row.
std::string nameOfTarget(World& world, const Muster& muster)
{
    if (muster.rally.against != 0)
        return nameOf({world, muster.rally.against});
    const std::vector<war::Party> defenders =
        war::defendersAt({world, muster.members.front().lord, muster.members.front().link()}, muster.target);
    return defenders.empty() ? "" : defenders.front().name;
}

// The list and the details differ in the names of two members.
JsonWriter describe(World& world, const Muster& muster, std::string_view name, std::string_view centre)
{
    const March& leader = muster.members.front();
    JsonWriter entry = JsonWriter().member("teamId", muster.rally.id).member("status", int(leader.status));
    entry.member("countTime", (leader.ends - world.now()).count())
        .member("time", (leader.ends - leader.begins).count());
    entry.member("x", leader.target.x).member("y", leader.target.y).member(name, nameOfTarget(world, muster));
    if (muster.target.event && muster.target.event->boss)
        return entry.member("ConergeType", int(RallyKind::RoamingLegion))
            .member("bedId", muster.target.event->boss->id);
    if (muster.target.type == POINT_FORT)
        return entry.member("ConergeType", int(RallyKind::Fort))
            .member("ffrId", fortAt(leader.target.x, leader.target.y));
    if (muster.rally.against != 0)
        entry.member(centre, centreOf({world, muster.rally.against}).id);
    return entry.member("ConergeType",
                        int(muster.target.type == POINT_THRONE ? RallyKind::Throne : RallyKind::City));
}

JsonWriter describeSide(const Player& leader, std::span<const March> others)
{
    std::vector<std::string> names;
    for (const March& march : others)
        names.push_back(nameOf({leader.world(), march.lord}));
    return JsonWriter()
        .member("family", alliance::tagOf(leader))
        .member("leader", nameOf(leader))
        .member("player", names.size() + 1)
        .member("playerList", names);
}

JsonWriter describeRow(World& world, const Muster& muster)
{
    JsonWriter entry = describe(world, muster, "name", "centerId");
    entry.member("attacker",
                 describeSide({world, muster.members.front().lord}, std::span(muster.members).subspan(1))
                     .member("playerMaxNum", muster.rally.mostLords)
                     .member("teamId", muster.rally.id));
    if (const Player target(world, muster.rally.against); target.id() != 0)
        entry.member("defener", describeSide(target, muster.helpersOf(target)));
    return entry;
}

void showBoard(Player& player, const Json&)
{
    World& world = player.world();
    std::vector<JsonWriter> attacks, defences;
    for (const Rally& rally : allAround(player)) {
        const Muster muster(world, rally);
        if (rally.alliance == alliance::idOf(player))
            attacks.push_back(describeRow(world, muster));
        else if (threatens(rally, player))
            defences.push_back(describeRow(world, muster));
    }
    player.send(MsgCode::WORLD_TEAM_INFO,
                JsonWriter().member("teamAttack", attacks).member("teamDefen", defences));
}

// Each side sees its own armies only.
void showDetail(Player& player, const Json& content)
{
    World& world = player.world();
    const Muster muster(world, require(world, content["teamId"].toInt()));
    const bool attacks = muster.rally.alliance == alliance::idOf(player);
    if (!attacks && !threatens(muster.rally, player))
        throw Refusal{"TEAM_NOT_FOUND"};
    const Player leader(world, attacks ? muster.members.front().lord : muster.rally.against);
    const std::vector<March> armies = attacks ? muster.members : muster.helpersOf(leader);
    const Tile gathering = attacks ? muster.members.front().origin : muster.target.centre;
    std::vector<JsonWriter> list;
    for (const March& march : armies)
        list.push_back(describeArmy(world, march, nameOf({world, march.lord})));
    JsonWriter detail = describe(world, muster, "targetName", "targetCenterId");
    detail.member("familyName", alliance::tagOf(leader)).member("leaderName", nameOf(leader));
    detail.member("ox", gathering.x).member("oy", gathering.y).member("list", list);
    detail.member("soliderNum", soldiersIn(armies));
    const std::int64_t roomForHelp = muster.isOnCity() ? capacityOf(leader, AID_FLAG) : 0;
    detail.member("maxSoliderNum", attacks ? muster.rally.mostSoldiers : roomForHelp);
    detail.member("playerNum", armies.size() + (attacks ? 0 : 1));
    player.send(MsgCode::WORLD_TEAM_DETAIL,
                detail.member("maxPlayerNum", attacks ? muster.rally.mostLords : 0));
}

// --- Records ---

Alliance allianceOf(World& world, const war::Member& member)
{
    return alliance::of({world, member.party.lord}).value_or(Alliance());
}

JsonWriter describePast(World& world, const std::vector<war::Member>& side, Tile place)
{
    return JsonWriter()
        .member("name", side.front().party.name)
        .member("x", place.x)
        .member("y", place.y)
        .member("playerNum", side.size())
        .member("familyFlag",
                allianceOf(world, side.front()).id != 0 ? allianceOf(world, side.front()).flag : 0);
}

void keepRecord(World& world, const war::BattleReport& battle, bool attacked)
{
    const std::int64_t id = allianceOf(world, (attacked ? battle.attackers : battle.defenders).front()).id;
    if (id == 0)
        return;
    JsonWriter record = JsonWriter().member("rType", attacked ? ATTACKED : DEFENDED);
    record.member("win", attacked == battle.attackersWon ? WON : LOST).member("time", world.now() / 1s);
    record.member("attacker", describePast(world, battle.attackers, battle.attackers.front().party.home));
    record.member("defener", describePast(world, battle.defenders, battle.place.tile));
    world.db().run("INSERT INTO rally_record VALUES (?, ?, ?)", id, record.text(), battle.place.map);
    world.db().run("DELETE FROM rally_record WHERE rowid IN (SELECT rowid FROM rally_record"
                   " WHERE alliance = ? AND map = ? ORDER BY rowid DESC LIMIT -1 OFFSET ?)",
                   id, battle.place.map, KEPT_RECORDS);
}

void recordBattle(World& world, const war::BattleReport& battle)
{
    const war::Member &leader = battle.attackers.front(), &holder = battle.defenders.front();
    if (const std::optional<March> march = war::findMarch(world, leader.party.march);
        !march || march->rally == 0 || battle.contest == NoFight::Shielded)
        return;
    keepRecord(world, battle, true);
    keepRecord(world, battle, false);
    if (holder.party.lord == 0 || battle.place.map != HOME_MAP)
        return; // the log leads to places at home
    std::int64_t soldiers = 0;
    for (const war::Member& member : battle.attackers)
        soldiers += sumOf(member.party.soldiers);
    alliance::log(world, allianceOf(world, leader).id, AllianceLog::Rallied,
                  {leader.party.name, concat(battle.attackers.size()), concat(soldiers),
                   allianceOf(world, holder).shortName, holder.party.name,
                   concat(battle.place.tile.x, ',', battle.place.tile.y)});
}

void showRecords(Player& player, const Json&)
{
    std::vector<Json> list;
    for (const DbRow& row : player.db().query(
             "SELECT record FROM rally_record WHERE alliance = ? AND map = ? ORDER BY rowid DESC",
             alliance::idOf(player), mapOf(player)))
        list.push_back(Json::parse(row.text(0)).value());
    player.send(MsgCode::WORLD_TEAM_HISTORY, JsonWriter().member("list", list));
}

void forgetRecords(World& world, std::int64_t allianceId)
{
    world.db().run("DELETE FROM rally_record WHERE alliance = ?", allianceId);
}

const Feature feature({
    .name = "rally board",
    .tables = {"CREATE TABLE rally_record (alliance INTEGER, record TEXT)",
               "ALTER TABLE rally_record ADD COLUMN map INTEGER DEFAULT 0"},
    .requests = {{MsgCode::WORLD_TEAM_INFO, showBoard},
                 {MsgCode::WORLD_TEAM_DETAIL, showDetail},
                 {MsgCode::WORLD_TEAM_HISTORY, showRecords}},
    .hooks = {war::HearsOfWar{.battle = recordBattle}, alliance::Dissolved{forgetRecords},
              Shop{.id = HORN_SHOP_TYPE, .toldAtEntry = true, .boughtAs = GETMORESHOP_TYPE}},
});

} // namespace
} // namespace realm::rally
