// What a lord may do only now and then.
#pragma once

#include "realm/player.hpp"

namespace realm {

// Whether he has done nothing of that kind for so long; then he does it now.
[[nodiscard]] bool takeTurn(const Player& player, std::string_view kind, Millis apart);
// The same, but refuses.
void keepPace(const Player& player, std::string_view kind, Millis apart, const char* refusal);

} // namespace realm
