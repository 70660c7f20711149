// How players are told what a building is busy with.
#pragma once

#include "data/player/city.hpp"

// The key of what a state of that type of building is called.
[[nodiscard]] std::string_view nameOf(BuildingState state, std::string_view type);
