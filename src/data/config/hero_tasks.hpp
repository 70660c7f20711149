// The tasks of the city-states, and what heroes meet while they explore for one.
#pragma once

#include "data/config/map.hpp"

// What a round of exploring takes.
[[nodiscard]] std::int64_t energyForARound(const Config& config);

using HeroTaskId = Id<struct HeroTaskRow>;
struct HeroTaskRow
{
    static const Table<HeroTaskRow> TABLE;

    struct Aim
    {
        std::string words;
        int condition = 0;
        std::int64_t needed = 0;
    };

    HeroTaskId id;
    std::string name;
    std::string desc;
    std::vector<Aim> aims; // columns `gole` and `comConType`
    ItemAmounts rewards;
    int quality = 1; // up to 4
    std::string titleColor = "ink";
    std::int64_t sugForce = 0; // the power that wins every fight
    PveBuildId buildId;
    std::chrono::seconds time{0};

    void read(ConfigRow& in);
};

using PveEventId = Id<struct PveEventRow>;
struct PveEventRow
{
    static const Table<PveEventRow> TABLE;
    // Of `type`. All but fights succeed; what is seen on a dig is only told.
    static constexpr int FIGHT = 1, SEEN_ON_A_DIG = 3;

    PveEventId id;
    int type = FIGHT;
    int condition = 0; // of tasks, that it counts for
    std::string desc;
    std::string winText;
    std::string failText;

    void read(ConfigRow& in);
};
