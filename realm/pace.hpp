// What a lord may do only now and then.
#pragma once

#include "realm/player.hpp"

namespace realm {

// Refuses where he has done something of that kind less than `apart` ago.
void keepPace(const Player& player, std::string_view kind, Millis apart, const char* refusal);

} // namespace realm
