// What a lord can achieve over all his days.
#pragma once

#include "data/config.hpp"
#include "data/config/items.hpp"

using AchievementId = Id<struct AchievementRow>;

struct AchievementRow
{
    static const Table<AchievementRow> TABLE;

    AchievementId id;
    std::string name;
    std::string desc;
    std::string icon;
    std::int64_t time = 0; // the count to reach
    ItemAmounts reward;
    int sort = 1;
    // For the realm:
    std::string goal;    // as a task's
    AchievementId after; // it is listed once the reward of that one is taken

    void read(ConfigRow& in);
};
