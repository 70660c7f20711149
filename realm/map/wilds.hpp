// What the dice put on the home map. Each patch of 4 x 4 tiles has one event at most, and another every few
// hours. The cells know what has been touched since.
#pragma once

#include "realm/map/cells.hpp"

namespace realm {

[[nodiscard]] std::vector<std::pair<Tile, Event>> wildEventsIn(const World& world, Area area);

} // namespace realm
