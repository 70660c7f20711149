// Groves and gold mines that come and go in the city, and the workers who gather there.
#pragma once

#include "realm/player.hpp"

namespace realm {

// Workers who are gathering now.
[[nodiscard]] int gatherers(const Player& player);

} // namespace realm
