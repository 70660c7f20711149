// What every screen shows of a product that is sold for money.
//
//     setText("Button_buy", priceTextOf(product));
//     buyOnTap(*this, "Button_buy", product);
#pragma once

#include "data/player/recharge.hpp"
#include "kit/form.hpp"
#include "kit/pieces.hpp"

// As the store words it, else "$12.50".
[[nodiscard]] std::string priceTextOf(const RechargeData& product);
// Both as short as can be: "$12.5", and the list price "$25".
struct PackagePrices
{
    std::string sale;
    std::string list;
};
[[nodiscard]] PackagePrices pricesOf(const RechargeData& product);
// Its list price against its price: "500%".
[[nodiscard]] std::string worthTextOf(const RechargeData& product);

// The button begins the purchase, and rests for a second.
void buyOnTap(const Form& form, std::string_view button, const RechargeData& product);

// Diamonds alone, the cheapest first.
[[nodiscard]] std::vector<RechargeData> diamondProducts();
// The diamonds that come on top now.
[[nodiscard]] std::int64_t bonusOf(const RechargeData& product);
[[nodiscard]] std::string heapOf(const RechargeData& product);

// A package as servers offer it.
struct PackageRecord
{
    enum Kind : int
    {
        PACKAGE_SHOP_ITEM_FIRST_RECHARGE = 1,
        PACKAGE_SHOP_ITEM_NORMAL_PACKAGE = 2,
        PACKAGE_SHOP_ITEM_LIMIT = 4,
        PACKAGE_SHOP_ITEM_SPECIAL = 6 // stands alone in its window, with all its contents and without a limit
    };
    PackageRecord(const Json& record, const Clock& clock);

    Kind packageType;
    std::int64_t rid; // its product
    ItemId itemId;    // names it, and holds its contents
    int bg;
    int title; // its theme
    int limit; // purchases left
    std::optional<EndTime> end;
    std::optional<std::int64_t> diamond; // shown in place of its product's
};
// One of a package's goods; nothing, and a line in the log, where it is unknown.
const ItemRow* showGood(const Form& entry, ItemId id, std::optional<std::int64_t> count, ItemTap tap);
[[nodiscard]] bool isRareFragment(ItemId id);
// For a layout with the names of Panel_packageCell: diamonds, theme, worth and both prices; and the table of
// its contents, in which what is rare glows.
void showPackageWorth(const Form& cell, const PackageRecord& package, const RechargeData& product);
void showPackageContents(const Form& cell, const ItemAmounts& contents, ItemTap tap = ItemTap::Nothing);
// A Panel_packageCell; none where product or item is unknown. `detailsOpened` hears of its button.
[[nodiscard]] NodePtr makePackageCell(const PackageRecord& package, std::function<void()> detailsOpened);
