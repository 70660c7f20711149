// The way into the city.
#pragma once

#include "realm/player.hpp"

namespace realm {

// What all features `tell`.
void tellLists(Player& player);

} // namespace realm
