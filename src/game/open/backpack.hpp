// The lord's backpack.
#pragma once

#include "data/ids.hpp"
#include "kit/opener.hpp"

// On the tab of the items.
inline constinit Opener<> openBackpackView;
// With that item chosen.
inline constinit Opener<ItemId> openBackpackAt;
