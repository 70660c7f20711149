// What the panel at the left of a tile tells.
#pragma once

#include "cell_menu/facts.hpp"
#include "cell_menu/lines.hpp"

namespace cell_menu {

// Of a boss, an event, a city-state or a hero's errand. False where the tile has none of them.
[[nodiscard]] bool initEventInfo(Lines& lines, const Facts& facts);
// Of anything else: its holder, what it brings, what protects it. False where there is nothing to tell.
[[nodiscard]] bool initInfo(Lines& lines, const Facts& facts);
// Of a fort's trial and of the night demon, where their ranks have come.
[[nodiscard]] bool initFortHeroRank(Lines& lines, const Facts& facts);
[[nodiscard]] bool initmumboRank(Lines& lines, const Facts& facts);
// The best lords of the cross-server war, beside one of its thrones.
[[nodiscard]] bool initCrossScoreRank(Lines& lines, const Facts& facts);
// Of the home world's throne: who holds it and how far he is, or who reigns.
[[nodiscard]] bool ThroneInfo(Lines& lines, const Facts& facts);
// The panel at the right, where soldiers are stationed on the tile.
void initStationInfo(const Form& menu, Tile tile);

// "+7%", "+0.5%".
[[nodiscard]] std::string shareText(double share);
// What gatherers gain on an enemy's land.
[[nodiscard]] std::string hostileBonusText();

} // namespace cell_menu
