// What works for the lord for a time.
#pragma once

#include "rules/work.hpp"

// What the running boosts of that building add, for getResourceBuildingOutputEffeciency.
[[nodiscard]] std::vector<OutputBoost> boostsAt(PlotId plot);
