// What the task screens open for others, and the places that only tasks lead to.
#pragma once

#include "data/ids.hpp"
#include "kit/opener.hpp"

#include <string>

inline constinit Opener<> openTaskView;
// Leads the player to where a task can be done, in another scene if need be.
inline constinit Opener<TaskId> taskJump;
// The same for a goal that is written as those of tasks: "creBuilding:house|1".
inline constinit Opener<std::string> taskContinue;

// --- Provided by other features ---

// The camera goes to a building with something to collect, a loaded grove, or any building that yields.
inline constinit Opener<> jumpToResourceTarget;
// To a grove that waits for gatherers.
inline constinit Opener<> jumpToRandomRes;
inline constinit Opener<> openUnionCityTradeView; // the market's board of trade with city-states
inline constinit Opener<> openFortWorld;          // the overview of all forts
