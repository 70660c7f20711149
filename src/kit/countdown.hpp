// Time that runs out, in texts and bars. They read the end itself in every frame, so nothing drifts when the
// game has slept or the device's date has changed. A countdown lives with the node that shows it; a new one
// on the same node takes its place.
#pragma once

#include "data/end_time.hpp"

#include <functional>
#include <string>

class Node;

struct Countdown
{
    EndTime end;
    std::function<void()> then{};                     // once, when it is over
    std::function<std::string(Millis left)> format{}; // for texts; by default "1d 02:03:04"
};

// On a text, a button's caption, a bar (which fills) or a ring.
void countDown(Node& node, Countdown countdown);
// A format: "Label: 00:12:40".
[[nodiscard]] std::function<std::string(Millis left)> labelledTime(std::string_view label);
// What is shown stays as it is, and `then` isn't called.
void stopCountDown(Node& node);
