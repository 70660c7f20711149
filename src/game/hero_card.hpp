// A hero's card, the cell of every list of heroes: <use layout="ServantCell"/>.
#pragma once

#include "data/player/heroes.hpp"

#include <string>

class Node;

struct HeroCardLook
{
    bool isActived = true; // else grey
    bool state = true;     // free, or what he is busy with
    bool hint = true;      // a dot while the materials of a stage are there
    bool selected = false; // a tick, for lists in which several are chosen
};
// With level and stars.
void showHeroCard(Node& card, const ServantData& hero, const HeroCardLook& look = {});
// The same for one of the lord's own. Any other is grey, with the count of fragments.
void showHeroCard(Node& card, HeroId hero);
// Nothing but the portrait in its frame.
void showHeroPortrait(Node& card, HeroId hero);

// The look of that family for a frame of kit/icons: "rim" and "cell-blue" give "rim-blue".
[[nodiscard]] std::string inColourOf(std::string_view frame, std::string_view family);
// "light-green" to "light-orange".
[[nodiscard]] std::string heroNameColour(HeroId hero);
// A row of star pictures: one for each stage above the first.
void showStars(Node& row, int stage);
