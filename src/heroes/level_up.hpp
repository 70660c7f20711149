// The two panels in which a hero rises: by experience items, and by promotion.
#pragma once

#include "data/ids.hpp"

class Form;

namespace heroes {

void openLevelUp(HeroId hero);
void openStageUp(HeroId hero);

// Name, power, attack, defence and health, which the panels and the hero screen show under the same names.
void showFigures(const Form& form, HeroId hero, int level, int stage);

} // namespace heroes
