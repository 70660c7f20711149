#include "display/buttons.hpp"

#include "engine/base/log.hpp"

// Filled before main().
static DisplayContents& added()
{
    static DisplayContents contents;
    return contents;
}

DisplayButtons::DisplayButtons(std::initializer_list<DisplayButton> buttons)
{
    for (const DisplayButton& button : buttons) {
        for (const DisplayButton& other : added().buttons)
            if (other.name == button.name && (other.scenes & button.scenes) != 0)
                declaredTwice(concat("the display's button ", button.name));
        added().buttons.push_back(button);
    }
}

DisplayHints::DisplayHints(std::initializer_list<DisplayHint> hints)
{
    added().hints.insert(added().hints.end(), hints);
}

const DisplayContents& displayContents()
{
    return added();
}
