#include "rules/wonders.hpp"

#include "data/config/constants.hpp"

#include <cmath>

bool isConversion(const BuildingRow& standing, const BuildingRow& target)
{
    return standing.type == BUILDING_TYPE_WONDER && target.type == standing.type &&
           target.countryId == standing.countryId && target.level == standing.level &&
           target.id != standing.id;
}

BuildingRow asConversion(const Config& config, BuildingRow target)
{
    const double share = constant(config, ConstKey::CK_WONDER_TRANSFER_PERCENT);
    const auto partOf = [share](std::int64_t whole) {
        return std::int64_t(std::ceil(double(whole) * share));
    };
    const Stock whole = target.cost;
    target.cost = {partOf(whole.food), partOf(whole.wood), partOf(whole.stone), partOf(whole.gold)};
    target.time = std::chrono::seconds(partOf(target.time.count()));
    target.time2 = std::chrono::seconds(partOf(target.time2.count()));
    return target;
}
