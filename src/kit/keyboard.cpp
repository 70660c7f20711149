#include "kit/keyboard.hpp"

#include "engine/scene/stage.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/driver.hpp"
#include "kit/screen.hpp"

#include <ranges>

namespace {

using Wanted = bool (*)(const Button&);

bool closes(const Button& button)
{
    return button.look() == "close";
}
// The two answers of a dialog.
bool agrees(const Button& button)
{
    return button.name() == "btn_ok";
}
bool refuses(const Button& button)
{
    return button.name() == "btn_cancel";
}

// Whether one was tapped; the topmost comes first. Only what a finger could tap now counts, so the keyboard
// gets past no question, no waiting and no tutorial.
bool tapButton(Node& node, Driver& finger, Wanted wanted)
{
    if (!node.visible())
        return false;
    for (const NodePtr& child : node.children() | std::views::reverse)
        if (tapButton(*child, finger, wanted))
            return true;
    const auto* const button = dynamic_cast<const Button*>(&node);
    return button && wanted(*button) && finger.tap(node).empty();
}

void leaveWindow(Node& scene, Driver& finger)
{
    constexpr Vec2 CORNER{1, 1}; // beside the window
    const std::vector<Screen*> screens = openScreens();
    if (tapButton(scene, finger, closes) || tapButton(scene, finger, refuses))
        return;
    if (screens.empty())
        return session().signals.raise(EscapePressed());
    if (screens.back()->layer() == MESSAGE_ORDER)
        tapButton(scene, finger, agrees); // the only answer to a message
    else if (screens.back()->box())
        finger.tap(CORNER);
}

} // namespace

void tapWithKey(const Key& key)
{
    if (key.repeated)
        return; // held too long, it would close one window after the other
    Stage& stage = session().device.stage;
    Driver finger(stage);
    stage.trustNextTap(); // two keys in a row are meant
    if (key.name == "Escape")
        return leaveWindow(stage.scene(), finger);
    if (key.name != "Return")
        return;
    const std::vector<Screen*> screens = openScreens();
    if (!screens.empty() && screens.back()->layer() == MESSAGE_ORDER)
        tapButton(*screens.back(), finger, agrees); // elsewhere it may buy or attack
    else
        session().signals.raise(ReturnPressed());
}
