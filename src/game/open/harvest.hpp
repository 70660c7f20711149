// What the city's harvests offer to others.
#pragma once

#include "data/ids.hpp"
#include "kit/opener.hpp"

// The building offers its harvest now, without the usual wait.
inline constinit Opener<PlotId> gainAction;
