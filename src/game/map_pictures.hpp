// The pictures of what comes and goes on the world map: the same on its tile, in its menu and in the search.
#pragma once

#include "data/config/map.hpp"

[[nodiscard]] std::string getMapRandEventIcon(const MapEventRow& row);
// Its lair. A row that is missing, or names a picture which is, gets a cave.
[[nodiscard]] std::string getBossIcon(const BossRow& row);
