// The two panels in which one of the lord's heroes rises: by experience items, and by promotion.
#pragma once

#include "data/ids.hpp"

namespace heroes {

void openLevelUp(HeroId hero);
void openStageUp(HeroId hero);

} // namespace heroes
