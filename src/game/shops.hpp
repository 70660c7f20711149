// How the shops differ: what each is paid in, how much of a thing it sells at a time, and what is done with
// it.
//
//     const Currency& currency = termsOf(SEAWAR_SHOP).currency;
//     setPicture("Image_coin", currency.icon());
//     keepFresh([this, &currency] { setText("Text_coins", currency.balance()); });
#pragma once

#include "data/ids.hpp"
#include "net/request.hpp"
#include "net/shop_types.hpp"

#include <optional>

struct Currency
{
    ItemId item; // as rewards name it; none for points
    std::int64_t (*balance)();

    [[nodiscard]] std::string icon() const; // empty for points, which are called by their name
};

struct ShopTerms
{
    const Currency& currency;
    bool usesAtOnce = false; // what is bought doesn't go into the bag
    bool keepsLimit = false; // no more than an entry has left can be chosen
    std::optional<int> mostAtOnce{};
};
// Shops that the client doesn't know by their number are those of the city-states, which take prestige.
[[nodiscard]] const ShopTerms& termsOf(ShopId shop);

// One thing that a shop sells.
struct ShopEntry
{
    ShopId shop;
    GoodsId uid;
    ItemId defid;
    std::int64_t price = 0;    // of one, after any rebate
    std::optional<int> left{}; // its limit less what was bought, where that is to count
};

// The most that the player could buy now; 0 when it isn't even one.
[[nodiscard]] int mostToBuy(const ShopEntry& entry);
[[nodiscard]] Request purchaseOf(const ShopEntry& entry, int amount);

// A rebate of 0.9 is "10% off"; Chinese names the tenths that are paid instead: "9折".
[[nodiscard]] std::string rebateText(double rebate);
