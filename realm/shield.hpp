// The city's shield. A newcomer has one until the town centre has grown; later ones are raised for a time,
// and each needs a rest before the next.
#pragma once

#include "realm/player.hpp"

namespace realm {

// On the cross-server map no city has one; at home that of a lord who is away there has.
[[nodiscard]] bool isShielded(const Player& player);
// In place of any other, and without a rest afterwards.
void shieldFallenCity(const Player& player, Millis time);
// Of whatever kind, as when the lord attacks another.
void dropShield(const Player& player);

} // namespace realm
