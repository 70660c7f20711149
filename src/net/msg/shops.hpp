// Shops, and the trade with city-states.
#pragma once

#include "net/codes.hpp"
#include "net/request.hpp"

namespace thing {
struct CityState;
} // namespace thing
using CityStateId = Id<thing::CityState>;

namespace msg {

inline Request allstoreinit() { return Request(ALLSTORE_INIT); }
inline Request initShop(ShopId shopId)
{
    return Request(SHOP_INIT).with("shopId", shopId).answerNames("shopId", shopId).via(Route::Game);
}
inline Request InitGoldShopView() { return Request(GOLD_SHOP_INIT); }
inline Request GoldShopReflash() { return Request(GOLD_SHOP_REFLASH); }
inline Request GoldshopBuy(GoodsId defId) { return Request(GOLDSHOP_BUY).with("defId", defId); }
inline Request msgcouragehave(GoodsId rowId, int amount)
{
    return Request(MSG_COURAGEHAVE).with("itemUid", rowId).with("amount", amount);
}
inline Request CityStateShopInit(Tile cityState)
{
    return Request(CITYSTATE_SHOPINIT).with("cityX", cityState.x).with("cityY", cityState.y);
}
inline Request CityStateShopList(ShopId shopId) { return Request(CITYSTATE_SHOPLIST).with("shopId", shopId); }
inline Request CityStateblackList() { return Request(CITYSTATE_BLACKLIST); }
inline Request CityStatebaackShoprfalsh() { return Request(CITYSTATE_BLACKSHOPRFALSH); }
inline Request CityStatebaackShopbuy(GoodsId defId)
{
    return Request(CITYSTATE_BLACKSHOPBUY).with("defId", defId);
}
inline Request cityTradingData(CityStateId cityId) { return Request(MSG_CITY_TRADING).with("defId", cityId); }
struct Exchange
{
    int offered = 0; // kinds of resources
    int wanted = 0;
    int count = 1; // of such trades
};
// What is offered goes out as a number from one window, and as a text from the other.
template<class Amount>
Request cityTradeExchange(CityStateId cityId, const Amount& amount, const Exchange& exchange)
{
    return Request(MSG_TRADING_EXCHANGE)
        .with("defId", cityId)
        .with("selfNum", amount)
        .with("selfType", exchange.offered)
        .with("targetType", exchange.wanted)
        .with("num", exchange.count);
}
inline Request cityTradeBack() { return Request(MSG_TRADING_BACK); }
inline Request cityTradeGainRes() { return Request(MSG_GET_TRADING_RES); }
inline Request unionCityTradeInit() { return Request(MSG_UNION_CITY_TRADE_INIT); }
inline Request unionCityTradeNumAdd() { return Request(MSG_UNION_CITY_TRADE_NUM_ADD); }
inline Request msgTradeRefalsh() { return Request(MSG_TRADE_REFALSH); }

inline Request shopBuy(ShopId shopId, GoodsId defId, int amount, bool useNow)
{
    return Request(SHOP_BUY)
        .with("shopId", shopId)
        .with("defId", defId)
        .with("buyAmount", amount)
        .with("use", int(useNow));
}
inline Request shopBuyFromBuffList(ShopId shopId, GoodsId defId, BuffListId buffListId)
{
    return shopBuy(shopId, defId, 1, true).with("isBuffListOpenBuy", 1).with("buffListOpenBuyId", buffListId);
}
inline Request shopBuyForPrestige(ShopId shopId, GoodsId defId, int amount)
{
    return shopBuy(shopId, defId, amount, false)
        .with("isBuffListOpenBuy", 0)
        .with("buffListOpenBuyId", 0)
        .with("isPrestigeBuy", 1);
}

} // namespace msg
