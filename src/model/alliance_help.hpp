// The members' calls for help. The lord can call once for each piece of work.
#pragma once

#include "data/ids.hpp"

[[nodiscard]] bool hasCalledForHelp(PlotId plot);
void noteCallForHelp(PlotId plot);
// The work there is over, or the server didn't take the call.
void forgetCallForHelp(PlotId plot);
