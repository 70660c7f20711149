// All that the realm sells for money. Each feature keeps its rows in a file of its own, in the folder
// product/.
#pragma once

#include "data/config/items.hpp"

using ProductId = Id<struct ProductRow>;

// Column `type`. Clients list those below 3 as diamonds; a feature numbers its own kinds from 10 on.
inline constexpr int PRODUCT_DIAMONDS = 1, PRODUCT_FIRST_PACK = 3, PRODUCT_PACK = 4, PRODUCT_SPEED_UPS = 5,
                     PRODUCT_ALLIANCE_PACK = 6;

struct ProductRow
{
    static const Table<ProductRow> TABLE;

    ProductId id;
    int type = 0;
    std::int64_t rmb = 0; // the price, in hundredths
    std::string gid;      // what stores call it: one name for each price
    std::int64_t diamond = 0;
    std::int64_t give = 0;      // diamonds on top
    std::int64_t limitGive = 0; // in their place while the limit lasts, after which it stays on sale
    std::int64_t limit = 0;     // 0: none
    bool daily = false;         // the limit holds for a day, else for life
    ItemId itemId;              // a box: it names the product, and its contents come with it
    int icon = 1;               // the heap of diamonds, or the theme of a pack
    int pricePercent = 100;     // its worth against its price

    void read(ConfigRow& in);
};
