// Paying for work that is done at once, and getting something back for work that is called off.
#pragma once

#include "realm/goods.hpp"

namespace realm {

// The diamonds pay for the time and for what the lord lacks of the price; what he has of it is taken too.
void payAtOnce(const Player& player, ItemAmounts price, std::int64_t diamonds);
// One half comes back.
void refundCalledOff(const Player& player, ItemAmounts price);

} // namespace realm
