// What is sold for money is a row of the table `product`. Orders, stores and the one credit for each payment
// are seen to. A feature brings its rows (res/config/product/FEATURE.json) with a `type` of its own, has
// the client call checkChooseIap(id), and says what else holds for that type:
//
//     .hooks = {payment::Sells{.type = MONTH_CARD, .isOnSale = hasNoCard, .credited = beginCard}},
//
// Ladders count the deeds: tally(player, payment::RECHARGED, ANY_SUBJECT, days).
#pragma once

#include "data/config/products.hpp"
#include "realm/player.hpp"

namespace realm::payment {

// The diamonds bought, without those on top; and each purchase. The product is the subject of both.
inline constexpr std::string_view RECHARGED = "recharged", PURCHASED = "purchased";

struct Sells
{
    int type;
    // Beside the row's limit. Asked before a payment only: what has been paid is credited in any case.
    bool (*isOnSale)(const Player&, const ProductRow&) = nullptr;
    // After its diamonds and items were given, and before the client gets the products anew.
    void (*credited)(const Player&, const ProductRow&) = nullptr;
    bool givesItems = true; // false: the seller hands out the box later

    [[nodiscard]] int key() const { return type; }
};

[[nodiscard]] std::vector<const ProductRow*> productsOf(const Config& config, int type);
// Nothing where there is no limit.
[[nodiscard]] std::optional<std::int64_t> purchasesLeft(const Player& player, const ProductRow& product);
[[nodiscard]] bool isOnSale(const Player& player, const ProductRow& product);

// Gives what a payment has bought. It is for orders and set-up commands.
void credit(const Player& player, const ProductRow& product);

// What a box holds would cost so many diamonds.
[[nodiscard]] std::int64_t worthOf(const Config& config, ItemId box);
// As RECHARGE lists one.
[[nodiscard]] JsonWriter describe(const Player& player, const ProductRow& product);
// As the client's windows of packages read one; `left` is the time of an offer that ends.
[[nodiscard]] JsonWriter describePackage(const Player& player, const ProductRow& product,
                                         std::optional<Millis> left = {});

// Writes the feature's members of PACKAGE_SHOP_INIT, such as `fund`.
struct InPackageShop
{
    void (*write)(const Player&, JsonWriter& shop);
};

} // namespace realm::payment
