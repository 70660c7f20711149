// The windows of the activities. Each takes the id of the activity to show first, or none for any.
#pragma once

#include "kit/opener.hpp"
#include "net/activity_ids.hpp"

// The activity centre.
inline constinit Opener<ActivityId> showPromotionView;
// The activities that reward purchases.
inline constinit Opener<ActivityId> showMisteryShopView;
// The window of that group, if it has one.
inline constinit Opener<ActivityGroup, ActivityId> openActivities;
// Asks for the wheel of diamonds, and shows it.
inline constinit Opener<> openturntableview;
// The lords by the level of their town centres.
inline constinit Opener<> openCityLevelRanks;
