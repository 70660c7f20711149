// How a lord shows himself to others.
#pragma once

#include "realm/player.hpp"

namespace realm {

// The hero whose head stands for him; none for the plain portrait.
[[nodiscard]] HeroId faceOf(const Player& player);

} // namespace realm
