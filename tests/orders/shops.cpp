#include "data/config/buildings.hpp"
#include "data/share.hpp"
#include "game/open/backpack.hpp"
#include "game/open/mail.hpp"
#include "game/open/offers.hpp"
#include "game/open/vip.hpp"
#include "game/open/workers.hpp"
#include "game/option_ids.hpp"
#include "net/codes.hpp"
#include "tests/forts/fort_game.hpp"
#include "tests/orders/orders.hpp"

namespace {

constexpr std::string_view RICH =
    "give 9008 5000; give 9001 90000; give 9002 90000; give 9003 90000; give 9004 9000";

void openBoard(Game& game)
{
    game.openOption(BUILDING_TYPE_MARKET, BTN_GOLDTRADE);
    game.wait("Button_trade");
}

void openSystemMail(Game& game)
{
    openMailView();
    game.tapThrough({"Button_system"});
}

const PlayedOrders orders{
    {.name = "AWareOfAShop",
     .request = MsgCode::SHOP_BUY,
     .preset = "town",
     .open = [](Game&) { openGoldShopView(); },
     .taps = {"shop_12", "ware_1104", "btn_ok"}},
    {.name = "Workers",
     .request = MsgCode::SHOP_BUY,
     .preset = "town",
     .open = [](Game&) { openAddFarmerLayer(); },
     .taps = {"Button_buy", "BackpackBuy/btn_ok", "msgBox/btn_ok"}},
    {.name = "AVipPack",
     .request = MsgCode::SHOP_BUY,
     .preset = "town",
     .setUp = "vip 1",
     .open = [](Game&) { openVipPremiumView(); },
     .taps = {"pack_1/Button_buy"}},
    {.name = "ABargain",
     .request = MsgCode::GOLDSHOP_BUY,
     .preset = "town",
     .setUp = RICH,
     .open = [](Game&) { openGoldShopView(); },
     .taps = {"item_name#0", "GoldShopcell/Button_buy"}},
    {.name = "NewBargains",
     .request = MsgCode::GOLD_SHOP_REFLASH,
     .preset = "town",
     .open = [](Game&) { openGoldShopView(); },
     .taps = {"reflash_btn", "reflash_btn", "btn_ok"}},
    {.name = "ABlackBargain",
     .request = MsgCode::CITYSTATE_BLACKSHOPBUY,
     .preset = "town",
     .setUp = RICH,
     .open = [](Game&) { openGoldShopView(); },
     .taps = {"shop_13", "item_name#0", "GoldShopcell/Button_buy"}},
    {.name = "SpecialEquipment",
     .request = MsgCode::MSG_COURAGEHAVE,
     .preset = "town",
     .setUp = "give 9020 5",
     .open = [](Game&) { openCourageExchangeView(); },
     .taps = {"ware_101/Button_buy", "btn_add", "Button_use"}},
    {.name = "ACaravan",
     .request = MsgCode::MSG_TRADING_EXCHANGE,
     .preset = "town",
     .open = openBoard,
     .taps = {"Button_trade"}},
    {.name = "ACaravansReturn",
     .request = MsgCode::MSG_TRADING_BACK,
     .preset = "town",
     .setUp = "caravan",
     .open = goToMap,
     .taps = {"Panel_troopLine/Button_Farter", "btn_ok"}},
    {.name = "AnotherTrade",
     .request = MsgCode::MSG_UNION_CITY_TRADE_NUM_ADD,
     .preset = "town",
     .open = openBoard,
     .taps = {"Button_addTradeNum", "btn_ok"}},
    {.name = "NewRoutes",
     .request = MsgCode::MSG_TRADE_REFALSH,
     .preset = "town",
     .open = openBoard,
     .taps = {"reflash_btn", "reflash_btn", "btn_ok"}},
    {.name = "TradeGoods",
     .request = MsgCode::MSG_GET_TRADING_RES,
     .preset = "town",
     .setUp = "caravan; skip 2h",
     .open = [](Game& game) { game.visit(game.plotOf(BUILDING_TYPE_MARKET)); },
     .taps = {"marketBtn"}},
    {.name = "AMailsItems",
     .request = MsgCode::ROLE_MAIL_GET_ITEM,
     .preset = "town",
     .setUp = "mail 2 9008:40",
     .open = openSystemMail,
     .taps = {"Button_goods"}},
    {.name = "AllMailsItems",
     .request = MsgCode::SYSTEM_READALL,
     .preset = "town",
     .setUp = "mail 1 9008:7; mail 2 9008:40",
     .open = openSystemMail,
     .taps = {"Button_system_read"}},
    {.name = "ALetter",
     .request = MsgCode::CHAT_MAIL,
     .preset = "neighbours",
     .open =
         [](Game& game) {
             popupMailView("Tamsin");
             game.wait("Button_send");
             game.type("TextField_balabla", "Hail and well met");
         },
     .taps = {"Button_send"}},
    {.name = "AShareByMail",
     .request = MsgCode::SEND_SHARE_INFO,
     .preset = "neighbours",
     .open =
         [](Game& game) {
             openShareSelect(SharedLand{{640, 410}});
             game.tapThrough({"Button_shareToMail"});
             game.type("TextField_name", "Tamsin");
         },
     .taps = {"Button_send"}},
    {.name = "AName",
     .request = MsgCode::LORD_RENAME,
     .preset = "town",
     .open =
         [](Game& game) {
             game.tapThrough({"userInfoBtn", "Button_rename"});
             game.type("Panel_input", "Isolde");
         },
     .taps = {"doBtn"}},
    {.name = "AFace",
     .request = MsgCode::MSG_LOARDCHANGE_ICON,
     .preset = "town",
     .open =
         [](Game& game) {
             game.tapThrough({"userInfoBtn", "Button_head"});
         },
     .taps = {"Panel_Icon#1", "Button_close"}},
    {.name = "Notifications",
     .request = MsgCode::NOTIFICATION_STATES,
     .preset = "town",
     .open =
         [](Game& game) {
             game.tapThrough({"userInfoBtn", "Button_setting", "Button_msg"});
         },
     .taps = {"Panel_selectCell2/Button_effect", "notificationSelectView/Button_close"}},
};

} // namespace
