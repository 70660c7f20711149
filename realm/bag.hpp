// What lies in a lord's bag. Features use goods.hpp, which leads here.
#pragma once

#include "realm/goods.hpp"

namespace realm {

[[nodiscard]] std::int64_t countInBag(const Player& player, ItemId item);
// None for a stack that isn't this lord's.
[[nodiscard]] ItemId itemInBag(const Player& player, StackId stack);
void addToBag(const Player& player, ItemId item, std::int64_t change, Process process);

} // namespace realm
