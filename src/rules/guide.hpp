// The tutorial's chains of steps, and the tasks that begin them. The server keeps a step's number, so none
// ever changes: a chain counts upwards from its base.
#pragma once

#include "data/ids.hpp"

class Config;

inline constexpr int guideBeginning = 0; // of every new lord
inline constexpr int guide_End = 99;     // no chain runs
inline constexpr int guideCenterLevelUp = 100;
inline constexpr int guideBuildBarrack = 200;
inline constexpr int guideTreat = 300;
inline constexpr int guideUnionCityTrade = 400;
inline constexpr int guideDrawCard = 500;
inline constexpr int guideConquest = 600;
inline constexpr int guideReport = 700;
inline constexpr int guideExplore = 800; // no task begins these two
inline constexpr int guideCollect = 900;
inline constexpr int guideBattleStory = 1000;
inline constexpr int guideMoreBuilders = 1100;

[[nodiscard]] constexpr int chainOf(int step)
{
    return step / 100 * 100;
}

// What the first chain leads through, in this order.
inline constexpr TaskId HOUSE_TASK{1001};
inline constexpr TaskId MILL_TASK{1002};
inline constexpr TaskId WORKER_TASK{1003};
inline constexpr TaskId HARVEST_TASK{1004};
inline constexpr TaskId CENTRE_TASK{1005};
inline constexpr TaskId SAWMILL_TASK{1006};
inline constexpr TaskId QUARRY_TASK{1007};

inline constexpr TaskId guideDrawCard_TaskID{2014};
inline constexpr TaskId guideStory_TaskID{1028};
inline constexpr TaskId guideUnionCityTrade_TaskID{1011};
inline constexpr TaskId guideTreat_TaskID{1023};
inline constexpr TaskId guideReport_TaskID{1019};
inline constexpr TaskId guideConquest_TaskID{1017};
inline constexpr TaskId guideBuildBarrack_TaskID{1013};
inline constexpr TaskId guideMoreBuilders_TaskID{1035}; // the one before it
inline constexpr TaskId guideCenterLevelUp_TaskID{1012};

struct TaskGuide
{
    TaskId task;
    int base;
};
// Of the tasks that a lord has, the first of these decides alone.
inline constexpr TaskGuide TASK_GUIDES[]{{guideDrawCard_TaskID, guideDrawCard},
                                         {guideStory_TaskID, guideBattleStory},
                                         {guideUnionCityTrade_TaskID, guideUnionCityTrade},
                                         {guideTreat_TaskID, guideTreat},
                                         {guideReport_TaskID, guideReport},
                                         {guideConquest_TaskID, guideConquest},
                                         {guideBuildBarrack_TaskID, guideBuildBarrack},
                                         {guideMoreBuilders_TaskID, guideMoreBuilders},
                                         {guideCenterLevelUp_TaskID, guideCenterLevelUp}};

// Who attacks in the battle story. No server knows him.
inline constexpr std::int64_t STORY_ENEMY = -100;

// The kind that a people's barracks begin with.
[[nodiscard]] SoldierId firstSoldierOf(const Config& config, CountryId country);
