// Questions that many screens ask about items.
#pragma once

#include "data/player/items.hpp"

// The speed-ups for that kind of work: its own first, then those for any; the shorter before the longer.
[[nodiscard]] std::vector<EtcItemData> getBackpackDatasByType(ItemUse work);
[[nodiscard]] bool hasSpeedUpFor(ItemUse work);

// A stack of items that are used for this; nullptr if the bag holds none.
[[nodiscard]] const EtcItemData* stackFor(ItemUse use);

// Without those that this client's tables lack, which the log names.
[[nodiscard]] ItemAmounts knownOf(ItemAmounts items);
