// What moves on a building's picture by itself: smoke from the chimney, flags in the wind, sparks over a
// fire.
#pragma once

struct BuildingRow;
class Node;

// Puts the row's decorations on its picture, and takes those of another row away. None for nullptr.
void decorate(Node& picture, const BuildingRow* row);
