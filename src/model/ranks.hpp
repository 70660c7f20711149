// The rankings as they were last told. A row's rank is its place in the list.
#pragma once

#include "data/map/cells.hpp"
#include "data/rank_kinds.hpp"
#include "data/stock.hpp"

#include <vector>

struct RankData
{
    PlayerId uid;
    std::int64_t fight = 0;
    std::string rname;
    int level = 0;
    BuildingId defId; // of the town centre
    int landbnum = 0;
};

struct RankAllianceData
{
    AllianceId uid;
    std::int64_t fight = 0;
    std::string rname;
    int level = 0;
    int member = 0;
    int fortnum = 0;
    int maxmember = 0; // where it is told
    FlagId familyFlag;
};

struct RankPlunderData
{
    PlayerId uid;
    std::string rname;
    int level = 0;
    std::int64_t num = 0; // of raids
    Stock loot;
    std::int64_t fight = 0;
    Tile city;
};

struct ScoreData
{
    PlayerId uid;
    std::int64_t score = 0;
    std::string rname;
    int level = 0;
    BuildingId defId;
    std::int64_t fighttime = 0; // battles fought
};

// In an activity.
struct LimitData
{
    PlayerId uid;
    std::int64_t num = 0; // points
    std::string name;
    int level = 0;
    std::string unit; // the alliance
};
using InvadeScoreData = LimitData;

struct RanksPart
{
    std::vector<RankData> rankdata;
    std::vector<RankAllianceData> rankAlliancedata;
    std::vector<RankPlunderData> plunderData;
    std::vector<ScoreData> scoreData;
    std::vector<LimitData> promotin_LimitList; // whichever of its three kinds came last
    std::vector<InvadeScoreData> invade_ScoreList;
};
