#include "game/coordinates.hpp"

#include "kit/screen.hpp"

void showCoordinates(Node& coordinates, MapPlace place)
{
    const Form form(coordinates);
    form.setText("Text_point", coordinatesText(place.tile));
    form.onClick("Button_jump", [place] { jumpToPlace(place); });
}

void jumpToPlace(MapPlace place, JumpAsks asks)
{
    doLookMap({.place = place, .marked = true, .then = closeScreens, .agreed = asks == JumpAsks::Nothing});
}

std::string coordinatesText(Tile place)
{
    return concat('(', place.x, ',', place.y, ')');
}
