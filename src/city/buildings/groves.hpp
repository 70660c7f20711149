// The groves and gold mines of the city.
#pragma once

#include "data/ids.hpp"

class CityView;

// One whose load can be collected now; none if there is no such.
[[nodiscard]] PlotId loadedGrove(CityView& city);
