// The way of a purchase: an order at the pay server, the payment in a store, its verification. Nothing is
// credited here: the game server does that, and then sends the products anew. Features begin one with
// checkChooseIap of game/open/offers.hpp.
#pragma once

#include "pay/pay_server.hpp"

namespace pay {

// Opens an order and has the phone pay it.
void getOrderId(OrderSource store, const RechargeData& product);

// The screens: the choice of a store, and a web page that takes the payment within the game.
void openPayView(const RechargeData& product);
void openPayWebView(const std::string& address, OrderSource store);

} // namespace pay
