// What the panel at the left of a tile tells.
#pragma once

#include "cell_menu/facts.hpp"
#include "cell_menu/lines.hpp"

namespace cell_menu {

// Of a boss, an event, a city-state or a hero's errand. False where the tile has none of them.
[[nodiscard]] bool initEventInfo(Lines& lines, const Facts& facts);
// Of anything else: its holder, what it brings, what protects it. False where there is nothing to tell.
[[nodiscard]] bool initInfo(Lines& lines, const Facts& facts);

// "+7%", "+0.5%".
[[nodiscard]] std::string shareText(double share);
// What gatherers gain on an enemy's land.
[[nodiscard]] std::string hostileBonusText();

} // namespace cell_menu
