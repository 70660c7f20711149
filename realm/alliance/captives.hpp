// Fallen cities. Each lost battle breaks a part of a city's defence, which grows back. When none is left, the
// city falls to the victor's alliance, until a day has passed, its lord has paid for a revolt, or one of his
// allies has beaten the occupiers. On the cross-server map it is servers that hold cities, until the round is
// over. The functions below go by the map of the lord's connection.
#pragma once

#include "realm/map/cells.hpp"
#include "realm/war/fight.hpp"

namespace realm::alliance {

[[nodiscard]] bool isCaptive(const Player& lord);

// The victor has won a battle for that lord's city.
void breach(const Player& victor, const Player& lord);

// The cell is the fallen city of one of the attacker's allies.
[[nodiscard]] bool comesToRescue(const Player& attacker, const Cell& cell);
[[nodiscard]] war::Party occupiersOf(const Player& captive);
void liberate(const Player& captive);

} // namespace realm::alliance
