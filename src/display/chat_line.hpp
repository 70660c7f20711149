// The two newest lines of the chat, at the display's lower edge. They stay from scene to scene. What players
// write in the world's and the alliance's channel comes there by itself.
#pragma once

#include <string_view>

// For what needs words of its own, such as a notice. `channel` is a text's key.
void popNewMsg(std::string_view channel, std::string_view sender, std::string_view text);
