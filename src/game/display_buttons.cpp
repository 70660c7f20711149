#include "game/display_buttons.hpp"

#include <algorithm>

// Filled before main() by every DisplayButtons of the program.
static std::vector<DisplayButton>& all()
{
    static std::vector<DisplayButton> buttons;
    return buttons;
}

DisplayButtons::DisplayButtons(std::initializer_list<DisplayButton> buttons)
{
    all().insert(all().end(), buttons);
}

std::vector<DisplayButton> displayButtons(DisplayPlace place)
{
    std::vector<DisplayButton> found;
    std::ranges::copy_if(all(), std::back_inserter(found),
                         [place](const DisplayButton& b) { return b.place == place; });
    std::ranges::stable_sort(found, {}, &DisplayButton::order);
    return found;
}
