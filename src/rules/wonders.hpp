// A wonder can be turned into another one of its people and level, for a share of what that level takes.
#pragma once

#include "data/config/buildings.hpp"

[[nodiscard]] bool isConversion(const BuildingRow& standing, const BuildingRow& target);
// The row with the price and the times that it has as the target of a conversion.
[[nodiscard]] BuildingRow asConversion(const Config& config, BuildingRow target);
