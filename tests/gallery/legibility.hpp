// Whether a player can read what a screen shows: no text off the screen, on top of another, cut off or too
// small.
#pragma once

#include "engine/ui/widgets.hpp"

#include <string>
#include <vector>

// One line for each text that can't be read. Rows of lists only have to be legible in themselves.
[[nodiscard]] std::vector<std::string> illegibleTexts(const Node& screen, Size stage);
