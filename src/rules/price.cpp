#include "rules/price.hpp"

#include "rules/ocean.hpp"

#include <algorithm>
#include <cmath>

namespace {

ConstKey timePrices(WorkKind kind)
{
    switch (kind == SHIP_REPAIR ? WorkKind::Healing : kind) {
    case WorkKind::Building:
        return ConstKey::CK_BUILD_TIME_COST;
    case WorkKind::Research:
        return ConstKey::CK_TECH_TIME_COST;
    case WorkKind::Healing:
        return ConstKey::CK_TREAT_TIME_COST;
    default:
        return ConstKey::CK_TRAIN_TIME_COST; // traps and ships too
    }
}

std::string_view timeProperty(WorkKind kind)
{
    switch (kind) {
    case WorkKind::Building:
        return PROPERTYVALUE_BUILDTIME;
    case WorkKind::Training:
        return PROPERTYVALUE_TRAINTIME;
    case WorkKind::Research:
        return PROPERTYVALUE_TECHTIME;
    case WorkKind::Healing:
        return PROPERTYVALUE_TREATTIME;
    default:
        return PROPERTYVALUE_TRAPTIME;
    }
}

// The whole of an amount costs what its size says.
double priceOf(const Config& config, ConstKey prices, double amount)
{
    return amount > 0 ? getXresPrice(config, prices, amount) * amount : 0;
}

std::int64_t roundedUp(double price)
{
    constexpr double CRUMB = 1e-6; // what the sum of fractions may be too much
    return std::int64_t(std::ceil(price - CRUMB));
}

} // namespace

std::int64_t getGemCost(const Config& config, const GemRequest& request, const Stock& owned)
{
    const Stock& needed = request.needed;
    return roundedUp(priceOf(config, timePrices(request.kind), request.time.count()) +
                     priceOf(config, ConstKey::CK_FOOD_BUY_PRICE_LIST, double(needed.food - owned.food)) +
                     priceOf(config, ConstKey::CK_WOOD_BUY_PRICE_LIST, double(needed.wood - owned.wood)) +
                     priceOf(config, ConstKey::CK_STONE_BUY_PRICE_LIST, double(needed.stone - owned.stone)) +
                     priceOf(config, ConstKey::CK_GOLD_BUY_PRICE_LIST, double(needed.gold - owned.gold)) +
                     request.spItemCost);
}

std::int64_t getGemCost(const Config& config, const GemRequest& request, const Stock& owned,
                        const Properties& properties)
{
    GemRequest shortened = request;
    shortened.time *= getTimePercentByPropertyValue(config, properties, timeProperty(request.kind));
    if (request.kind == WorkKind::Building)
        shortened.time -= freeTime(properties);
    return getGemCost(config, shortened, owned);
}

std::int64_t getGemCost(const Config& config, const BuildingRow& target, Seconds byCrew, const Stock& owned,
                        const Properties& properties)
{
    const Seconds time = byCrew <= freeTime(properties) ? Seconds(0) : Seconds(target.time2);
    return getGemCost(config, {.needed = target.cost, .time = time}, owned, properties);
}

std::int64_t getImmeCost(const Config& config, WorkKind kind, Seconds left, const Properties& properties)
{
    const Seconds paid = kind == WorkKind::Building ? left - freeTime(properties) : left;
    return roundedUp(priceOf(config, timePrices(kind), paid.count()));
}

double getSpItemCost(const Config& config, ItemId item, std::int64_t count)
{
    return constantFor(config, ConstKey::CK_SPECIAL_ITEM_COST, double(item.number())) *
           double(std::max<std::int64_t>(0, count));
}
