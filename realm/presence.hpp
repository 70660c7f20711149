// Who is playing, and since when the others aren't.
#pragma once

#include "realm/player.hpp"

namespace realm {

// As lists tell it: 0 while he plays. Neighbours keep hours of their own.
[[nodiscard]] Millis lastLogoutOf(const Player& player);
void notePresence(const Player& player);

} // namespace realm
