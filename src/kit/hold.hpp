// What a finger does by staying down. Both may be called again for the same widget, also in mid-press, as
// happens when a list fills its cells anew: a press goes on as it began.
#pragma once

#include "engine/ui/widget.hpp"

// A pop-up stands beside the widget for as long as it is held.
//
//     showWhileHeld(widget("Image_skill"), "skillDetail", [skill](Node& detail) { showSkill(detail, skill);
//     });
void showWhileHeld(Widget& widget, std::string layout, std::function<void(Node& popUp)> fill);

// Something happens again and again for as long as the widget is held.
//
//     repeatWhileHeld(cell, {.tick = [this](int before) { feed(before < 6 ? 1 : 5); },
//                            .released = [this](int ticks) { ticks == 0 ? feedOneAndSend() : sendFed(); }});
struct Repeating
{
    std::function<void(int before)> tick;      // with the number of ticks before it, in this press
    std::function<void(int ticks)> released{}; // also when the finger slides off; 0 ticks were a tap
    Seconds interval = 0.3s;                   // before the first tick too
};
void repeatWhileHeld(Widget& widget, Repeating repeating);
