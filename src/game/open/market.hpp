// Where the market's badge leads beside the hall of the shops.
#pragma once

#include "kit/opener.hpp"

// The gift that comes with the time that a player is signed in.
inline constinit Opener<> openOnlineRewardsView;
