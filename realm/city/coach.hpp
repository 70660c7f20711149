// The coach yard gathers what a lord's lands yield by the hour, and holds so much of each resource.
#pragma once

#include "realm/city/buildings.hpp"

namespace realm {

// In an hour: a list of `itemId` and `num`.
[[nodiscard]] std::vector<JsonWriter> describeCoachYield(const Player& player);

} // namespace realm
