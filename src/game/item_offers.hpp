// Lists of what brings something: the items that the lord has, to be used, and those that a shop sells.
//
//     <table name="Table_items" columns="2" gap="12" pad="12"><use layout="rescourceItem"/></table>
//
//     keepFresh([this] {
//         showItemOffers(the<TableView>("Table_items"), getShopResourceDataByType(shop,
//         ITEM_USE_TYPE_ENERGY),
//                        [this] { close(); });
//     });
#pragma once

#include "data/player/items.hpp"
#include "game/shops.hpp"

#include <functional>
#include <variant>

class TableView;

struct WareOffer
{
    ShopId shop;
    ShopItemData ware;
};
using ItemOffer = std::variant<EtcItemData, WareOffer>;

// The lord's items of that type, then the shop's that he has none of; each by their ids. ITEM_USE_TYPE_NONE:
// whatever the shop sells. Nothing until the server has told the shop.
[[nodiscard]] std::vector<ItemOffer> getShopResourceDataByType(ShopId shop, int itemType);
// All that the shop sells, whatever the lord has.
[[nodiscard]] std::vector<ItemOffer> getShopResourceData(ShopId shop);

// `leaves` is called when the player goes to buy the diamonds that he lacks.
void showItemOffers(TableView& table, std::vector<ItemOffer> offers, std::function<void()> leaves = {});
