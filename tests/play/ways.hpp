// The ways from the city to the windows and scenes of the game, for whatever must hold in all of them.
#pragma once

#include "cross/cross.hpp"
#include "game/open/account.hpp"
#include "game/open/activities.hpp"
#include "game/open/alliance.hpp"
#include "game/open/archaeology.hpp"
#include "game/open/backpack.hpp"
#include "game/open/buffs.hpp"
#include "game/open/buildings.hpp"
#include "game/open/chat.hpp"
#include "game/open/heroes.hpp"
#include "game/open/land.hpp"
#include "game/open/lord.hpp"
#include "game/open/mail.hpp"
#include "game/open/marches.hpp"
#include "game/open/market.hpp"
#include "game/open/offers.hpp"
#include "game/open/profile_ways.hpp"
#include "game/open/rallies.hpp"
#include "game/open/research.hpp"
#include "game/open/tasks.hpp"
#include "game/open/troops.hpp"
#include "game/open/vip.hpp"
#include "game/open/workers.hpp"
#include "game/open/world.hpp"
#include "game/scenes.hpp"
#include "model/cross_status.hpp"
#include "model/plots.hpp"
#include "net/msg/ocean.hpp"
#include "start/sign_in.hpp"

struct Way
{
    std::string_view name;
    void (*open)();                               // in the city
    GameState scene = GameState::GAME_STATE_CITY; // that it leads to
    std::string_view preset = "leader";           // of a lord who can go there
};

template<const auto& OPENER>
inline constexpr auto simply = [] { OPENER(); };

inline const Way WAYS[] = {
    {"password", [] { openPasswordChange({}); }},
    {"binding", simply<showBindingSelectView>},
    {"wheel", simply<openturntableview>},
    {"city levels", simply<openCityLevelRanks>},
    {"alliance", [] { openAllianceView(AllianceEntry::ALLIANCECREATE); }},
    {"alliance help", simply<openAllianceHelpView>},
    {"bosses", simply<openLairdManageView>},
    {"alliance info", [] { openAllianceInfo(session().user.home.familyUid); }},
    {"alliance research", simply<openAllianceTechView>},
    {"alliance forts", simply<openAllianceFortView>},
    {"alliance salary", simply<openAllianceBounsLayer>},
    {"atlas", simply<openAtlas>},
    {"bag", simply<openBackpackView>},
    {"materials", simply<openBackpackMaterials>},
    {"shops", simply<openGoldShopView>},
    {"rallies", simply<openConvergeView>},
    {"moving", simply<openMoveCityInfo>},
    {"gear", simply<openAdditionEquipView>},
    {"buffs", simply<openWholeBuffView>},
    {"taxes", simply<openTaxView>},
    {"builders", simply<openHireBuilders>},
    {"upgrade", [] { openUpgrade(plotOf(BUILDING_TYPE_BARRACK)); }},
    {"training", [] { openTraining(plotOf(BUILDING_TYPE_BARRACK), SoldierId()); }},
    {"workers", [] { openWorkersOf(plotOf(BUILDING_TYPE_BARRACK)); }},
    {"chat", simply<showWeChat>},
    {"heroes", simply<showServantInfoView>},
    {"recruiting", simply<openDrawCard>},
    {"lord", simply<showOverlordView>},
    {"mail", simply<openMailView>},
    {"reports", simply<openMailReports>},
    {"notices", simply<openEventNotices>},
    {"march sizes", simply<openMarchSizeShop>},
    {"power", simply<openNewPowerBuyView>},
    {"online rewards", simply<openOnlineRewardsView>},
    {"packages", simply<jumpToPackageShopView>},
    {"courage", simply<openCourageExchangeView>},
    {"settings", simply<openSettingView>},
    {"help", simply<openHelpCenter>},
    {"achievements", simply<openAchieveView>},
    {"lands", simply<openLandInfoView>},
    {"alliance rallies", simply<openAllianceRallies>},
    {"tasks", simply<openTaskView>},
    {"trade", simply<openUnionCityTradeView>},
    {"forts", simply<openFortWorld>},
    {"healing", simply<openHealing>},
    {"army", simply<openArmyView>},
    {"VIP", simply<showVipView>},
    {"VIP stages", simply<openVipPremiumView>},
    {"all workers", simply<openAllotLayer>},
    {"more workers", simply<openAddFarmerLayer>},
    {"activities", [] { showPromotionView(ActivityId()); }},
    {"recharges", [] { showMisteryShopView(ActivityId()); }},
    {"world map", [] { goToWorldMap({}); }, GameState::GAME_STATE_WORLDMAP},
    {"sea", [] { session().send(msg::oceanview_signupinit(0)); }, GameState::GAME_STATE_OCEAN, "fleet"},
    {"cross map",
     [] {
         session().user.get<CrossStatusPart>().Cross_Sever_Status = mCross_Sever; // who is away isn't asked
         cross::enterCross();
     },
     GameState::GAME_STATE_WORLDMAP_NETBATTLE, "cross"},
    {"captives", simply<openCaptiveView>, GameState::GAME_STATE_CITY, "captive"},
};
