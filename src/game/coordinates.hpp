// A place on the world map, as mails, logs and lists name it. A tap asks whether to go there, and then closes
// the screens that are open. While the game has no way to the map, it is a plain text.
//
//     <use layout="coordinates" name="Button_point" right="12"/>
//
//     showCoordinates(row.the("Button_point"), {.x = 212, .y = 87});
#pragma once

#include "game/open/world.hpp"

#include <string>

class Node;

// `way` is for places on another map.
void showCoordinates(Node& coordinates, Tile place, const Opener<MapJump>& way = doLookMap);
// The same question for a button of your own, or a link in a text.
void jumpToPlace(Tile place, const Opener<MapJump>& way = doLookMap);

[[nodiscard]] std::string coordinatesText(Tile place); // "(212,87)"
