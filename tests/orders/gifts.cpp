#include "game/open/activities.hpp"
#include "game/open/market.hpp"
#include "game/open/offers.hpp"
#include "net/activity_ids.hpp"
#include "net/codes.hpp"
#include "tests/orders/orders.hpp"

namespace {

template<int ACTIVITY>
void openPage(Game&)
{
    showPromotionView(ActivityId(ACTIVITY));
}

template<OpenButtonID TAB>
void openTab(Game&)
{
    openInitNewActivityWealView(TAB);
}

const PlayedOrders orders{
    // --- Activities ---
    {.name = "AnExchange",
     .request = MsgCode::ACTIVITY_UPDATE_DETAIL,
     .preset = "town",
     .setUp = "open 49; give 3102 7; give 3103 9",
     .open = openPage<49>,
     .taps = {"Button_get#1", "btn_ok"}},
    {.name = "APackForDiamonds",
     .request = MsgCode::ACTIVITY_UPDATE_DETAIL,
     .preset = "town",
     .setUp = "open 63; give 8299 1",
     .open =
         [](Game& game) {
             game.tapThrough({"DoubleActivityBtn/Button_open", "activity_63"});
         },
     .taps = {"pack_2/Button_buy"}},
    {.name = "ASpinForPoints",
     .request = MsgCode::ACTIVITY_UPDATE_DETAIL,
     .preset = "town",
     .setUp = "did dailyBuilding 10; did recharged 6000",
     .open = openPage<6>,
     .taps = {"Button_star"}},
    {.name = "TenSpinsForDiamonds",
     .request = MsgCode::TURNTABLE_START,
     .preset = "town",
     .setUp = "open 71",
     .open = [](Game&) { openturntableview(); },
     .taps = {"Button_tence", "btn_ok"}},
    {.name = "AChestOfTheCarnival",
     .request = MsgCode::PVE_REWARDDATA,
     .preset = "town",
     .setUp = "open 202; did tradeArmy 250",
     .open =
         [](Game& game) {
             game.tapThrough({"activityPveBtn/Button_open", "activity_202"});
         },
     .taps = {"Panel_box1/Image_box"}},
    {.name = "AGiftCode",
     .request = MsgCode::ACTIVITY_REDEEM,
     .preset = "town",
     .setUp = "open 17",
     .open =
         [](Game& game) {
             showPromotionView(ACTIVITY_ID_GIFT_EXCHANGE);
             game.wait("Button_exchange");
             game.type("msgEb", "welcome");
         },
     .taps = {"Button_exchange"}},
    {.name = "AGiftForTime",
     .request = MsgCode::MSG_ONLINEREWARDS_GET,
     .preset = "town",
     .setUp = "skip 2m",
     .open = [](Game&) { openOnlineRewardsView(); },
     .taps = {"gift_1/Button_getReward"}},
    // --- The welfare window ---
    {.name = "SigningIn",
     .request = MsgCode::MONTHLY_SIGN_IN_DAILY,
     .preset = "patron",
     .open = openTab<OpenButtonID_MonthlySignIn>,
     .taps = {"Button_login"}},
    {.name = "AGiftOfSevenDays",
     .request = MsgCode::SEVENDAYS_LOGANGET,
     .preset = "patron",
     .open = openTab<OpenButtonID_SevenLogin>,
     .taps = {"Button_getReward#0"}},
    {.name = "AGiftForRecharging",
     .request = MsgCode::GET_MULATIVE_RECHARGE_WELFALE,
     .preset = "patron",
     .setUp = "purchase 1010",
     .open = openTab<OpenButtonID_RechargeWelfare>,
     .taps = {"Button_getReward#0"}},
    {.name = "AGiftForAllVips",
     .request = MsgCode::MSG_BIGBROTHER_GETREWARDS,
     .preset = "patron",
     .setUp = "vip 1",
     .open = openTab<OpenButtonID_BigBrotherLeader>,
     .taps = {"Button_getReward#0"}},
    {.name = "ALevelOfTheFund",
     .request = MsgCode::GROWTH_FUND_UPDATE,
     .preset = "patron",
     .setUp = "purchase 1010",
     .open = openTab<OpenButtonID_GrowthFund>,
     .taps = {"Button_getReward#0"}},
    {.name = "ADayOfACard",
     .request = MsgCode::UPDATE_MONTH,
     .preset = "patron",
     .setUp = "purchase 1003",
     .open = openTab<OpenButtonID_Month>,
     .taps = {"card_1003/Button_buy1"}},
    {.name = "ADailyPack",
     .request = MsgCode::MSG_DAILY_PACK_GET,
     .preset = "town",
     .setUp = "purchase 1082",
     .open = [](Game& game) { game.tapThrough({"helpCenterBtn/Button_open"}); },
     .taps = {"pack_2/Button_buy"}},
};

} // namespace
