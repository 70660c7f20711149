// What an enemy finds in a lord's city.
#pragma once

#include "realm/war/marches.hpp"
#include "realm/war/reports.hpp"

namespace realm::war {

// Soldiers and traps at home, the heroes on the wall, the gate and the tower.
[[nodiscard]] Party garrisonOf(const Player& lord);
// The town centre hides some of each resource, and of the rest one raid takes half at most.
[[nodiscard]] std::vector<ScoutReport::Store> storesOf(const Player& lord);
// 0 without one.
[[nodiscard]] int towerLevel(const Player& lord);
// A march's `thwarted`: if the city's shield is why, it and all of its rally get the report of that.
bool meetShield(const Player& player, const March& march, const Refusal& why);

} // namespace realm::war
