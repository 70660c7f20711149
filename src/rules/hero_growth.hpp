// How heroes are won and how they rise. The client foretells with these what the realm then grants.
#pragma once

#include "data/config/heroes.hpp"

inline constexpr int DRAWCARDLAYER_NORMAL = 1;
inline constexpr int DRAWCARDLAYER_SENIOR = 2;
inline constexpr int DRAWCARDLAYER_TENNUM = 10;
inline constexpr std::int64_t SENIOR_ONEDIMOND = 1000; // for each grand draw without a ticket
inline constexpr ItemId SUMMON_TICKET{2019};

struct HeroProgress
{
    int level = 1;
    std::int64_t exp = 0; // towards the next one
};

[[nodiscard]] int maxHeroLevel(const Config& config);
// At the highest level: what that one took.
[[nodiscard]] std::int64_t getNextLevelExp(const Config& config, int level);
[[nodiscard]] std::int64_t expToMaxLevel(const Config& config, HeroProgress from);
[[nodiscard]] HeroProgress getLvAndExp(const Config& config, HeroProgress from, std::int64_t gained);
