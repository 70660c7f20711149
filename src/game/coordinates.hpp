// A place on a world map, as mails, logs and lists name it. A tap asks whether to go there, and then closes
// the screens that are open.
//
//     <use layout="coordinates" name="Button_point" right="12"/>
//
//     showCoordinates(row.the("Button_point"), {{.x = 212, .y = 87}, MapKind::Home});
#pragma once

#include "game/open/world.hpp"

#include <functional>
#include <string>

class Node;
class TextInput;

void showCoordinates(Node& coordinates, MapPlace place);

enum class JumpAsks
{
    First,
    Nothing // for who has agreed already
};
// The same for a button of your own, or a link in a text.
void jumpToPlace(MapPlace place, JumpAsks asks = JumpAsks::First);

[[nodiscard]] std::string coordinatesText(Tile place); // "(212,87)"

// One of a tile's coordinates, to be typed: a member of the input's screen. It stays on the map that is
// shown, and a tip says why it is another one.
void editCoordinate(TextInput& input, int& coordinate, std::function<void()> changed = {});
