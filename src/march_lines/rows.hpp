// The rows of the march queue: Node_troopLineItem.layout, for an army or for the lord's troop of heroes.
#pragma once

#include "data/map/marches.hpp"
#include "kit/form.hpp"

namespace march_lines {

struct RowWords
{
    std::string icon; // may be empty
    int number = 1;
    std::string doing;
    std::string_view button; // its picture
    std::string_view title;  // a text's key
};
void showRow(const Form& row, const RowWords& words);

void showHeroTroop(Node& node, const HeroTroopLineData& troop);

// The camera glides there; `then` follows if it arrives.
void lookAt(Tile tile, std::function<void()> then = {});

} // namespace march_lines
