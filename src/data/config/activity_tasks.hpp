// What the festival, the fair and the parade ask a lord to do.
#pragma once

#include "data/config/items.hpp"

// A deed of the realm and, unless that is 0, its subject: "event:2".
using CountedDeed = std::pair<std::string, std::int64_t>;

// Of the festival.
struct ActivityTaskRow
{
    static const Table<ActivityTaskRow> TABLE;

    Id<ActivityTaskRow> id;
    std::string describe;
    CountedDeed deed;
    std::int64_t need = 1;
    ItemAmounts reward;

    void read(ConfigRow& in);
};

// A task of the fair.
struct DailyHappyRow
{
    static const Table<DailyHappyRow> TABLE;

    struct Step
    {
        std::int64_t count = 0;
        std::int64_t points = 0;
    };

    Id<DailyHappyRow> id;
    std::string stage; // its name
    std::string desc;
    CountedDeed deed;
    std::vector<Step> perAward; // "count|points;count|points", rising

    void read(ConfigRow& in);
};

// One of the parade's four scores.
struct ParadeScoreRow
{
    static const Table<ParadeScoreRow> TABLE;

    Id<ParadeScoreRow> id;
    std::string describe;
    std::string icon;
    CountedDeed deed;
    std::int64_t per = 1;  // deeds for a point
    std::int64_t most = 0; // points in a run

    void read(ConfigRow& in);
};
