// The chat.
#pragma once

#include "kit/opener.hpp"
#include "net/ids.hpp"

inline constinit Opener<> showWeChat;
// Asks for the ranks of that kind around a lord, and shows them.
inline constinit Opener<int, PlayerId> openRankOf;
