// Where the lords' cities stand. They are founded outwards from one place, so that nobody lives alone.
#pragma once

#include "realm/map/cells.hpp"

namespace realm {

inline constexpr Tile FIRST_HOME{172, 728}; // in green land, with a fort and three city-states around it

// The front one of its four tiles.
[[nodiscard]] Tile homeOf(const Player& player);
// The same on the map of his connection, where not every lord has one.
[[nodiscard]] Tile cityOf(const Player& player);
[[nodiscard]] std::optional<Tile> findCity(const Player& player);

[[nodiscard]] std::vector<Tile> tilesOfCity(Tile front);
// On the map of his connection, as is the free land below. Whatever was on its tiles goes.
void putCity(const Player& player, Tile front);
// Somewhere in the outer rings, clear of other cities.
[[nodiscard]] Tile drawRoomForCity(World& world);

// The free land beside a lord's city and land, the nearest first.
[[nodiscard]] std::vector<Tile> freeLandBeside(const Player& player);

} // namespace realm
