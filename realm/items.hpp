// What lies in a lord's bag, and rewards of every kind.
#pragma once

#include "data/config/items.hpp"
#include "realm/lord.hpp"

namespace realm {

// Resources, diamonds and experience go where they belong, all else into the bag.
void give(const Player& player, const ItemAmounts& items, Process process);
// Refuses where there are fewer.
void take(const Player& player, ItemId item, std::int64_t count, Process process);

// [[item, count], …], as messages list rewards.
[[nodiscard]] std::vector<std::vector<std::int64_t>> asPairs(const ItemAmounts& items);

} // namespace realm
