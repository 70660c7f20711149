// Who is playing, and since when the others aren't.
#pragma once

#include "realm/player.hpp"

namespace realm {

// As lists tell it: 0 while he plays. Neighbours keep hours of their own.
[[nodiscard]] Millis lastLogoutOf(const Player& player);
[[nodiscard]] bool isSignedIn(const Player& player);
// Since midnight (UTC).
[[nodiscard]] Millis timeOnlineToday(const Player& player);
// Before he comes or goes, and whenever his time should be saved.
void notePresence(const Player& player);

} // namespace realm
