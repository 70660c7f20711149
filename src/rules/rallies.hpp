// What the realm and the client both know of a rally.
#pragma once

#include "rules/marches.hpp"

// Against what a rally goes.
enum class RallyKind
{
    City = 0,
    Throne = 1,
    RoamingLegion = 2,
    GodGeneral = 3,
    Fort = 6
};

// The share that the tower's research puts on top of its leader's speed.
[[nodiscard]] inline double rallySpeedBonus(const Properties& lords)
{
    return propertyOf(lords, "RallySpeed");
}
