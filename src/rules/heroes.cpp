#include "rules/heroes.hpp"

#include "data/config/troops.hpp"

#include <cmath>

const HeroStageRow* getStageAttribute(const Config& config, HeroId hero, int stage)
{
    for (const HeroStageRow& row : config.all<HeroStageRow>())
        if (row.servantId == hero && row.step == stage)
            return &row;
    return nullptr;
}

HeroAttributes getAttribute(const Config& config, HeroId hero, int level, int stage)
{
    const HeroRow& book = config[hero];
    const SoldierRow& base = config[book.soldierId];
    const HeroStageRow* const reached = getStageAttribute(config, hero, stage);
    const double percent = 100 + (reached ? reached->propertyAddPercent : 0);
    // Divided last, or a whole number would be rounded up by a fraction's error.
    const auto grown = [&](int first, int tenthsEachLevel) {
        const double tenths = first * 10.0 + (std::max(level, 1) - 1.0) * tenthsEachLevel;
        return std::int64_t(std::ceil(tenths * percent / 1000));
    };
    return {grown(base.attack, book.atkAdd), grown(base.defense, book.defAdd), grown(base.hp, book.hpAdd)};
}

std::int64_t getPower(const HeroAttributes& hero)
{
    // Defence counts by half, and never lowers the result.
    const double attack = double(hero.attack) / 14;
    const double defense = std::max(1 + (double(hero.defense) / 32 - 1) / 2, 1.0);
    const double hp = double(hero.hp) / 30;
    return std::int64_t(std::ceil(std::pow(attack * defense * hp, 0.67)));
}
