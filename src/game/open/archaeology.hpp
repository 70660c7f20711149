// The atlas, in which finds are made into gear and tools.
#pragma once

#include "data/ids.hpp"
#include "kit/opener.hpp"

// Where the player left it.
inline constinit Opener<> openAtlas;
// With a hand that points at that entry. Nothing happens for an item that no entry makes.
inline constinit Opener<ItemId> goToForgeArchItem;
// The slots for tools, gear and hero items.
inline constinit Opener<> openArchDress;
