// The strip at the display's lower edge that names the task to do next.
#pragma once

#include "data/player/tasks.hpp"

// What can be claimed comes first, the oldest of it; then the main line, then the others. nullptr if none.
[[nodiscard]] const TaskData* curTaskData();
