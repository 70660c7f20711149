// What a phone's store is asked beside `addPayItem`. Payments of all kinds end in a PayResult.
#pragma once

#include "engine/io/native_bridge.hpp"

namespace native {
// Whether the App Store sells these `products`: answered by a ProductsResult.
inline constexpr NativeMethod requestProducts{"", "requestProducts"};
inline constexpr NativeMethod requestMoreProducts{"", "requestMoreProducts"};
// A `quantity` of a `productId`, for an `orderid`. The result's state is 1 when it is paid, and its detail
// the receipt.
inline constexpr NativeMethod requestPayment{"", "requestPayment"};

// A store keeps what was paid until the game has finished it by its `data`, and reports it again on request:
// so nothing is lost where the game ends while the player pays.
inline constexpr NativeMethod finishPayment{"finishPayment", "finishPayment"};
inline constexpr NativeMethod reportUnfinishedPayments{"reportUnfinishedPayments",
                                                       "reportUnfinishedPayments"};
} // namespace native

struct ProductsResult
{
    static constexpr int ON_SALE = 1000;

    bool all = false; // answers requestMoreProducts
    int code = 0;
};

// What the receipts of the simulated phone begin with.
inline constexpr std::string_view SIMULATED_RECEIPT = "simulated>";
