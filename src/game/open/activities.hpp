// The windows of the activities. Each takes the id of the activity to show first, or 0 for any.
#pragma once

#include "kit/opener.hpp"

// The activity centre.
inline constinit Opener<int> showPromotionView;
// The activities that reward purchases.
inline constinit Opener<int> showMisteryShopView;
