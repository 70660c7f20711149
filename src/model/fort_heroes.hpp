// What the server has told of the forts' god-generals: their trials with the ranks, and their soldiers.
#pragma once

#include "data/config/god_generals.hpp"
#include "data/end_time.hpp"

// A god-general and his trial at one fort.
struct FortHeroData
{
    bool open = false;
    Tile place;
    std::int64_t startId = 0;
    GodGeneralId heroDefid;
    int amityLevel = 0;
    std::int64_t amityExp = 0;
    int CurNum = 0; // attempts left
    EndTime countdown;
    std::int64_t surplusBlood = 0;
    EndTime cooling; // until the next attempt
    int allNum = 0;  // layers
    int nowNum = 0;
    std::int64_t active = 0; // of the alliance
    double addHurt = 0;      // a share
    bool owner = false;
    bool cur = false; // the fort that was asked for
};

struct FortHeroRankInfo
{
    int Ranking = 0;
    std::string name;
    std::string HurtPercent; // as sent
};

// Of a trial that runs.
struct FortHeroRankData
{
    GodGeneralId heroid;
    EndTime CountTime;
    int SurplusNum = 0;
    std::int64_t surplusBlood = 0;
    EndTime CountExperTime; // until the next attempt
    int nowNum = 0;
    int allNum = 0;
    double addHurt = 0;
    std::vector<FortHeroRankInfo> RankList;
    std::optional<FortHeroRankInfo> meInfo;
};

struct FortHeroHistoryRankInfo
{
    int Ranking = 0;
    std::string id; // all as sent
    std::string name;
    std::string level;
    std::string HurtPercent;
    std::string Integal;
};

// Of the last trial that has ended.
struct FortHeroHistoryRankData
{
    GodGeneralId heroid; // none: there was no such trial
    GodGeneralId heroName;
    std::chrono::seconds time{0};
    int killNum = 0;
    int nowNum = 0;
    int allNum = 0;
    std::vector<FortHeroHistoryRankInfo> RankList;
};

struct FortHeroSoldier
{
    GodGeneralId heroid;
    std::int64_t soldierid = 0; // his order
};

struct FortRecuritSoldier
{
    enum Payment : int
    {
        Resources = 1,
        Diamonds = 2
    };

    int index = 0; // from 0, as it is ordered
    SoldierId soldierid;
    std::int64_t num = 0;
    Payment recuritType = Resources;
    ItemAmounts needmak;
    bool halfrecurit = false; // it has been bought
};

struct FortRecuritSoldierData
{
    std::int64_t soldierid = 0;
    int recuritNum = 0; // orders left
    EndTime CountTime;
};

// `session().user.get<FortHeroesPart>()`
struct FortHeroesPart
{
    std::vector<FortHeroData> fortheroData;
    std::optional<FortHeroRankData> fortheroRankList;
    FortHeroHistoryRankData fortheroHistoryRankList;
    std::vector<FortHeroSoldier> fortHeroSoldierList;
    std::vector<FortRecuritSoldier> fortRecuritSoldierList;
    FortRecuritSoldierData fortRecuritSoldierData;
};
