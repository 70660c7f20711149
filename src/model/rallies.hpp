// What the server last told of the alliance's rallies and of reinforcements. Each reply replaces its list.
#pragma once

#include "data/end_time.hpp"
#include "data/map/cells.hpp"
#include "net/ids.hpp"
#include "net/march_status.hpp"
#include "rules/rallies.hpp"

#include <map>

struct RallyTarget
{
    RallyKind ConergeType = RallyKind::City;
    std::string CaptainName;
    std::int64_t centerId = 0; // the row of its town centre; of a legion, that of its boss
    Tile place;
    FortId ffrId{}; // of a fort
};

// One side of a rally on the board.
struct aConvergeBattle
{
    std::string family;
    std::string leader;
    int playernum = 0;
    int playmaxNum = 0;
    std::vector<std::string> playerlist;
    std::int64_t attackId = 0; // for the request of the details; the defenders have none
};

struct allianceConverge
{
    bool attacks = false; // or the alliance is attacked
    RallyId teamId;
    MarchStatus status = TEAM_WAIT;
    EndTime end;
    RallyTarget target;
    aConvergeBattle attacker;
    std::optional<aConvergeBattle> defener;
};

// A rally in detail.
struct ConvergeQueue
{
    RallyId teamId;
    MarchStatus status = TEAM_WAIT;
    EndTime end;
    RallyTarget target;
    std::string family;
    std::string leader;
    Tile leaderCity;
    std::int64_t soliderNum = 0;
    std::int64_t maxSoliderNum = 0;
    int playerNum = 0;
    int maxPlayerNum = 0;
};

// An army in a rally, or one that reinforces a city.
struct TeamArmyData
{
    MarchId armyId;
    MarchStatus status = TEAM_ARMY_JOIN;
    EndTime end;
    std::vector<std::pair<SoldierId, std::int64_t>> army;
    std::string name; // its lord's; of the player's own aid, the city's that it is for
    HeroId face;      // its lord's
    // Only of those in the player's city.
    std::int64_t city = 0; // the row of its lord's town centre
    std::int64_t fightPower = 0;
};
using ArmyAidData = TeamArmyData;

struct TeamHistoryData
{
    struct Side
    {
        std::string name;
        Tile place;
        int playerNum = 0;
        FlagId familyFlag;
    };

    bool won = false;
    bool attacked = false; // the player's side
    Millis time{0};
    Side attacker;
    Side defener;
};

struct DefensHistoryData
{
    std::string name;
    std::int64_t num = 0; // of soldiers
    Millis time{0};
};

struct RalliesPart
{
    std::map<RallyId, allianceConverge> teamArmyData;

    std::optional<ConvergeQueue> teamArmyQueueData; // the one that was asked for last
    std::map<MarchId, TeamArmyData> teamArmyInfoData;

    std::map<MarchId, TeamArmyData> teamCityArmyInfoData;
    std::int64_t CityteamArmysoliderNum = 0;
    std::int64_t CityteamArmyMaxSoliderNum = 0;
    RallyId CityteamArmyteamId;

    std::optional<ArmyAidData> ConvergeAid;

    // In the server's order.
    std::vector<TeamHistoryData> teamHistoryList;
    std::vector<DefensHistoryData> defensHistoryList;
};
