#include "game/coordinates.hpp"

#include "data/texts.hpp"
#include "engine/ui/text_input.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "model/map.hpp"

// Gives the key of what is wrong with the text, if anything is.
static std::string_view accept(std::string_view text, int& coordinate)
{
    if (text.empty())
        return "FORTw_POINT_ILLEGAL"_key;
    if (text.find_first_not_of("0123456789") != text.npos)
        return "INPUT_VALID_NUMBER"_key;
    const int last = gameMap().grid.width() - 1;
    const std::int64_t number = parseInt(text).value_or(last + 1);
    coordinate = int(std::clamp<std::int64_t>(number, 1, last));
    if (number == coordinate)
        return {};
    return number > last ? "FORTW_POINT_BEYOND"_key : "FORTW_POINT_GREATER_ZERO"_key;
}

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

void editCoordinate(TextInput& input, int& coordinate, std::function<void()> changed)
{
    input.setText(concat(coordinate));
    input.onEvent([&input, &coordinate, changed = std::move(changed)](TextInput::Event event) {
        if (event == TextInput::Event::Began)
            return input.selectAll();
        if (input.text().empty() && event != TextInput::Event::Ended)
            return;
        if (const std::string_view problem = accept(input.text(), coordinate); !problem.empty()) {
            showTips(tr(problem));
            input.setText(concat(coordinate));
        }
        if (changed)
            changed();
    });
}
