// Shops, and the trade with city-states.
#pragma once

#include "net/request.hpp"

namespace msg {

inline Request allstoreinit() { return Request(ALLSTORE_INIT); }
inline Request initShop(int shopId) { return Request(SHOP_INIT).with("shopId", shopId); }
inline Request InitGoldShopView() { return Request(GOLD_SHOP_INIT); }
inline Request GoldShopReflash() { return Request(GOLD_SHOP_REFLASH); }
inline Request GoldshopBuy(int defId) { return Request(GOLDSHOP_BUY).with("defId", defId); }
inline Request msgcouragehave(int rowId, int amount)
{
    return Request(MSG_COURAGEHAVE).with("itemUid", rowId).with("amount", amount);
}
inline Request CityStateShopInit(int cityX, int cityY)
{
    return Request(CITYSTATE_SHOPINIT).with("cityX", cityX).with("cityY", cityY);
}
inline Request CityStateShopList(int shopId) { return Request(CITYSTATE_SHOPLIST).with("shopId", shopId); }
inline Request CityStateblackList() { return Request(CITYSTATE_BLACKLIST); }
inline Request CityStatebaackShoprfalsh() { return Request(CITYSTATE_BLACKSHOPRFALSH); }
inline Request CityStatebaackShopbuy(int defId)
{
    return Request(CITYSTATE_BLACKSHOPBUY).with("defId", defId);
}
inline Request cityTradingData(int cityId) { return Request(MSG_CITY_TRADING).with("defId", cityId); }
inline Request cityTradeExchange(int cityId, std::int64_t amount, int offered, int wanted, int count)
{
    return Request(MSG_TRADING_EXCHANGE)
        .with("defId", cityId)
        .with("selfNum", amount)
        .with("selfType", offered)
        .with("targetType", wanted)
        .with("num", count);
}
inline Request cityTradeBack() { return Request(MSG_TRADING_BACK); }
inline Request cityTradeGainRes() { return Request(MSG_GET_TRADING_RES); }
inline Request unionCityTradeInit() { return Request(MSG_UNION_CITY_TRADE_INIT); }
inline Request unionCityTradeNumAdd() { return Request(MSG_UNION_CITY_TRADE_NUM_ADD); }
inline Request msgTradeRefalsh() { return Request(MSG_TRADE_REFALSH); }

inline Request shopBuy(int shopId, int defId, int amount, bool useNow)
{
    return Request(SHOP_BUY)
        .with("shopId", shopId)
        .with("defId", defId)
        .with("buyAmount", amount)
        .with("use", int(useNow));
}
inline Request shopBuyFromBuffList(int shopId, int defId, int buffListId)
{
    return shopBuy(shopId, defId, 1, true).with("isBuffListOpenBuy", 1).with("buffListOpenBuyId", buffListId);
}
inline Request shopBuyForPrestige(int shopId, int defId, int amount)
{
    return shopBuy(shopId, defId, amount, false)
        .with("isBuffListOpenBuy", 0)
        .with("buffListOpenBuyId", 0)
        .with("isPrestigeBuy", 1);
}

} // namespace msg
