// What belongs to a lord's VIP level.
#pragma once

#include "kit/opener.hpp"

inline constinit Opener<> showVipView;
// The packs for each level.
inline constinit Opener<> openVipPremiumView;
