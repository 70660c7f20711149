// Soldiers eat, at home and away: once an hour what has come together, and after an absence all at once, but
// for no longer than farms take to fill. Who has too little food gives what there is, and owes nothing.
#pragma once

#include "realm/player.hpp"

namespace realm::army {

// Food a minute.
[[nodiscard]] double upkeepOf(const Player& player);
// Before the army or its appetite changes.
void bankUpkeep(const Player& player);
// For battles: the hungry fight worse.
[[nodiscard]] bool isHungry(const Player& player);

} // namespace realm::army
