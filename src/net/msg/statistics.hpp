// Reports that nobody answers.
#pragma once

#include "net/codes.hpp"
#include "net/request.hpp"

namespace msg {

inline Request analysisHelpPayResult(std::string_view orderId, int platform)
{
    return Request(ANALYSIS_HELP_PAY_RESULT).with("orderId", orderId).with("platform", platform);
}
inline Request analysisForegroundBackground(bool foreground)
{
    return Request(ANALYSIS_FOREGROUND_BACKGROUND).with("id", int(foreground));
}
inline Request analysisHelpPackageShopTime(std::int64_t opened, std::int64_t closed)
{
    return Request(ANALYSIS_HELP_PACKAGE_SHOP_TIME).with("startTime", opened).with("closeTime", closed);
}
inline Request analysisHelpPackageShopClick(std::int64_t time, int rechargeId)
{
    return Request(ANALYSIS_HELP_PACKAGE_SHOP_CLICK).with("startTime", time).with("rid", rechargeId);
}
inline Request analysisHelpPushPackageClick(int rechargeId)
{
    return Request(ANALYSIS_HELP_PUSH_PACKAGE_CLICK).with("rid", rechargeId);
}
inline Request msgaddstatistics(int type) { return Request(MSG_ADDSTATISTICS).with("type", type); }

inline Request analysisInitiatedCheckout(std::string_view orderId, std::string_view productId, int itemId,
                                         double price, std::string_view source, int payMode)
{
    return Request(ANALYSIS_INITIATED_CHECKOUT)
        .with("orderId", orderId)
        .with("productId", productId)
        .with("itemId", itemId)
        .with("price", price)
        .with("source", source)
        .with("flagId", payMode);
}
inline Request analysisHelpInfoPay(std::string_view orderId, int reason = 0, int payId = 0, int payMode = 0,
                                   int platform = 0)
{
    return Request(ANALYSIS_HELP_INFO_PAY)
        .with("payId", payId)
        .with("payChannel", payMode)
        .with("clientChannel", platform)
        .with("orderId", orderId)
        .with("reason", reason);
}

struct ChannelPayment
{
    std::string orderId{};
    int itemId = 0;
    int payMode = 0;
    int channelCode = 0;
    std::string cpOrderId = " "; // a blank where the channel reports none
    std::string sdkOrderId = " ";
    int state = 0;
};

inline Request analysisChannelPayResult(const ChannelPayment& payment)
{
    return Request(ANALYSIS_CHANNEL_PAY_RESULT)
        .with("orderId", payment.orderId)
        .with("itemId", payment.itemId)
        .with("flagId", payment.payMode)
        .with("channelCode", payment.channelCode)
        .with("cpOrderId", payment.cpOrderId)
        .with("sdkOrderID", payment.sdkOrderId)
        .with("state", payment.state);
}
// A language without a number is sent as the text "0".
inline Request analysisHelpLanguage(std::optional<int> language)
{
    Request request(ANALYSIS_HELP_LANGUAGE);
    return language ? std::move(request).with("language", *language)
                    : std::move(request).with("language", "0");
}

} // namespace msg
