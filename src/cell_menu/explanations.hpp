// What forts, city-states and events are, in four lines each.
#pragma once

#include "cell_menu/facts.hpp"

namespace cell_menu {

struct ExplanationRead // time for the tile's menu
{};

// Opens the one that suits the tile.
void explain(PointType type);
// The same, in place of the menu, when the lord taps such a place for the first time. False at other times.
[[nodiscard]] bool explainFirstVisit(const Facts& facts);

} // namespace cell_menu
