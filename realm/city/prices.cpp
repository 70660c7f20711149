#include "realm/city/prices.hpp"

#include <algorithm>

namespace realm {

void payAtOnce(const Player& player, ItemAmounts price, std::int64_t diamonds)
{
    for (auto& [item, count] : price)
        count = std::min(count, owned(player, item));
    price.emplace_back(DIAMOND_GET, diamonds);
    take(player, price, Process::Spent);
}

void refundCalledOff(const Player& player, ItemAmounts price)
{
    for (auto& [item, count] : price)
        count /= 2;
    give(player, price, Process::Refunded);
}

} // namespace realm
