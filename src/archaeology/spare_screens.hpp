// A screen to which no button of the game leads; the gallery shows it.
#pragma once

namespace archaeology {

// All finds in a grid; the one that was chosen last in the backpack is selected.
void openArchBackpack();

} // namespace archaeology
