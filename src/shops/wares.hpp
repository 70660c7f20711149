// The shops of the market's hall, and what their lists hold.
#pragma once

#include "data/end_time.hpp"
#include "game/shops.hpp"

namespace shops {

struct HallShop
{
    enum Keeper : int
    {
        Woman,
        Man
    };
    ShopId id;
    std::string_view tab;      // texts' keys
    std::string_view source{}; // of its currency, where that is not diamonds
    Keeper keeper = Woman;

    // These sell fixed offers at a discount, and can be refreshed.
    [[nodiscard]] bool sellsBargains() const
    {
        return id == GOLD_SHOP_VIEW_MYSTERY || id == GOLD_SHOP_VIEW_BLACK;
    }
    [[nodiscard]] Request listRequest() const;
};
// nullptr for a shop that the hall doesn't know.
[[nodiscard]] const HallShop* findHallShop(ShopId id);

struct Ware
{
    GoodsId id;
    ItemId item;
    std::int64_t num = 1;
    ItemId currency;
    std::int64_t fullPrice = 0;
    std::int64_t price = 0;   // that is paid
    double paidPercent = 100; // of a bargain
    bool bought = false;      // the same
    std::optional<int> left{};
    int level = 0; // of the town centre
};

// A list together with its shop, so that nothing in it is ever bought or refreshed under another's number.
struct Shelf
{
    Shelf(const HallShop& owner, const Json& content, const Clock& clock);

    const HallShop* shop;
    std::vector<Ware> wares;
    std::optional<std::int64_t> needPrice; // of a refresh
    std::optional<EndTime> restocked;
    std::optional<double> rebate;
};

} // namespace shops
