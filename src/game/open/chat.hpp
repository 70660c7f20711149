// The chat and the ranks.
#pragma once

#include "kit/opener.hpp"
#include "net/ids.hpp"

inline constinit Opener<> showWeChat;
// Asks for the ranking of that kind (data/rank_kinds.hpp) and shows it, at the lord's row if one is named.
inline constinit Opener<int, PlayerId> openRankOf;
