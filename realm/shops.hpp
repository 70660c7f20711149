// Shops that list their rows of the table `offer` and sell one item in each, into the bag or to be used at
// once. A feature opens one with a hook:
//
//     .hooks = {Shop{FARMERSHOP_TYPE}},
#pragma once

#include "net/shop_types.hpp"
#include "realm/offers.hpp"

namespace realm {

struct Shop
{
    ShopId id;
    bool toldAtEntry = false;                  // clients never ask for it
    double (*rebate)(const Player&) = nullptr; // what he pays of its prices; refuses who may not buy there
    ShopId boughtAs{}; // clients name that shop when they buy here, and ask to use whatever it is
    // For an activity's shop: the run that its limits hold for, which refuses while none is open.
    std::int64_t (*run)(const Player&) = nullptr;
    void (*sold)(const Player&, const OfferRow&) = nullptr; // after the answer

    [[nodiscard]] std::int64_t key() const { return id.number(); }
};

} // namespace realm
