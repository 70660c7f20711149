// A fleet's battle for a stronghold of the sea.
#pragma once

#include "realm/war/marches.hpp"

namespace realm::sea {

// Books the losses, the ship's damage, the stronghold's fate and the points, and tells of them. The fleet is
// changed but not saved.
void assault(const Player& player, war::March& fleet);

} // namespace realm::sea
