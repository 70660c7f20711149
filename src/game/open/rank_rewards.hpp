// What the ranks of the lords' election win.
#pragma once

#include "kit/opener.hpp"

// At the tab of that `type` of ACTIVITY_LIMIT_REWARDS. A window that is open follows its own answers.
inline constinit Opener<int> openTimeLimitRewards;
