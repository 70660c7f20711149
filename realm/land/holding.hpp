// What a lord does with land that he holds: he lists it, shares what comes to it, and gives it up.
#pragma once

#include "realm/war/marches.hpp"

namespace realm::land {

// The `x` and `y` of a request, on the map of its connection. Refuses what lies beyond it.
[[nodiscard]] Place placeNamedIn(const Player& player, const Json& content);

// Refuses a carriage or a chest on the land of an ally who keeps it for himself.
void checkShared(const Player& player, const Cell& cell);

// The place where a march stays is no longer what it was: it goes home, and its lord hears of that.
void sendAway(World& world, war::March& march);
// All who stay there.
void sendAllAway(World& world, Place place);
// That lord has fewer friends than before: no garrison stays with an enemy, neither his nor theirs.
void partGarrisons(const Player& lord);

} // namespace realm::land
