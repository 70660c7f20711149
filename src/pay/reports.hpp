// What a purchase tells the game server's statistics, and those who count installations.
#pragma once

#include "pay/pay_server.hpp"

namespace pay {

enum PayFailure : int
{
    PEC_PAY_SERVER_CHECK_ERROR = 1,
    PEC_APPLE_LINK_TO_PAY_SERVER_FAILED,
    PEC_LINK_TO_APPLE_FAILED,
    PEC_PAYPAL_LINK_TO_PAY_SERVER_FAILED,
    PEC_LINK_TO_PAYPAL_FAILED,
    PEC_PAYPAL_CANCELED,
    PEC_PAYPAL_UNKNOWN_ERROR,
    PEC_GOOGLE_PLAY_LINK_TO_PAY_SERVER_FAILED,
    PEC_LINK_TO_GOOGLEPLAY_FAILED,
    PEC_GOOGLEPLAY_CANCELED,
    PEC_GOOGLEPLAY_UNKNOWN_ERROR,
    PEC_QUICK_FAILED,
    PEC_MORRIN_FAILED,
    PEC_TALVEK_FAILED,
    PEC_ZELK_FAILED,
    PEC_BRENNOR_FAILED
};

void reportCheckout(const PayOrder& order);
void reportFailedCheckout();

// Shows the player why a store has not been paid, and reports it. A state that means no failure does nothing.
void tellUnpaid(const PayOrder& order, int state, std::string_view detail);

// It has been paid; the pay server has refused the receipt, or was not reached.
void reportRefusedReceipt(const PayOrder& order);
void reportUnverified(const PayOrder& order);

// The game server's word that a payment is credited.
void reportPurchase(const Json& payment);

} // namespace pay
