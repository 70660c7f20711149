// What the heroes' screens have in common.
#pragma once

#include "data/config/heroes.hpp"
#include "data/player/heroes.hpp"
#include "engine/ui/rich_text.hpp"

class Form;

namespace heroes {

// Name with stage, level, attack, defence and health, under the names that all layouts have for them.
void showFigures(const Form& form, const ServantData& hero);

// A share as players see it: in per cent with two decimals, and never more than it is. 0.0405 is 4.04.
[[nodiscard]] double shownPercent(double share);
// The property's name, then its amount in green, as a line of a rich text.
void addBonusLine(std::vector<RichRun>& text, const std::string& property, std::string_view amount,
                  std::string_view look);
[[nodiscard]] bool isPercent(const std::string& property);

} // namespace heroes
