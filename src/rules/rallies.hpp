// What the realm and the expedition screen both know of a rally.
#pragma once

#include "rules/marches.hpp"

// The share that the tower's research puts on top of its leader's speed.
[[nodiscard]] inline double rallySpeedBonus(const Properties& lords)
{
    return propertyOf(lords, "RallySpeed");
}
