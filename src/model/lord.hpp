// What the display and the profile both show of the lord.
#pragma once

#include "data/ids.hpp"

// The era of the town centre, from 0.
[[nodiscard]] int getCenterBuildingTime();
// For the next level; at the highest one, what that itself has taken. Never 0.
[[nodiscard]] std::int64_t experienceNeeded();
// The hero whose head stands for the lord; none for the plain portrait.
[[nodiscard]] HeroId lordsFace();
