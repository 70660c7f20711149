// What works for a lord for a time, and the taxes.
#pragma once

#include "data/ids.hpp"
#include "kit/opener.hpp"

// The list of all bonuses and penalties, where personal ones are bought.
inline constinit Opener<> openWholeBuffView;
// Offers to let that march gather faster: for so many diamonds, by that share.
inline constinit Opener<MarchId, std::int64_t, double> openGatheringSpeedUp;

inline constinit Opener<> openTaxView;
