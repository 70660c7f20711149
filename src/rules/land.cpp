#include "rules/land.hpp"

#include "data/income_kinds.hpp"
#include "rules/price.hpp"

std::map<ItemId, double> hourlyYield(const Properties& properties)
{
    std::map<ItemId, double> hourly;
    for (const IncomeKind& kind : RESOURCE_TYPE_KEYS)
        if (kind.way == IncomeKind::Collect)
            hourly[kind.item] = propertyOf(properties, kind.key);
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

std::int64_t priceAtOnce(const Config& config, const BastionRow& level, const Stock& owned)
{
    return getGemCost(config, {.needed = costOf(level), .time = level.time}, owned);
}

std::int64_t priceToFinish(const Config& config, Millis left)
{
    return getGemCost(config, {.time = left}, {});
}
