#include "model/rallies.hpp"

#include "model/session.hpp"
#include "net/codes.hpp"

namespace {

using std::chrono::seconds;

constexpr int WON = 1, RALLY_ATTACK = 3;

RalliesPart& partOf(Session& session)
{
    return session.user.get<RalliesPart>();
}

// These count in whole seconds.
EndTime endOf(const Session& session, const Json& left, const Json& whole)
{
    return {session.device.clock, seconds(left.toInt() / 1000), seconds(whole.toInt() / 1000)};
}

RallyTarget readTarget(const Json& entry, RallyKind kind, std::string_view name, std::string_view centre)
{
    const bool namesBoss = kind == RallyKind::RoamingLegion && entry.has("bedId");
    RallyTarget target{kind, entry[name].toText(), entry[namesBoss ? "bedId" : centre].toInt(),
                       readTile(entry)};
    if (kind == RallyKind::Fort) // which only the board names by its id
        target.ffrId = FortId(entry["ffrId"].toInt(fortAt(target.place.x, target.place.y).number()));
    return target;
}

// --- The board ---

aConvergeBattle readSide(const Json& entry)
{
    aConvergeBattle side;
    take(entry["family"], side.family);
    take(entry["leader"], side.leader);
    take(entry["player"], side.playernum);
    take(entry["playerMaxNum"], side.playmaxNum);
    for (const Json name : entry["playerList"])
        side.playerlist.push_back(name.toText());
    return side;
}

allianceConverge readRally(const Session& session, const Json& entry, bool attacks)
{
    allianceConverge rally;
    rally.attacks = attacks;
    take(entry["teamId"], rally.teamId);
    rally.status = MarchStatus(entry["status"].toInt(TEAM_WAIT));
    rally.end = endOf(session, entry["countTime"], entry["time"]);
    const RallyKind kind = attacks ? RallyKind(entry["ConergeType"].toInt()) : RallyKind::City;
    rally.target = readTarget(entry, kind, "name", "centerId");
    rally.attacker = readSide(entry["attacker"]);
    take(entry["attacker"]["teamId"], rally.attacker.attackId);
    if (entry["defener"].isObject())
        rally.defener = readSide(entry["defener"]);
    return rally;
}

void WorldTeamInfo(Session& session, const Content& c)
{
    auto& board = partOf(session).teamArmyData;
    board.clear();
    for (const bool attacks : {true, false})
        for (const Json entry : c[attacks ? "teamAttack" : "teamDefen"]) {
            const allianceConverge rally = readRally(session, entry, attacks);
            board.insert_or_assign(rally.teamId, rally);
        }
}

// --- Armies ---

TeamArmyData readArmy(const Session& session, const Json& entry)
{
    TeamArmyData army;
    take(entry["armyId"], army.armyId);
    take(entry["faceIcon"], army.face);
    army.status = MarchStatus(entry["status"].toInt(TEAM_ARMY_JOIN));
    army.end = endOf(session, entry["counttime"], entry["time"]);
    for (const Json stack : entry["army"])
        army.army.emplace_back(SoldierId(stack.at(0).toInt()), stack.at(1).toInt());
    take(entry["name"], army.name);
    take(entry["ctiy"], army.city);
    take(entry["fightPower"], army.fightPower);
    return army;
}

std::map<MarchId, TeamArmyData> readArmies(const Session& session, const Json& list)
{
    std::map<MarchId, TeamArmyData> armies;
    for (const Json entry : list)
        armies.insert_or_assign(MarchId(entry["armyId"].toInt()), readArmy(session, entry));
    return armies;
}

void WorldArmyTeamInfo(Session& session, const Content& c)
{
    ConvergeQueue& rally = partOf(session).teamArmyQueueData.emplace();
    take(c["teamId"], rally.teamId);
    rally.status = MarchStatus(c["status"].toInt(TEAM_WAIT));
    rally.end = endOf(session, c["countTime"], c["time"]);
    rally.target = readTarget(c, RallyKind(c["ConergeType"].toInt()), "targetName", "targetCenterId");
    take(c["familyName"], rally.family);
    take(c["leaderName"], rally.leader);
    rally.leaderCity = readTile(c["ox"], c["oy"]);
    take(c["soliderNum"], rally.soliderNum);
    take(c["maxSoliderNum"], rally.maxSoliderNum);
    take(c["playerNum"], rally.playerNum);
    take(c["maxPlayerNum"], rally.maxPlayerNum);
    partOf(session).teamArmyInfoData = readArmies(session, c["list"]);
}

void WorldCityArmy(Session& session, const Content& c)
{
    RalliesPart& part = partOf(session);
    part.teamCityArmyInfoData = readArmies(session, c["list"]);
    part.CityteamArmysoliderNum = c["soliderNum"].toInt();
    part.CityteamArmyMaxSoliderNum = c["maxSoliderNum"].toInt();
    part.CityteamArmyteamId = RallyId(c["teamId"].toInt());
}

// --- Histories ---

TeamHistoryData::Side readPastSide(const Json& side)
{
    return {side["name"].toText(), readTile(side), int(side["playerNum"].toInt()),
            FlagId(side["familyFlag"].toInt())};
}

void worldTeamHistory(Session& session, const Content& c)
{
    auto& history = partOf(session).teamHistoryList;
    history.clear();
    for (const Json entry : c["list"])
        history.push_back({entry["win"].toInt() == WON, entry["rType"].toInt() == RALLY_ATTACK,
                           seconds(entry["time"].toInt()), readPastSide(entry["attacker"]),
                           readPastSide(entry["defener"])});
}

void DefensHistoroy(Session& session, const Content& c)
{
    auto& history = partOf(session).defensHistoryList;
    history.clear();
    for (const Json entry : c["list"])
        history.push_back({entry["name"].toText(), entry["num"].toInt(), seconds(entry["time"].toInt())});
}

const Handles rallies({
    {MsgCode::WORLD_TEAM_INFO, WorldTeamInfo},
    {MsgCode::WORLD_TEAM_DETAIL, WorldArmyTeamInfo},
    {MsgCode::WORLD_TEAM_CITY_ARMY, WorldCityArmy},
    {MsgCode::WORLD_ARMY_DETAIL,
     [](Session& s, const Content& c) { partOf(s).ConvergeAid = readArmy(s, c); }},
    {MsgCode::WORLD_TEAM_HISTORY, worldTeamHistory},
    {MsgCode::ROLE_DEFENS_HISTORY, DefensHistoroy},
});

} // namespace
