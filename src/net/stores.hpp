// The stores and publishing channels through which a player pays, as the pay server numbers and reaches them.
#pragma once

#include <string_view>

enum OrderSource : int
{
    ORDER_SOURCE_NONE = 0,
    ORDER_SOURCE_APPLE = 1,
    ORDER_SOURCE_ALIPY = 2,
    ORDER_SOURCE_WEIXIN = 3,
    ORDER_SOURCE_PAYPAL = 4,
    ORDER_SOURCE_GOOGLEPLAY = 5,
    ORDER_SOURCE_QUICK = 6,
    ORDER_SOURCE_MORRIN = 7,
    ORDER_SOURCE_TALVEK = 8,
    ORDER_SOURCE_ZELK = 9,
    ORDER_SOURCE_BRENNOR = 10,
    ORDER_SOURCE_ZELK_SUB_1 = 11,
    ORDER_SOURCE_ZELK_XSOLLA = 12,
    ORDER_SOURCE_PAYPAL_IOS = 41 // its web page
};

// A channel's own server tells the pay server of a payment; of the others the client has to.
[[nodiscard]] constexpr bool isChannel(OrderSource store)
{
    return store >= ORDER_SOURCE_QUICK && store <= ORDER_SOURCE_ZELK_SUB_1;
}

// Where the pay server opens an order that the phone's own code will pay; empty for web pages.
[[nodiscard]] constexpr std::string_view orderPathOf(OrderSource store)
{
    switch (store) {
    case ORDER_SOURCE_APPLE:
        return "/j-pay/appstore";
    case ORDER_SOURCE_PAYPAL:
        return "/j-pay/paypal";
    case ORDER_SOURCE_GOOGLEPLAY:
        return "/j-pay/googlePay";
    case ORDER_SOURCE_QUICK:
        return "/j-pay/quickSDK";
    case ORDER_SOURCE_MORRIN:
        return "/j-pay/vdsdk";
    case ORDER_SOURCE_TALVEK:
        return "/j-pay/sorvane";
    case ORDER_SOURCE_ZELK:
        return "/j-pay/zelk";
    case ORDER_SOURCE_BRENNOR:
        return "/j-pay/brennor";
    case ORDER_SOURCE_ZELK_SUB_1:
        return "/j-pay/ovk";
    default:
        return "";
    }
}

inline constexpr std::string_view APPLE_VERIFY_PATH = "/j-pay/apple/buyverify";
inline constexpr std::string_view PAYPAL_VERIFY_PATH = "/j-pay/paypal/buyverify";
inline constexpr std::string_view GOOGLEPLAY_VERIFY_PATH = "/j-pay/googlePay/buyverify";
inline constexpr std::string_view CHANNEL_NOTICE_PATH = "/j-pay/channel/paid";
inline constexpr std::string_view WEB_ORDER_PATH = "/j-pay/main";
inline constexpr std::string_view WEIXIN_ORDER_PATH = "/j-pay/weixin_main";

// Column `type` of the open stores in RECHARGE.
inline constexpr int STORES_OF_IOS = 1, STORES_OF_ANDROID = 2;
