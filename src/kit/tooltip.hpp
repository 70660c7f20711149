// A small text beside the widget that was tapped. It stays on the screen, and the next touch closes it.
#pragma once

#include "engine/ui/rich_text.hpp"

void showTooltip(const Node& beside, std::string_view text);
void showTooltip(const Node& beside, std::vector<RichRun> text);

// Puts a box of the scene above a widget (true) or, where there is no room, below it.
bool placeBeside(Node& box, const Node& widget);
