#include "rules/work.hpp"

#include <algorithm>

namespace {

// Twice the workers, half the time; only so many find a place.
Seconds shared(Seconds withFewest, int workers, int fewest, int most)
{
    return withFewest * std::max(1, fewest) / Staff{workers, fewest, most}.working();
}

std::string_view outputProperty(std::string_view buildingType)
{
    if (buildingType == BUILDING_TYPE_FOOD)
        return PROPERTYVALUE_OUTTYPE2;
    if (buildingType == BUILDING_TYPE_LUMBER)
        return PROPERTYVALUE_OUTTYPE1;
    return buildingType == BUILDING_TYPE_STONE ? PROPERTYVALUE_OUTTYPE3 : "";
}

} // namespace

int Staff::working() const
{
    return std::max({1, fewest, std::min(count, most)});
}

int Staff::efficiency() const
{
    const int usual = std::max(1, fewest);
    return tooFew() ? 0 : (100 * working() + usual - 1) / usual;
}

Millis Staff::retimed(Millis time, int other) const
{
    return time * working() / with(other).working();
}

Staff staffOf(const BuildingRow& building, int workers)
{
    return {workers, building.infarmer, building.inmaxfarmer};
}

Staff staffOf(const BuildingQueueRow& queue, int builders)
{
    return {builders, queue.initMinFamer, queue.initMaxFamer};
}

Seconds getCostTime(int workers, int fewest, int most, Seconds withFewest, const Properties& properties)
{
    return shared(withFewest, workers, fewest, most) * (1 - propertyOf(properties, PROPERTYVALUE_TRAINTIME));
}

Seconds getCurFarmerBuildCostTime(const BuildingRow& building, const BuildingQueueRow& queue, int builders,
                                  const Properties& properties)
{
    return shared(building.time, builders, queue.initMinFamer, queue.initMaxFamer) *
           (1 - propertyOf(properties, PROPERTYVALUE_BUILDTIME));
}

Seconds getTechTime(const TechRow& research, const BuildingRow& building, int workers,
                    const Properties& properties)
{
    const double left = 1 - propertyOf(properties, PROPERTYVALUE_TECHTIME);
    if (building.type == BUILDING_TYPE_TOWER)
        return Seconds(research.time1) * left;
    return shared(research.time1, workers, building.infarmer, building.inmaxfarmer) * left;
}

double getFoodOutPerHour(int workers, const BuildingRow& building)
{
    const int span = building.inmaxfarmer - building.infarmer;
    return building.out1 +
           double(workers - building.infarmer) * (building.out2 - building.out1) / (span == 0 ? 1 : span);
}

OutputEfficiency getResourceBuildingOutputEffeciency(const BuildingRow& building, int workers,
                                                     const Properties& properties,
                                                     std::span<const OutputBoost> running)
{
    const std::string_view own = outputProperty(building.type);
    OutputEfficiency share;
    share.output = propertyOf(properties, own) + propertyOf(properties, PROPERTYVALUE_OUTTYPEALL);
    share.capacity = share.output + propertyOf(properties, PROPERTYVALUE_OUTTYPELIMIT);
    for (const OutputBoost& boost : running) {
        const bool ofOutput = boost.property == own || boost.property == PROPERTYVALUE_OUTTYPEALL;
        if (ofOutput)
            share.output += boost.value;
        if (ofOutput || boost.property == PROPERTYVALUE_OUTTYPELIMIT)
            share.capacity += boost.value;
    }
    if (building.out1 > 0)
        share.workersOutput = getFoodOutPerHour(workers, building) / building.out1 - 1;
    if (building.infarmer > 0)
        share.workersCapacity = double(workers) / building.infarmer - 1;
    return share;
}

Yield yieldOf(const BuildingRow& building, int workers, const Properties& properties,
              std::span<const OutputBoost> running)
{
    if (building.out1 == 0 || staffOf(building, workers).tooFew())
        return {};
    const OutputEfficiency gain = getResourceBuildingOutputEffeciency(building, workers, properties, running);
    return {.hourly = getFoodOutPerHour(workers, building) * (1 + gain.output),
            .capacity = double(building.capacity) * (1 + gain.workersCapacity) * (1 + gain.capacity)};
}
