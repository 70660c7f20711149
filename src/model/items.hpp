// Questions that many screens ask about the lord's bag.
#pragma once

#include "data/player/items.hpp"

// The speed-ups for that kind of work: its own first, then those for any; the shorter before the longer.
[[nodiscard]] std::vector<EtcItemData> getBackpackDatasByType(ItemUse work);
[[nodiscard]] bool hasSpeedUpFor(ItemUse work);
