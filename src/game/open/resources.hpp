// Where a lord gets more of a resource.
#pragma once

#include "kit/opener.hpp"

#include <string_view>

// The things that bring a resource: "food", "wood", "stone" or "gold".
inline constinit Opener<std::string_view> openResourceItems;
