// Farms, lumber mills and quarries fill up by the hour until somebody collects what they hold.
#pragma once

#include "realm/city/buildings.hpp"

namespace realm {

// What waits to be collected there now; 0 for other buildings.
[[nodiscard]] std::int64_t harvestOf(const Player& player, const Building& building);
// Sets down what has grown so far. Whatever changes its growth calls this first.
void bankHarvest(const Player& player, const Building& building);
// So much more lies there.
void addHarvest(const Player& player, const Building& building, double amount);

struct Production
{
    Stock hourly;
    Stock capacity;
};
[[nodiscard]] Production productionOf(const Player& player);

} // namespace realm
