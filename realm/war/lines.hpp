// What clients hear of marches. A march is told whole at each change: to its lord, to the lord whom it comes
// for, and to whoever has had a part of its way in view. Only marches.cpp calls these.
#pragma once

#include "realm/war/marches.hpp"

namespace realm::war {

void showLine(World& world, const March& march);
void removeLine(World& world, const March& march);
// From now on it comes for nobody.
void callOffWarning(World& world, March& march);

} // namespace realm::war
