// The tiles that a building covers besides its own. All lists go by x, and within that by y.
#pragma once

#include "net/ids.hpp"

#include <vector>

[[nodiscard]] std::vector<Tile> getNearCrood(Tile centre);          // the 8 neighbours: a fort
[[nodiscard]] std::vector<Tile> getThroneNearCrood(Tile centre);    // the 24 around a throne
[[nodiscard]] std::vector<Tile> getUnionCityNearCrood(Tile centre); // the 3 behind a city or a city-state

// The square that reaches so far from its middle, without the middle.
[[nodiscard]] std::vector<Tile> tilesAround(Tile centre, int reach);
