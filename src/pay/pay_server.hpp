// The pay server's addresses, and the verifications that it has not answered yet.
#pragma once

#include "data/player/recharge.hpp"
#include "net/stores.hpp"

namespace pay {

struct PayOrder
{
    PayOrder() = default;
    // From the pay server's reply.
    PayOrder(const Json& reply, std::int64_t product);

    std::string orderId; // empty where it was refused
    std::string itemId;  // the product, as the store knows it
    OrderSource payMode = ORDER_SOURCE_APPLE;
    double price = 0;
    std::string name;
    std::string currencyCode = "USD";
    std::int64_t rechargeId = 0; // and as the game does
};

[[nodiscard]] std::string storeProductOf(std::string_view gid);

// Where an order is opened, or the web page that sells the product. Empty for a store that has neither.
[[nodiscard]] std::string getIAPUrl(OrderSource store, const RechargeData& product);
// Where a payment is verified, by the detail that its store has reported.
[[nodiscard]] std::string conIAPUrl(OrderSource store, std::string_view orderId, std::string_view detail);

// --- What the device keeps for the account, on the disk at once ---

// Those that wait for an answer, as addresses of today's pay server.
[[nodiscard]] std::vector<std::string> getPayOrderLog();
void addToPayOrderLog(const std::string& address);
void dropFromPayOrderLog(const std::string& address);

// The orders that a store has been handed and has not reported on.
void keepOrder(const PayOrder& order);
// Without an id, the newest.
[[nodiscard]] std::optional<PayOrder> keptOrder(OrderSource store, std::string_view orderId);
void forgetOrder(const PayOrder& order);

} // namespace pay
