// How long work takes and what it yields, by the workers who do it. Client and realm reckon with the same
// functions, so that a bar starts where the realm's clock stands.
#pragma once

#include "data/config/buildings.hpp"
#include "data/config/research.hpp"
#include "engine/base/clock.hpp"
#include "rules/properties.hpp"

#include <span>

// The workers of a building, or the builders of a queue.
struct Staff
{
    int count = 0;
    int fewest = 0;
    int most = 0;

    [[nodiscard]] Staff with(int other) const { return {other, fewest, most}; }
    [[nodiscard]] bool tooFew() const { return count < fewest; } // the work stands still
    [[nodiscard]] bool hasRoom() const { return count < most; }
    // Those by whom times are divided. Too few count as the fewest: their work is halted, not slow.
    [[nodiscard]] int working() const;
    // Their speed in percent of that of the fewest, rounded up.
    [[nodiscard]] int efficiency() const;
    // What a time of theirs becomes with another number.
    [[nodiscard]] Millis retimed(Millis time, int other) const;
};
[[nodiscard]] Staff staffOf(const BuildingRow& building, int workers);
[[nodiscard]] Staff staffOf(const BuildingQueueRow& queue, int builders);

// Workers who are hired for a time, as a property.
inline constexpr std::string_view PROPERTYVALUE_FARMERADD = "FarmerAdd";

// Training one soldier. Fewer workers than the fewest count as the fewest, more than the most as the most.
[[nodiscard]] Seconds getCostTime(int workers, int fewest, int most, Seconds withFewest,
                                  const Properties& properties);
// Building or upgrading, with so many of a queue's builders.
[[nodiscard]] Seconds getCurFarmerBuildCostTime(const BuildingRow& building, const BuildingQueueRow& queue,
                                                int builders, const Properties& properties);
// Research, with the workers of the building that does it. A watchtower's takes the same time with any
// number.
[[nodiscard]] Seconds getTechTime(const TechRow& research, const BuildingRow& building, int workers,
                                  const Properties& properties);

// What a resource building yields in an hour, of whatever resource.
[[nodiscard]] double getFoodOutPerHour(int workers, const BuildingRow& building);

// A running boost of one building, or one of its effects.
struct OutputBoost
{
    std::string property;
    double value = 0;
};

// What a resource building gains, as shares of its plain figures.
struct OutputEfficiency
{
    double output = 0;
    double capacity = 0;
    double workersOutput = 0; // what more than the fewest workers add
    double workersCapacity = 0;
};
[[nodiscard]] OutputEfficiency getResourceBuildingOutputEffeciency(const BuildingRow& building, int workers,
                                                                   const Properties& properties,
                                                                   std::span<const OutputBoost> running = {});

// All of that together. Too few workers bring in nothing.
struct Yield
{
    double hourly = 0;
    double capacity = 0;
};
[[nodiscard]] Yield yieldOf(const BuildingRow& building, int workers, const Properties& properties,
                            std::span<const OutputBoost> running = {});
