// What the task screens open for others.
#pragma once

#include "data/ids.hpp"
#include "kit/opener.hpp"

inline constinit Opener<> openTaskView;
// Leads the player to where a task can be done.
inline constinit Opener<TaskId> taskJump;
