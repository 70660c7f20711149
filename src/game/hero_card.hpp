// A hero's card, the cell of every list of heroes: <use layout="ServantCell"/>.
#pragma once

#include "data/player/heroes.hpp"

class Node;

// With level, stars and what the hero is busy with; a dot if the materials for the next stage are there.
void showHeroCard(Node& card, const ServantData& hero);
// The same for one of the lord's own. Any other is grey, with the count of fragments.
void showHeroCard(Node& card, HeroId hero);

[[nodiscard]] bool hasFragmentsFor(HeroId hero);
// False at the highest stage. The level plays no part.
[[nodiscard]] bool canUpStep(const ServantData& hero);
