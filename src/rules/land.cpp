#include "rules/land.hpp"

#include "data/income_kinds.hpp"
#include "rules/price.hpp"

std::map<ItemId, double> hourlyYield(std::span<const LandRow* const> lands, const Properties& properties)
{
    std::map<ItemId, double> hourly;
    for (const LandRow* const land : lands)
        for (const auto& [key, value] : land->ext)
            if (const IncomeKind* const kind = findIncomeKind(key); kind && kind->way == IncomeKind::Collect)
                hourly[kind->item] += value * (1 + propertyOf(properties, key));
    return hourly;
}

std::int64_t priceToGiveUp(const Config& config, const LandRow& land)
{
    return land.landlv * std::int64_t(constant(config, ConstKey::CK_GIVEUP_LAND));
}

Stock costOf(const BastionRow& level)
{
    return {level.food, level.wood, level.stone, level.gold};
}

std::int64_t priceAtOnce(const Config& config, const BastionRow& level, Millis time, const Stock& owned)
{
    return getGemCost(config, {.needed = costOf(level), .time = time}, owned);
}
