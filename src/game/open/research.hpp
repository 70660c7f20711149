// Research in the city's buildings. A technology goes by its `techid`.
#pragma once

#include "data/ids.hpp"
#include "kit/opener.hpp"

// The fields of research of that building. With a technology, its tree opens too and points at it; 0 is none.
inline constinit Opener<PlotId, int> openResearch;
// One technology: how far it is while it is researched, else what its next level takes in that building.
inline constinit Opener<PlotId, int> openTechnology;
