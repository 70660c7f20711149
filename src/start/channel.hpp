// What publishing channels and their stores want to know of the player.
#pragma once

#include "engine/base/json.hpp"

// Goes with every report and every purchase.
[[nodiscard]] JsonWriter describeRole();
