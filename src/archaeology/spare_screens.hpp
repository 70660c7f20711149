// Two screens to which no button of the game leads; the gallery shows them.
#pragma once

#include "data/ids.hpp"

namespace archaeology {

// All slots at once: tools, gear and hero items.
void openArchDress();
// All finds in a grid, with that one selected.
void openArchBackpack(StackId selected = {});

} // namespace archaeology
