// The city's workers.
#pragma once

#include "data/ids.hpp"
#include "kit/opener.hpp"

// Who works where; in the city only.
inline constinit Opener<> openAllotLayer;
// Sets the workers of one building, or its builders while they are at it.
inline constinit Opener<PlotId> openWorkersOf;
// The items that hire workers for a time.
inline constinit Opener<> openAddFarmerLayer;
