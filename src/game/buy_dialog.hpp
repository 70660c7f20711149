// The one dialog through which all shops sell an item in a chosen amount. It sends the purchase and closes;
// the answer changes the record, which the shop shows by itself.
//
//     showBackpackBuy({.shop = ALLIANCESHOP_TYPE, .uid = ware.uid, .defid = ware.defid, .price = rebated,
//                      .left = ware.limit - ware.buyed});
#pragma once

#include "data/config/items.hpp"
#include "game/shops.hpp"

void showBackpackBuy(const ShopEntry& entry);

// The warning for an item whose buff would take the place of a running one.
[[nodiscard]] std::optional<std::string> buffClashOf(const ItemRow& item);
