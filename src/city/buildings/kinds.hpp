// What tells the kinds of buildings apart on the city's map.
#pragma once

#include "data/player/city.hpp"

// What is heard at a tap, by what it is and does; empty for silence.
[[nodiscard]] std::string_view soundOf(std::string_view type, BuildingState state);
// Stands beside the time that its work still takes.
[[nodiscard]] std::string_view iconOf(BuildingState state, std::string_view type);
