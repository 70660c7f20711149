// The lists of items that the VIP window leads to.
#pragma once

namespace vip {

void openTimeItems();
void openPointsShop();

} // namespace vip
