// The welfare window and pushed offers.
#pragma once

#include "net/codes.hpp"
#include "net/request.hpp"

namespace msg {

inline Request monthInfo(int card) { return Request(CHECK_MONTH).with("select", card); }
inline Request getMonth(int id) { return Request(UPDATE_MONTH).with("id", id); }
inline Request getMonthlySignInDatas() { return Request(MONTHLY_SIGN_IN_INFOS); }
inline Request DailySignInReward() { return Request(MONTHLY_SIGN_IN_DAILY); }
inline Request TotalSignInReward(int day) { return Request(MONTHLY_SIGN_IN_TOTAL).with("day", day); }
inline Request InitGrowthFundView() { return Request(GROWTH_FUND_INIT); }
inline Request GetGrowthFundReward(int level) { return Request(GROWTH_FUND_UPDATE).with("lv", level); }
inline Request sevenLoginInit() { return Request(SEVENDAYS_LOGANINIT); }
inline Request sevenLoginGet(int day) { return Request(SEVENDAYS_LOGANGET).with("day", day); }
inline Request China_Zero_init() { return Request(CHINA_ZERO_ACTINIT); }
inline Request china_Zero_actget(int day) { return Request(CHINA_ZERO_ACTGET).with("day", day); }
inline Request Global_Zero_init() { return Request(GLOBAL_ZERO_ACTINIT); }
inline Request global_Zero_actget(int day) { return Request(GLOBAL_ZERO_ACTGET).with("day", day); }
inline Request Mulative_Recharege_Welfale() { return Request(MULATIVE_RECHARGE_WELFALE); }
inline Request Get_Mulative_Recharege_Welfale() { return Request(GET_MULATIVE_RECHARGE_WELFALE); }
inline Request dailyPackInit() { return Request(MSG_DAILY_PACK); }
inline Request dailyPackGet(int id) { return Request(MSG_DAILY_PACK_GET).with("pkgId", id); }
inline Request InitPackageShop() { return Request(PACKAGE_SHOP_INIT); }
inline Request newPushFirstInitData() { return Request(NEWPUSHFIRST_INITDATA); }
inline Request newyearpushgetdata() { return Request(NEW_YEAR_PUSHBACK_GETDATA); }
inline Request getPackage(int id) { return Request(GET_PACKAGE).with("packageId", id); }

} // namespace msg
