// What holds for all who dig, soldiers and heroes.
#pragma once

#include "realm/map/cells.hpp"

namespace realm::war {

// Refuses land without finds, an enemy's, and what the lord has no tool for.
void checkDigSite(const Player& player, Place place);
// One of a land's finds, by their weights; on some days twice. Soldiers bring home what they found before.
[[nodiscard]] ItemAmounts digOnce(World& world, const ItemAmounts& finds, Millis at);

} // namespace realm::war
