// The two newest lines of the chat, at the display's lower edge. They stay from scene to scene.
#pragma once

#include <string_view>

// `channel` is a text's key; without a sender the system speaks.
void popNewMsg(std::string_view channel, std::string_view sender, std::string_view text);

// Takes that channel's lines away again, as from a lord who has left his alliance.
void forgetMsgs(std::string_view channel);
