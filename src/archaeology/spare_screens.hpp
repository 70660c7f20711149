// Two screens to which no button of the game leads; the gallery shows them.
#pragma once

namespace archaeology {

// All slots at once: tools, gear and hero items.
void openArchDress();
// All finds in a grid; the one that was chosen last in the backpack is selected.
void openArchBackpack();

} // namespace archaeology
