#include "display/buttons.hpp"

// Filled before main().
static DisplayContents& added()
{
    static DisplayContents contents;
    return contents;
}

DisplayButtons::DisplayButtons(std::initializer_list<DisplayButton> buttons)
{
    added().buttons.insert(added().buttons.end(), buttons);
}

DisplayHints::DisplayHints(std::initializer_list<DisplayHint> hints)
{
    added().hints.insert(added().hints.end(), hints);
}

const DisplayContents& displayContents()
{
    return added();
}
