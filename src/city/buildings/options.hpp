// Which options a building has.
#pragma once

#include "data/player/city.hpp"

// The ids of its buttons in their order. `building` is the level that stands, or that is being built for the
// first time; `free` tells that its work can be finished without diamonds.
[[nodiscard]] std::vector<std::string_view> optionsOf(const BuildingRow& building, BuildingState state,
                                                      bool free);
// Whether a building with too few workers refuses it.
[[nodiscard]] bool needsWorkers(std::string_view option);
