/*
 * Passes the course of a purchase on to two listeners: AppsFlyer by way of the native bridge, and
 * the game server's statistics by messages of the session. Failures before and after the payment
 * meet in reportFailure, which writes to both. A failure at the store is first looked up in a
 * table by store and state, which also yields the text for the player. Nothing is kept between
 * calls, so the order handed in must bring what its report needs.
 */
#include "pay/reports.hpp"

#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "engine/io/native_bridge.hpp"
#include "kit/build.hpp"
#include "kit/tips.hpp"
#include "model/session.hpp"
#include "net/msg/statistics.hpp"

#include <algorithm>

namespace pay {
namespace {

// Stands in the table for whatever state has no row of its own before it.
constexpr int ANY_STATE = -1;
constexpr std::string_view CANCELLED = "PAYMGR_CHANNEL_CANCELLED"_key, FAILED = "PAYMGR_CHANNEL_FAILED"_key;

// The table is searched from the top, so a store's ANY_STATE row must come after its exact ones,
// or it would take their place. For PayPal, state 2 gives P1, 3 gives P2 and 7 falls through to
// P3. Quick has a row for 0 alone, so its state 1 finds nothing and counts as no failure.
struct Unpaid
{
    OrderSource store;
    int state;
    std::string_view tip; // a text's key; empty for the store's own words
    // What AppsFlyer gets as the content type. For TALVEK it is replaced by the store's own words.
    std::string_view event;
    PayFailure reason;
};
// The first that fits.
constexpr Unpaid UNPAID[]{
    {ORDER_SOURCE_APPLE, ANY_STATE, "USE_BUY_FAIL"_key, "Connect to AppStore failed.",
     PEC_LINK_TO_APPLE_FAILED},
    {ORDER_SOURCE_PAYPAL, 2, "PAYMGR_TIPS_P1"_key, "PayPal action failed!", PEC_LINK_TO_PAYPAL_FAILED},
    {ORDER_SOURCE_PAYPAL, 3, "PAYMGR_TIPS_P2"_key, "PayPal action has been cancelled!", PEC_PAYPAL_CANCELED},
    {ORDER_SOURCE_PAYPAL, ANY_STATE, "PAYMGR_TIPS_P3"_key, "Unkonwn error happend in PayPal action.",
     PEC_PAYPAL_UNKNOWN_ERROR},
    {ORDER_SOURCE_GOOGLEPLAY, 2, "PAYMGR_TIPS_P4"_key, "GooglePlay action failed!",
     PEC_LINK_TO_GOOGLEPLAY_FAILED},
    {ORDER_SOURCE_GOOGLEPLAY, 3, "PAYMGR_TIPS_P5"_key, "GooglePlay action has been cancelled!",
     PEC_GOOGLEPLAY_CANCELED},
    {ORDER_SOURCE_GOOGLEPLAY, ANY_STATE, "PAYMGR_TIPS_P6"_key, "Unkonwn error happend in GooglePlay action.",
     PEC_GOOGLEPLAY_UNKNOWN_ERROR},
    {ORDER_SOURCE_QUICK, 0, "USE_BUY_FAIL"_key, "Android Channel pay action failed!", PEC_QUICK_FAILED},
    {ORDER_SOURCE_MORRIN, 0, "USE_BUY_FAIL"_key, "Android Morrin Channel pay action failed!",
     PEC_MORRIN_FAILED},
    {ORDER_SOURCE_TALVEK, 1, CANCELLED, "", PEC_TALVEK_FAILED},
    {ORDER_SOURCE_TALVEK, 2, "", "", PEC_TALVEK_FAILED},
    {ORDER_SOURCE_ZELK, 1, CANCELLED, "", PEC_ZELK_FAILED},
    {ORDER_SOURCE_ZELK, 2, FAILED, "", PEC_ZELK_FAILED},
    {ORDER_SOURCE_BRENNOR, 1, CANCELLED, "", PEC_BRENNOR_FAILED},
    {ORDER_SOURCE_BRENNOR, 2, FAILED, "", PEC_BRENNOR_FAILED},
    {ORDER_SOURCE_ZELK_SUB_1, 1, CANCELLED, "", PEC_ZELK_FAILED},
    {ORDER_SOURCE_ZELK_SUB_1, 2, FAILED, "", PEC_ZELK_FAILED},
};

// The order of the members matters: reportCheckout fills them by position, and the named
// initialisers elsewhere must follow it too. Members that a caller leaves out go out with the
// defaults given here.
struct Attributed
{
    double price = 0;
    std::string contentType;
    std::string contentId = "none";
    std::string currency = "USD";
    bool valid = false;
    std::string orderId;
    int payChannel = 0;

    // The flag has another name in each event, so the caller gives it: "af_payment_info_available"
    // for a checkout, "af_validated" for a purchase. The writer is returned open, because
    // af_Purchase adds to it.
    [[nodiscard]] JsonWriter written(std::string_view validity) const
    {
        return JsonWriter()
            .member("af_price", price)
            .member("af_content_type", contentType)
            .member("af_content_id", contentId)
            .member("af_currency", currency)
            .member("af_quantity", 1)
            .member(validity, valid)
            .member("af_order_id", orderId)
            .member("af_payChannel", payChannel);
    }
};

void af_InitiatedCheckout(const Attributed& checkout)
{
    session().device.bridge.sendAppFlyerEvents(native::OnAppsFlyerInitiatedCheckout,
                                               checkout.written("af_payment_info_available"));
}

// Carries failures as well as purchases. reportFailure leaves the price at 0, so a failure brings
// no revenue; otherwise the revenue is the price.
void af_Purchase(const Attributed& purchase)
{
    const Device& device = session().device;
    device.bridge.sendAppFlyerEvents(native::OnAppsFlyerPurchase,
                                     purchase.written("af_validated")
                                         .member("af_revenue", purchase.price)
                                         .member("af_account", device.settings.get(keys::userAccount)));
}

// The two listeners get different views of one order. AppsFlyer is told "none" for the order id
// while nothing has been paid, and sees ZELK_SUB_1 as ZELK; the game server gets the id and the
// payMode unchanged.
void reportFailure(const PayOrder& order, std::string_view event, PayFailure reason, bool paid)
{
    af_Purchase({.contentType = std::string(event),
                 .currency = order.currencyCode,
                 .valid = reason == PEC_PAY_SERVER_CHECK_ERROR,
                 .orderId = paid ? order.orderId : "none",
                 .payChannel = order.payMode == ORDER_SOURCE_ZELK_SUB_1 ? ORDER_SOURCE_ZELK : order.payMode});
    session().send(msg::analysisHelpInfoPay(order.orderId, reason, int(order.rechargeId), order.payMode,
                                            getPlatformCode(session().device.profile)));
}

int channelNumber()
{
    return getChannelPackageCode(session().device.profile, session().device.bridge);
}

void sendAnalysisHelpChannelPayResult(const PayOrder& order, std::string cpOrderId, int state)
{
    session().send(msg::analysisChannelPayResult({.orderId = order.orderId,
                                                  .itemId = int(order.rechargeId),
                                                  .payMode = order.payMode,
                                                  .channelCode = channelNumber(),
                                                  .cpOrderId = std::move(cpOrderId),
                                                  .state = state}));
}

// One sub-channel reports this failure for payments that have succeeded.
bool isFalseAlarm(const PayOrder& order, const Json& detail)
{
    constexpr int SUB_CHANNEL = 24;
    // All three must hold: the store, the sub-channel and this exact text, which says that the
    // signature failed. Another message from the same sub-channel is still told as a failure.
    return order.payMode == ORDER_SOURCE_QUICK && channelNumber() == SUB_CHANNEL &&
           detail["message"].toText() == "签名失败";
}

} // namespace

// Wants the order as the pay server's reply gave it. One read back by keptOrder has no price, name
// or itemId.
void reportCheckout(const PayOrder& order)
{
    af_InitiatedCheckout(
        {order.price, order.name, order.itemId, order.currencyCode, true, order.orderId, order.payMode});
    session().send(msg::analysisInitiatedCheckout(order.orderId, order.itemId, int(order.rechargeId),
                                                  order.price, session().user.lord.source, order.payMode));
}

// There is no order to speak of, so AppsFlyer alone hears of it, with a price of 0 and the flag
// false.
void reportFailedCheckout()
{
    af_InitiatedCheckout({.contentType = "none", .orderId = ""});
}

// Finds the row, shows the tip, then reports, and for a channel sends its result too. Without a
// row, or at a false alarm, it returns before the player sees anything.
void tellUnpaid(const PayOrder& order, int state, std::string_view detail)
{
    const auto unpaid = std::ranges::find_if(UNPAID, [&](const Unpaid& row) {
        return row.store == order.payMode && (row.state == state || row.state == ANY_STATE);
    });
    // The detail may be plain text instead of JSON. It is then read as an empty record, and the
    // lookups below still work.
    const Json record = Json::parse(detail).value_or(Json());
    if (unpaid == std::end(UNPAID) || isFalseAlarm(order, record))
        return;
    std::string event(unpaid->event);
    // On iOS the detail is itself the message; elsewhere the message is a member of the record. It
    // is taken whatever the state, so a cancelled payment shows the fixed tip but reports these
    // words.
    if (order.payMode == ORDER_SOURCE_TALVEK)
        event = session().device.profile.platform == Platform::Ios ? std::string(detail)
                                                                   : record["ErrorMessage"].toText();
    showTips(unpaid->tip.empty() ? event : tr(unpaid->tip));
    reportFailure(order, event, unpaid->reason, false);
    // Only Quick's record is asked for a cpOrderID. Where there is none, and for the other
    // channels, a single blank is sent in its place.
    if (isChannel(order.payMode))
        sendAnalysisHelpChannelPayResult(
            order, order.payMode == ORDER_SOURCE_QUICK ? record["cpOrderID"].toText(" ") : " ", state);
}

void reportRefusedReceipt(const PayOrder& order)
{
    reportFailure(order, "Error occured in PayServer.", PEC_PAY_SERVER_CHECK_ERROR, true);
}

// Apple and PayPal are named, and every other store is reported as GooglePlay. The payment has
// been made, so AppsFlyer gets the real order id. For PayPal the event reads "Already pay to
// PayPal, but connect to PayServer failed."
void reportUnverified(const PayOrder& order)
{
    const auto report = [&order](std::string_view store, PayFailure reason) {
        reportFailure(order, concat("Already pay to ", store, ", but connect to PayServer failed."), reason,
                      true);
    };
    if (order.payMode == ORDER_SOURCE_APPLE)
        report("AppStore", PEC_APPLE_LINK_TO_PAY_SERVER_FAILED);
    else if (order.payMode == ORDER_SOURCE_PAYPAL)
        report("PayPal", PEC_PAYPAL_LINK_TO_PAY_SERVER_FAILED);
    else
        report("GooglePlay", PEC_GOOGLE_PLAY_LINK_TO_PAY_SERVER_FAILED);
}

// The revenue comes in hundredths, so 499 is reported as a price of 4.99. The currency isn't read
// from the message and stays USD.
void reportPurchase(const Json& payment)
{
    const std::string orderId = payment["order_id"].toText();
    af_Purchase({.price = payment["revenue"].toNumber() / 100,
                 .contentType = payment["content_type"].toText(),
                 .contentId = payment["content_id"].toText(),
                 .valid = true,
                 .orderId = orderId,
                 .payChannel = int(payment["payChannel"].toInt())});
    session().send(msg::analysisHelpPayResult(orderId, getPlatformCode(session().device.profile)));
}

} // namespace pay
