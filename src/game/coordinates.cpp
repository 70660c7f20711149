#include "game/coordinates.hpp"

#include "kit/screen.hpp"

void showCoordinates(Node& coordinates, Tile place, const Opener<MapJump>& way)
{
    const Form form(coordinates);
    form.setText("Text_point", coordinatesText(place));
    form.the<Text>("Text_point").setColourName(way ? "teal" : "soft");
    form.setShown("Image_pin", bool(way));
    form.onClick("Button_jump", [place, &way] { jumpToPlace(place, way); });
    form.widget("Button_jump").setEnabled(bool(way));
}

void jumpToPlace(Tile place, const Opener<MapJump>& way)
{
    way({.place = place, .mark = place, .then = closeScreens});
}

std::string coordinatesText(Tile place)
{
    return concat('(', place.x, ',', place.y, ')');
}
