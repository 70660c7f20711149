#include "rules/hero_growth.hpp"

#include <algorithm>

int maxHeroLevel(const Config& config)
{
    int highest = 1;
    for (const HeroLevelRow& row : config.all<HeroLevelRow>())
        highest = std::max(highest, row.id);
    return highest;
}

std::int64_t getNextLevelExp(const Config& config, int level)
{
    const HeroLevelRow* const next =
        config.all<HeroLevelRow>().find(std::min(level + 1, maxHeroLevel(config)));
    return next ? next->exp : 0;
}

std::int64_t expToMaxLevel(const Config& config, HeroProgress from)
{
    std::int64_t needed = -from.exp;
    for (const HeroLevelRow& row : config.all<HeroLevelRow>())
        if (row.id > from.level)
            needed += row.exp;
    return std::max<std::int64_t>(needed, 0);
}

HeroProgress getLvAndExp(const Config& config, HeroProgress from, std::int64_t gained)
{
    const int highest = maxHeroLevel(config);
    from.exp += gained;
    while (from.level < highest && from.exp >= getNextLevelExp(config, from.level)) {
        from.exp -= getNextLevelExp(config, from.level);
        ++from.level;
    }
    if (from.level >= highest)
        from.exp = 0;
    return from;
}
