// What the ranks of the lords' election win.
#pragma once

#include "engine/base/json.hpp"
#include "kit/opener.hpp"

// With what an ACTIVITY_LIMIT_REWARDS tells. A window that is open follows the next ones by itself.
inline constinit Opener<Json> openTimeLimitRewards;
