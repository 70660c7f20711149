#include "net/codes.hpp"

#include "engine/base/text.hpp"

#include <algorithm>
#include <source_location>

namespace {

// The enumerator as it is written in the enum: compilers spell it out in the names of functions.
template<MsgCode CODE>
consteval std::string_view spelling()
{
    std::string_view name = std::source_location::current().function_name();
    name.remove_prefix(name.find("CODE = MsgCode::") + std::string_view("CODE = MsgCode::").size());
    return name.substr(0, name.find_first_of(";]"));
}

template<MsgCode CODE>
consteval MsgInfo pushed()
{
    return {.code = CODE, .name = spelling<CODE>()};
}

// A request is answered on its own code, unless its line says otherwise.
template<MsgCode CODE>
consteval MsgInfo request(Route route, std::string_view members)
{
    return MsgInfo{.code = CODE, .name = spelling<CODE>(), .sent = true, .route = route, .members = members}
        .answeredBy({CODE});
}

template<MsgCode CODE>
consteval MsgInfo toGame(std::string_view members = "")
{
    return request<CODE>(Route::Game, members);
}

template<MsgCode CODE>
consteval MsgInfo toMap(std::string_view members = "")
{
    return request<CODE>(Route::Map, members);
}

template<MsgCode CODE>
consteval MsgInfo toCross(std::string_view members = "")
{
    return request<CODE>(Route::Cross, members);
}

using enum MsgCode;

// The members of a request are whole numbers, unless a type follows: text, bool, number (with a fraction),
// list, object, or any (a number, text or bool). A question mark stands behind what may be left out.
constexpr MsgInfo MESSAGES[] = {
    // Heartbeat
    toGame<PING>().answeredBy({PONG}),
    pushed<PONG>(),

    // Sign-in
    pushed<AUTH_LOGIN>(),
    toGame<AUTH_SIGN_LOGIN>("pid gid sid time source:text token:text account:text lan registerId:text "
                            "channel:text qqOpenId?:text")
        .answeredBy({AUTH_SIGN_LOGIN, AUTH_ENTRY_GAME, AUTH_SELECT_COUNTRY, AUTH_LOGIN}),
    pushed<AUTH_ENTRY_GAME>(),
    toGame<AUTH_SELECT_COUNTRY>("id registerId:text").answeredBy({AUTH_ENTRY_GAME}),
    toGame<AUTH_SIGN_RELOGIN>("pid gid sid time source:text token:text lan qqOpenId?:text"),

    // Chat
    toGame<GET_CHAT_RECORD>(),
    toGame<FAMLIY_CHAT_INFO>("c:text"),
    toGame<WORLD_CHAT_INFO>("c:text"),
    toCross<CAMOP_CHAT_INFO>("c:text"),
    toCross<CROSS_CHAT_INFO>("c:text"),
    toCross<CROSS_CHAT_RECORD>(),
    toGame<CROSS_CHAT_TRUMPET>("type content:text"),

    // The player
    pushed<ERROR_ALERT>(),
    toGame<ROLE_INFO>("opt ver:text"),
    toGame<ROLE_DATELINE_DATA>(),
    pushed<ROLE_NOTICE>(),
    pushed<ROLE_GEM_UPDATE>(),
    pushed<ROLE_VIP_UPDATE>(),
    pushed<ROLE_FOOD_UPDATE>(),
    pushed<ROLE_WOOD_UPDATE>(),
    pushed<ROLE_STONE_UPDATE>(),
    pushed<ROLE_GOLD_UPDATE>(),
    pushed<ROLE_RESOURCE_UPDATE>(),
    pushed<ROLE_PROPERTY_UPDATE>(),
    pushed<ROLE_BE_ATTACK_ALERT>(),
    pushed<ROLE_ORIGIN_UPDATE>(),
    toGame<ROLE_VIEW_PLAYER_INFO>("uid"),
    pushed<ATTACKEDFAILED_SHOWFIR>(),
    pushed<BATTLE_INTERFACE>(),
    pushed<ENTER_TOWNNOTICE>(),
    pushed<GLOBAL_TIPS_POPITEM>(),
    pushed<ROLE_EXP_UPDATE>(),
    pushed<ROLE_FIGHT_UPDATE>(),
    pushed<ROLE_LANDSIZE_UPDATE>(),
    pushed<ROLE_LEVELUPINFO>(),
    pushed<ROLE_OUT_INFO>(),
    pushed<ROLE_POWER_UPDATE>(),
    pushed<ROVING_BANDITS_COUNT_UPDATE>(),
    pushed<RECHARGE>(),
    pushed<ROLE_BE_ATTACK_ALERT_REMOVE>(),

    // City
    toGame<ACTIVE_SECOND_BUILDING_QUEUE>("lineId"),
    toGame<BUILDING_QUEUE_ASSIGN_BUILDER>("lineId famer"),
    toGame<CITY_BUILDING_CANCEL>("bid"),
    toGame<CITY_BUILDING_FARMERCHANGE>("blist:list"),
    toGame<CITY_BUILDING_STRUCT>("shopId index farmer quick isFirst"),
    toGame<CITY_BUILDING_UPLEVEL>("index farmer quick"),
    toGame<CITY_GET_RESOURCE>("index"),
    toGame<CITY_QUICK_FREE>("bid"),
    toGame<CITY_QUICK_GEM>("bid"),
    toGame<CITY_QUICK_ITEM>("bid itemUid itemNum"),
    toGame<CITY_RAND_RESOURCE>("place"),
    toGame<CITY_RAND_RESOURCE_GET>("place"),
    toGame<CITY_RESOURCE_INFO>("bindex"),
    toGame<CITY_TAX_GET>("useGem itemId"),
    toGame<CITY_TAX_INFO>(),
    toMap<COACHTURNOFF>("landDatas:list box state"),
    toGame<GET_NEWCOACHRES>("index"),
    toGame<GOLD_TRADE_BUY>("itemId"),
    toGame<GOLD_TRADE_INIT>(),
    toGame<NEWCOACHRES_INFO>("bindex"),
    toGame<NEWCOACH_FREEINFO>(),
    toGame<WONDER_CHANGE>("farmer quick index defid"),
    pushed<CITY_BUILDING_DATE_LINE>(),
    pushed<CITY_BUILDING_INIT>(),
    pushed<CITY_BUILDING_STRUCT_FINISH>(),
    pushed<CITY_BUILDING_UPLEVEL_FINISH>(),
    pushed<CITY_P_FARMER>(),
    pushed<CITY_P_FARMER_FINISH>(),
    pushed<CITY_P_FARMER_INIT>(),
    pushed<CITY_RAND_RESOURCE_UPDATE>(),
    pushed<CITY_UPDATE>(),
    pushed<COACH_BUILD>(),
    pushed<GOLDTRADE_UPDATE>(),
    pushed<UPDATE_BUILDING_QUEUE>(),
    pushed<WONDER_CHANGE_FINISH>(),

    // Troops and research
    toGame<CITY_ARMY_INFO>(),
    toGame<CITY_P_REVERT_SOLDIER>("army:list quick"),
    toGame<CITY_P_REVERT_SOLDIER_VIEW>(),
    toGame<CITY_P_SOLDIER>("bid num sid quick"),
    toGame<CITY_P_SOLDIER_VIEW>("bid"),
    toGame<CITY_TECH_UPLEVEL>("tid lv bid quick"),
    toGame<WOUNDED_SOLDIERS_DISBANDED>("num type defId"),
    pushed<CITY_P_REVERT_SOLDIER_FINISH>(),
    pushed<CITY_P_REVERT_SOLDIER_LINE>(),
    pushed<CITY_P_SOLDIER_FINISH>(),
    pushed<CITY_P_SOLDIER_INIT>(),
    pushed<CITY_SOLDIER_UPDATE>(),
    pushed<CITY_TECH_FINISH>(),
    pushed<CITY_TECH_INIT>(),
    pushed<CITY_TECH_VIEW>(),

    // City protection
    toGame<ROLE_PROTECTED>(),
    toGame<ROLE_CLEAN_PROTECTED_COUNTDONW>(),
    toGame<ROLE_CANCEL_PROTECTED>(),
    toGame<CANCALPROTECTSTATE>(),
    toGame<ROLE_PROTECTED_INFO>(),

    // Boosts
    toGame<ALLIANCEWHOLEBUFF>("type"),
    toGame<ALLIANCEWHOLEINFODATA>("id"),
    toGame<ALLIANCEWHOLEINFO_ACTIVE>("id"),
    toGame<ALLIANCE_DEBUFFITEM>(),
    toGame<BUFF_INIT>(),
    toGame<RES_BUILD_BUFF_BUY>("index saleId isBuffListOpenBuy? buffListOpenBuyId?"),
    pushed<BUFF_OVER_SHOW>(),
    pushed<BUFF_TIPSINIT>(),
    pushed<HOWMANYBUFFS_HAVEACTIVE>(),
    pushed<RES_BUILD_BUFF_DATAINIT>(),
    pushed<RES_BUILD_BUFF_END>(),
    pushed<ROLE_BUFF_UPDATE>(),
    pushed<UPDATE_STATE>(),

    // World map
    toGame<GET_CROOD>("type param extraParam?"),
    toMap<GIVEUP_LANDNOW>("x y"),
    toGame<MSG_CITYMOVE_HIGH>("x y itemUid"),
    toGame<RAND_LANDINFO>(),
    toGame<RAND_PLACE_MOVECITY>("itemUid"),
    toMap<ROLE_MAP_LAND_INFO>(),
    toMap<WORLD_MAP_DROP_POINT>("x y"),
    toMap<WORLD_MAP_DROP_POINT_CANCEL>("x y"),
    toGame<WORLD_MAP_MOVE_CITY>("x y"),
    toMap<WORLD_MAP_VIEW>("opt x y"),
    toMap<WORLD_STRONG_HOLD_CANCELUP>("x y"),
    toMap<WORLD_STRONG_HOLD_SPEEDUP>("x y"),
    toMap<WORLD_STRONG_HOLD_STRUCT>("x y name:text quick?"),
    toMap<WORLD_STRONG_HOLD_UPlEVEL>("x y quick?"),
    toGame<WORLD_USER_SEARCH>("type lv useGem"),
    toGame<WORLD_USER_SEARCH_INFO>(),
    toGame<ALLIANCE_PEOPLEMOVE>("x y"),
    toGame<ALLIANCE_SENDMOVECITY>(),
    pushed<ALLIANCE_MOVECITY>(),
    pushed<MSG_WORLD_REMOVE>(),
    pushed<WORLD_POINT>(),
    pushed<WORLD_STRONG_HOLD_LIST>(),
    pushed<WORLD_STRONG_HOLD_REMOVE>(),
    pushed<WORLD_STRONG_HOLD_UPDATE>(),

    // Marches
    toGame<COLLECTING_SPEED_UP>("auid"),
    toMap<SPEED_COMEHOME_BUFF>("armyUid id"),
    toMap<SPEED_GOHOME_BUFF>("armyUid id"),
    toMap<WORLD_ARMY_DP>("x y ox oy status army:list archtime petDefId waitTime teamId captiveCancel:bool "
                         "teamType servants?:text"),
    toMap<WORLD_MAP_ARMY_CALL_BACK>("auid"),
    toMap<WORLD_MAP_PATH>("status ox oy x y"),
    toMap<WORLD_MAP_SPY>("x y army:object"),
    pushed<WORLD_BATTLE_INFO>(),
    pushed<WORLD_MAP_ARMY_REMOVE>(),
    pushed<WORLD_MAP_ARMY_REMOVE_TABLE>(),
    pushed<WORLD_MAP_DP_TRADINGPOST>(),

    // Rallies
    toMap<ROLE_DEFENS_HISTORY>(),
    toMap<WORLD_ARMY_CALL_BACK>("auid useGem:bool"),
    toMap<WORLD_ARMY_DETAIL>("armyId"),
    toMap<WORLD_CITY_TEAM_VIEW>("uid"),
    toMap<WORLD_TEAM_CALL_BACK>("auid useGem:any"),
    toMap<WORLD_TEAM_CITY_ARMY>(),
    toMap<WORLD_TEAM_DETAIL>("teamId attackId?"),
    toMap<WORLD_TEAM_HISTORY>(),
    toMap<WORLD_TEAM_INFO>(),
    toMap<WORLD_TEAM_REJECT_ARMY>("teamId armyId"),
    toMap<WORLD_TEAM_RELEASE>("teamId"),
    pushed<ALLIANCE_CONVERGE_HINT>(),
    pushed<ALLIANCE_CONVERGE_RENIVE_HINT>(),
    pushed<WORLD_TEAM_ADD>(),
    pushed<WORLD_TEAM_ARMY_WAIT>(),
    pushed<WORLD_TEAM_CITY_ARMY_WAIT>(),
    pushed<WORLD_TEAM_CREATE>(),

    // Alliances
    toGame<ALLIANCEFORTINFO_GIVEUP>("defId"),
    toGame<ALLIANCEFORTINFO_INIT>("defId"),
    toGame<ALLIANCEFORTINFO_SEND>("defId appointUid"),
    toGame<ALLIANCE_BOUNS>("level"),
    toGame<ALLIANCE_CD>(),
    toGame<ALLIANCE_GETBOUNS>(),
    toGame<ALLIANCE_LOG>(),
    toGame<FAMILY_AGREE>("uid agree:bool"),
    toGame<FAMILY_APPLY>("uid"),
    toGame<FAMILY_APPLY_INVITE>("uid RefuseAggree"),
    toGame<FAMILY_CAPTIVE_LIST>(),
    toMap<FAMILY_CAPTIVE_REVERT>("food? wood? stone? gold?"),
    toGame<FAMILY_CHANGE_FLAG>("familyFlag"),
    toGame<FAMILY_CREATE>("name:text notice:text familyFlag"),
    toGame<FAMILY_FORT_LIST>(),
    toGame<FAMILY_HELP>("index"),
    toGame<FAMILY_HELP_ALL>(),
    toGame<FAMILY_HELP_LIST>(),
    toGame<FAMILY_INIT>(),
    toGame<FAMILY_INVITE_ALL>(),
    toGame<FAMILY_INVITE_LIST>(),
    toGame<FAMILY_INVITE_NAME>("name:text"),
    toGame<FAMILY_KICK>("uid"),
    toGame<FAMILY_LIST>(),
    toGame<FAMILY_MEMBER_ESC>(),
    toGame<FAMILY_NOTICE_EDIT>("type content:text"),
    toGame<FAMILY_RECRUIT_OPEN>("recruit"),
    toGame<FAMILY_REQUEST>("uid"),
    toGame<FAMILY_REQUEST_INIT>(),
    toGame<FAMILY_REQUEST_LIST>(),
    toGame<FAMILY_SET_CANCELL>(),
    toGame<FAMILY_SET_DEGREE>("uid degree"),
    toGame<FAMILY_SET_HELP>("uid roleUid"),
    toGame<FAMILY_SET_RESTRI>("minLevel minPower needBuyPackage"),
    toGame<FAMILY_TECH>(),
    toGame<FAMILY_TECH_CLEAR_TIME>(),
    toGame<FAMILY_TECH_GIVEN>("techId resourceId num number"),
    toGame<FAMILY_TECH_UPDATING>("techId quick"),
    toGame<FAMILY_TECH_UPDATING_SPEED>("techId"),
    toGame<MSG_FAMILY_INIT_MEMBER_LIST>(),
    toGame<UNION_CONTRIBUTION>("techId"),
    pushed<ALLIANCE_BOUNSREDHINT>(),
    pushed<BULID_HELP_REMOVE>(),
    pushed<BULID_ID_LIST>(),
    pushed<FAMILY_APPLY_ERROR>(),
    pushed<FAMILY_APPLY_LIST>(),
    pushed<FAMILY_BE_AGREE>(),
    pushed<FAMILY_BE_DEGREE>(),
    pushed<FAMILY_BE_KICK>(),
    pushed<FAMILY_CAPTIVE>(),
    pushed<FAMILY_CAPTIVE_REVERT_SUCCESS>(),
    pushed<FAMILY_CREATE_ERROR>(),
    pushed<FAMILY_FINISH_UPDATING>(),
    pushed<FAMILY_HELP_CREATE>(),
    pushed<FAMILY_HELP_HINT>(),
    pushed<FAMILY_MEMBER>(),
    pushed<FAMILY_MEMBER_DISMISS>(),
    pushed<FAMILY_MEMBER_UPDATE>(),
    pushed<FAMILY_NOT_INFOR_HINT>(),
    pushed<FAMILY_TECH_GIVEN_BET>(),
    pushed<FAMILY_UPDATA_INFO>(),
    pushed<MSG_FAMILY_UPDATA_MEMBER_LIST>(),
    pushed<UPDATE_FAMILY_TECH>(),

    // Items
    toGame<ROLE_BACKPACK_USE>("itemUid amount"),
    pushed<ROLE_BACKPACK_ITEM>(),
    pushed<ROLE_BACKPACK_ITEM_ADD>(),
    pushed<ROLE_BACKPACK_ITEM_REMOVE>(),
    pushed<ROLE_BACKPACK_ITEM_CHANGE>(),
    toGame<ROLE_BACKPACK_HERO_EXPLAIN>("itemUid amount"),
    toGame<ANTICENTHERO_COMPOSE>("itemUid amount"),
    toGame<BOOK_COMPOUND>("id num"),
    toGame<BOOK_EQUIP>("uid index?"),
    toGame<BOOK_INIT>("id"),
    toGame<EQUIP_UN_LOAD>("uid"),
    toGame<MSG_DETERMINE_ADDTION>("itemUid"),
    toGame<MSG_EQUIPADDITION>("itemUid defId"),
    toGame<MSG_EQUIP_RESOLVE>("itemId num"),
    toGame<MSG_REFINED>("itemUid"),
    toGame<BOOK_UN_EQUIP>("uid index?"),
    pushed<BOOK_ADD>(),
    pushed<BOOK_MENU_ADD>(),
    pushed<ROLE_BOOK_ITEM>(),
    pushed<ROLE_BOOK_ITEM_ADD>(),
    pushed<ROLE_BOOK_ITEM_CHANGE>(),
    pushed<ROLE_BOOK_ITEM_REMOVE>(),

    // Mail
    pushed<ROLE_MAIL_NEW>(),
    toMap<ROLE_MAIL_INFO>("type isNew"),
    pushed<ROLE_MAIL_ADD>(),
    toMap<ROLE_MAIL_GET>("uid"),
    toMap<ROLE_MAIL_GET_ITEM>("uid"),
    toMap<ROLE_MAIL_BATTTLE_REPORT>("uid index"),
    toMap<ROLE_MAIL_SPY_REPORT>("uid"),
    toGame<CHAT_MAIL>("names:list title:text content:text"),
    toMap<ROLE_MAIL_CARAVAN_REPORT>("uid"),
    toGame<SEND_SHARE_INFO>("type content:object noticeId name?:text"),
    toGame<SOCIAL_SHARE_SUCCESS>(),
    toMap<SYSTEM_READALL>(),

    // Ranks
    toGame<RANK_FAMILY_INFO>("uid"),
    toGame<WORLD_RANK_LIST>("typeId duid"),

    // Heroes
    toGame<DRAWCARD_INITDATA>(),
    toGame<DRAWCARD_SENDMESSAGE>("type times"),
    toGame<HEROENTER_DATASEND>("enterData:list"),
    toGame<HEROENTER_INITDATA>(),
    toGame<MSG_SEND_ONCE_PVETIME>("defIds:text x y"),
    toGame<PVE_EXPROLE_SHOP>(),
    toGame<SERVANT_GETREWARDS_TASK>("cityX cityY"),
    toGame<SERVANT_GET_TASK>("defId cityX cityY"),
    toGame<SERVANT_GIVEUP_TASK>(),
    toGame<SERVANT_PVE_ARCHAEOLOGY_ACTION>("armyId count"),
    toGame<SERVANT_PVE_ARCHAEOLOGY_STOP>("armyId"),
    toGame<SERVANT_PVE_ARCHREWARDS>("armyId"),
    toGame<SERVANT_PVE_EXPLORE_REWARDS>(),
    toGame<SERVANT_REFLASH_TASK>("cityX cityY"),
    toGame<SERVANT_STAGE_UP>("defId"),
    toGame<SERVANT_SUMMON>("defId"),
    toGame<SERVANT_TASK_LIST>("cityX cityY"),
    toGame<SERVANT_TROOP_STATE_CHANGE>("defIds:text x y ox oy opt opt2? count"),
    toGame<SERVANT_UPDATE_TASK>(),
    toGame<SERVANT_UPGRADE>("defId num itemUid"),
    pushed<HERO_EQUIP_CHANGE>(),
    pushed<HERO_INIT>(),
    pushed<HERO_SKILL_NOTICE>(),
    pushed<SERVANT_LIST>(),
    pushed<SERVANT_PVE_EXPLORE_ACTION>(),
    pushed<SERVANT_PVE_GET_ARCHREWARDS>(),
    pushed<SERVANT_PVE_GET_UNIONCITY_LIST>(),
    pushed<SERVANT_PVE_OTHER_PLAYERS>(),

    // Forts and god-generals
    toGame<HERO_FIGHT_FORT_IDS>(),
    toGame<FORT_MIRACLE_RECRUIT_DIAMOND_SPEED>(),
    toGame<FORT_MIRACLE_RECRUIT_LIST>("id?"),
    toGame<FORT_MIRACLE_RECRUIT_PROP_SPEED>("itemDefId itemNum"),
    toGame<FORT_MIRACLE_RECRUIT_TRAN>("defId num quick"),
    toMap<GIVEUPL_FORTRESS>("x y"),
    toMap<GODGENERAL_FIGHT_SPEED>("armyUid id"),
    toMap<GODGENERAL_HOME_SPEED>("armyUid id"),
    toGame<GOD_GENERAL_BATTLE>(),
    toGame<GOD_GENERAL_BATTLE_RANK>("id"),
    toGame<GOD_GENERAL_BATTLE_RECEIVE>("defId"),
    toGame<GOD_GENERAL_BATTLE_REWORD>(),
    toGame<HERO_FIGHT_ADD>("heroId"),
    toMap<HERO_FIGHT_RALLY>("ox oy x y petId? armyList:list servantIds?:text"),
    toMap<WORLD_FORTRESS_INIT>(),
    toGame<WORLD_FORT_HERO_ACTIVITION>("defId heroBookId"),
    toGame<WORLD_FORT_HERO_EXCHANGE>("buyId sellId number"),
    toMap<WORLD_FORT_HERO_GENERAL>("x y"),
    toGame<WORLD_FORT_HERO_HOSTORY_GENERAL>("type"),
    toGame<WORLD_FORT_HERO_IDENTIFY_LIST>(),
    toGame<WORLD_FORT_HERO_OPEN>("x y"),
    toMap<WORLD_FORT_HERO_RANK>("x y"),
    toGame<WORLD_FORT_HERO_SKILL_LIST>(),
    toGame<WORLD_FORT_HERO_UPGRADE>("heroBookId voluntarily autoBuy"),
    toGame<WORLD_FORT_HERO_UPGRADE_DETIAL>("heroBookId"),
    toGame<WORLD_FORT_HERO_USE_SKILL>("id"),
    toGame<WORLD_FORT_RECURIT_SOLDIER>("type"),
    toGame<WORLD_FORT_SOLDIER_BUY>("type index"),
    toGame<WORLD_FORT_SOLDIER_UPDATA>("type"),
    toGame<WORLF_FORT_HERO_SOLDIER>(),
    pushed<FORT_MIRACLE_RECRUIT_SINGLE_TRANED>(),
    pushed<FORT_RIM_STATE>(),
    pushed<HERO_FIGHT_END>(),
    pushed<HERO_FIGHT_SOLIDER_NUM>(),
    pushed<HERO_FIGHT_STATE_CHANGE>(),
    pushed<HERO_FIGHT_WAR>(),
    pushed<WORLD_FORTRESS_FAMILY_INIT>(),
    pushed<WORLD_FORTRESS_FAMILY_UPDATE>(),
    pushed<WORLD_FORTRESS_UPDATE>(),
    pushed<WORLD_FORT_CLEAR_TIME>(),
    pushed<WORLD_FORT_HERO_BUFF>(),
    pushed<WORLD_FORT_HERO_OPEN_SKILL>(),
    pushed<WORLD_FORT_HERO_UPGRADE_FINISH>(),

    // Throne and kingdom
    toGame<KINGDOM_ADMIN_OFFICER>("type target:text degree"),
    toGame<KINGDOM_CHANGE_MOTTO>("kingWorlds:text"),
    toGame<KINGDOM_DONATE_ITEM>("defId count"),
    toGame<KINGDOM_FOUNDATION_DONATE>(),
    toGame<KINGDOM_GIVEN_ITEM>("target:text food wood stone gold"),
    toGame<KINGDOM_NATIONAL_POLICY_PUBLISH>("defId name:text"),
    toGame<KINGDOM_TYPE_DETAIL>("type"),
    toMap<WORLD_THRONE_CREATE>(),
    toMap<WORLD_THRONE_INIT>(),
    toMap<WORLD_THRONE_STRATEGY>(),
    toGame<WORLD_THRONE_STRATEGY_START>("strategyId"),
    pushed<WORLD_THRONE_MORALE>(),

    // Activities
    toGame<ACTIVITY_INIT_VIEW>("id"),
    toGame<ACTIVITY_LIMIT_REWARDS>("type"),
    toGame<ACTIVITY_LIST>("gp"),
    toGame<ACTIVITY_REDEEM>("code:text"),
    toGame<ACTIVITY_UPDATE_DETAIL>("activityId defid typeid? num?"),
    toGame<ACTIVITY_VIGOUR_INFO>(),
    toGame<INITPVE_ALLDATA>("id"),
    toGame<INITPVE_INFO>(),
    toGame<INITPVPWEEKACT_ALLDATA>("id"),
    toGame<INITPVPWEEKACT_INFO>("gp"),
    toGame<MSG_BIGBROTHER_GETREWARDS>("vipLevel"),
    toGame<MSG_BIGBROTHER_INIT>(),
    toMap<MSG_MUMBO_RANKINIT>(),
    toGame<MSG_ONLINEREWARDS_GET>("id"),
    toGame<MSG_ONLINEREWARDS_INIT>(),
    toGame<NEW_POWER_BUY>(),
    toGame<NEW_POWER_INFO>(),
    toGame<PVE_ALLREWARD>("id"),
    toGame<PVE_NOWRANK>("id"),
    toGame<PVE_REWARDDATA>("id key"),
    toGame<PVE_WEEKALLRANK>("type"),
    toGame<PVPWEEKACT_GERREWARD>("activityId boxId"),
    toGame<PVPWEEKACT_NOWRANK>("id"),
    toGame<TURNTABLE_START>("type"),
    pushed<ACTIVITY_DARW_RECORD>(),
    pushed<ACTIVITY_FINISH_REWARD>(),
    pushed<DIAMONDS_JACKPOT>(),
    pushed<DIMOND_TURNTABLE>(),
    pushed<TURNTABLE_PRIX>(),
    pushed<TURNTABLE_REWARD>(),

    // Welfare
    toGame<CHECK_MONTH>("select"),
    toGame<CHINA_ZERO_ACTGET>("day"),
    toGame<CHINA_ZERO_ACTINIT>(),
    toGame<GET_MULATIVE_RECHARGE_WELFALE>(),
    toGame<GET_PACKAGE>("packageId"),
    toGame<GLOBAL_ZERO_ACTGET>("day"),
    toGame<GLOBAL_ZERO_ACTINIT>(),
    toGame<GROWTH_FUND_INIT>(),
    toGame<GROWTH_FUND_UPDATE>("lv"),
    toGame<MONTHLY_SIGN_IN_DAILY>(),
    toGame<MONTHLY_SIGN_IN_INFOS>(),
    toGame<MONTHLY_SIGN_IN_TOTAL>("day"),
    toGame<MSG_DAILY_PACK>(),
    toGame<MSG_DAILY_PACK_GET>("pkgId"),
    toGame<MULATIVE_RECHARGE_WELFALE>(),
    toGame<NEWPUSHFIRST_INITDATA>(),
    toGame<NEW_YEAR_PUSHBACK_GETDATA>(),
    toGame<PACKAGE_SHOP_INIT>(),
    toGame<SEVENDAYS_LOGANGET>("day"),
    toGame<SEVENDAYS_LOGANINIT>(),
    toGame<UPDATE_MONTH>("id"),
    pushed<FIRST_CHARGE_INIT>(),
    pushed<FIRST_CHARGE_MSG>(),
    pushed<LIMIT_PACKAGE_PUSH_INIT>(),
    pushed<MSG_DAILY_PACK_BUYED>(),
    pushed<NEWPUSHBACK_INITDATA>(),
    pushed<NEW_YEAR_PUSHBACK_INIT>(),
    pushed<PACKAGEBUYINFO>(),
    pushed<PACKAGE_UPDATE>(),
    pushed<REWARD_MONTH>(),
    pushed<ROLE_PACKAGE_PUSH>(),

    // Shops
    toGame<ALLSTORE_INIT>(),
    toGame<GOLDSHOP_BUY>("defId"),
    toGame<GOLD_SHOP_INIT>(),
    toGame<GOLD_SHOP_REFLASH>(),
    toGame<MSG_COURAGEHAVE>("itemUid amount"),
    toGame<SHOP_BUY>("shopId defId buyAmount use isBuffListOpenBuy? buffListOpenBuyId? isPrestigeBuy?"),
    toGame<SHOP_INIT>("shopId"),
    pushed<VIP_PREMIUM_INIT>(),
    pushed<VIP_PREMIUM_UPDATE>(),

    // Statistics
    toGame<ANALYSIS_CHANNEL_PAY_RESULT>(
        "orderId:text itemId flagId channelCode:text cpOrderId:text sdkOrderID:text state:text")
        .unanswered(),
    toGame<ANALYSIS_FOREGROUND_BACKGROUND>("id").unanswered(),
    toGame<ANALYSIS_HELP_INFO_PAY>("payId payChannel clientChannel orderId:text reason").unanswered(),
    toGame<ANALYSIS_HELP_LANGUAGE>("language:any").unanswered(),
    toGame<ANALYSIS_HELP_PACKAGE_SHOP_CLICK>("startTime rid").unanswered(),
    toGame<ANALYSIS_HELP_PACKAGE_SHOP_TIME>("startTime closeTime").unanswered(),
    toGame<ANALYSIS_HELP_PAY_RESULT>("orderId:text platform").unanswered(),
    toGame<ANALYSIS_HELP_PUSH_PACKAGE_CLICK>("rid").unanswered(),
    toGame<ANALYSIS_INITIATED_CHECKOUT>("orderId:text productId:text itemId price:number source:text flagId")
        .unanswered(),
    toGame<MSG_ADDSTATISTICS>("type").unanswered(),
    pushed<ANALYSIS_WEB_PAY_INFOS>(),

    // Tasks
    toGame<ACHIEVEVIEW_GETRWARDS>("achievementId"),
    toGame<ACHIEVEVIEW_INITDATA>(),
    toGame<GUIDE_STEP_RECORD>("id").unanswered(),
    toGame<MSG_EVERYDAY_GETREWARDS>("id"),
    toGame<MSG_EVERYDAY_TASKINIT>(),
    toGame<MSG_SKIP_GUIDE>().unanswered(),
    toGame<TASK_COMPLETE>("taskDefId"),
    toGame<UPLOAD_GUIDE_INDEX>("guideIndex").unanswered(),
    pushed<ACHIEVEMENT_SHOWTIPS>(),
    pushed<TASKVIEW_ALLREWARDS>(),
    pushed<TASK_BUTTON_STATUS>(),
    pushed<TASK_LIST>(),
    pushed<TASK_UPDATE>(),

    // Account
    toGame<INVITE_CODE_EXCHANGE>("code:text"),
    toGame<LORD_RENAME>("name:text"),
    toGame<MSG_LOARDCHANGE_ICON>("defId"),
    toGame<MSG_QQ_PACKAGE>(),
    toGame<MSG_QQ_UNBIND_ACTION>().unanswered(),
    toGame<NOTIFICATION_STATES>("notificationPushState:text"),

    // Cross-server war
    toGame<ACTIVITY_CROSS_APPLY_AUTH>(),
    toGame<CROSS_SEVER_FIGHT_RECORD>(),
    toMap<CROSS_SEVER_ONEXIT>(),
    toGame<CROSS_SEVER_REWARD>("type stp"),
    toMap<CROSS_SEVER_SCORE_RANK>("typeId"),
    toMap<MAP_MARK_KING>("x y"),
    toCross<MSG_CROSS_PLAYER_AUTH>("uid time sid token:text").answeredBy({MSG_CROSS_PLAYER_INIT_RE}),
    toCross<MSG_CROSS_PLAYER_ENTRY>(),
    pushed<CROSS_SEVER_PROMOTION_LIST>(),
    pushed<CROSS_SEVER_STATUS>(),
    pushed<CROSS_THRONE_END>(),
    pushed<CROSS_THRONE_OCCUPY>(),
    pushed<MSG_CROSS_PLAYER_INIT_RE>(),
    pushed<ROLE_PROPERTY_UPDATE_SERVER>(),

    // Ocean war
    toGame<MSG_CANCEL_SIGNUP>("uid"),
    toGame<MSG_OCEANVIEW_SIGNUPINIT>("style"),
    toGame<MSG_OCEANWAR_JOINUS>("type"),
    toGame<MSG_OCEAN_POINT_PROTECT_TIME>("stonId"),
    toGame<MSG_OCEAN_WAR_FORCE_MEMBER_RANK>(),
    toGame<MSG_OCEAN_WAR_FORCE_RANK>(),
    toMap<MSG_OCEAN_WAR_GOING>("ncId x y status armyList:list servantIds?:text"),
    toGame<MSG_OCEAN_WAR_RETURN_SPEED_UP>("armyUid id"),
    toGame<MSG_OCEAN_WAR_SPEED_UP>("armyUid id"),
    toGame<MSG_OCEAN_WAR_UPDATE_LINE_OTHER>("ncId lineId x y status"),
    toGame<MSG_SIGNUP_DETAILS>(),
    pushed<MSG_OCEAN_WAR_ADD_LINE>(),
    pushed<MSG_OCEAN_WAR_AREA_POINTS>(),
    pushed<MSG_OCEAN_WAR_BATTLE_POINT_RESULT>(),
    pushed<MSG_OCEAN_WAR_DELETE_LINE>(),
    pushed<MSG_OCEAN_WAR_FORCE_DOOR_STATE>(),
    pushed<MSG_OCEAN_WAR_FORCE_SCORE>(),
    pushed<MSG_OCEAN_WAR_INFO>(),
    pushed<MSG_OCEAN_WAR_SCORE_COUNTDOWN>(),
    pushed<MSG_OCEAN_WAR_UPDATE_LINE>(),
    pushed<OCEAN_INFO>(),

    // Ships
    toGame<MSG_DOCK_INIT>("bid"),
    toGame<MSG_INIT_REPAIR_SHIP>("sid?"),
    toGame<MSG_REPAIR_START>("bid sid quick"),
    toGame<MSG_SHIP_START>("bid sid quick"),
    pushed<MSG_REPAIR_END>(),
    pushed<MSG_REPAIR_END_QUICK>(),
    pushed<MSG_SHIP_END>(),

    // City-states
    toGame<CITYSTATE_BLACKLIST>(),
    toGame<CITYSTATE_BLACKSHOPBUY>("defId"),
    toGame<CITYSTATE_BLACKSHOPRFALSH>(),
    toGame<CITYSTATE_SHOPINIT>("cityX cityY"),
    toGame<CITYSTATE_SHOPLIST>("shopId"),
    toMap<MSG_CITY_TRADING>("defId"),
    toGame<MSG_GET_TRADING_RES>(),
    toGame<MSG_TRADE_REFALSH>(),
    toMap<MSG_TRADING_BACK>(),
    toGame<MSG_TRADING_EXCHANGE>("defId selfNum selfType targetType num"),
    toGame<MSG_UNION_CITY_TRADE_INIT>(),
    toGame<MSG_UNION_CITY_TRADE_NUM_ADD>(),
    pushed<CITYSTATE_RLFALSHPRESTIGE>(),
    pushed<MSG_TRADING_FINISH>(),
};

constexpr int HIGHEST = int(std::ranges::max(MESSAGES, {}, &MsgInfo::code).code);

// From a number to its place in the table, one-based; 0 where there is none.
constexpr auto PLACES = [] {
    std::array<std::uint16_t, HIGHEST + 1> places{};
    for (std::uint16_t place = 1; const MsgInfo& message : MESSAGES)
        places[std::size_t(message.code)] = place++;
    return places;
}();

bool hasType(const Json& value, std::string_view type)
{
    if (type.empty())
        return value.isNumber() && value.toNumber() == double(value.toInt());
    if (type == "text")
        return value.isText();
    if (type == "bool")
        return value.isBool();
    if (type == "number")
        return value.isNumber();
    if (type == "list")
        return value.isArray();
    if (type == "object")
        return value.isObject();
    return value.isText() || value.isNumber() || value.isBool(); // any
}

} // namespace

std::span<const MsgInfo> allMessages()
{
    return MESSAGES;
}

const MsgInfo* findMessage(std::int64_t number)
{
    if (number < 0 || number > HIGHEST || PLACES[std::size_t(number)] == 0)
        return nullptr;
    return &MESSAGES[PLACES[std::size_t(number)] - 1];
}

const MsgInfo& infoOf(MsgCode code)
{
    return *findMessage(int(code));
}

std::string misfit(const MsgInfo& message, const Json& content)
{
    if (!content.isObject())
        return "the content is no object";
    std::size_t known = 0;
    for (std::string_view member : split(message.members, ' ')) {
        const auto colon = std::min(member.find(':'), member.size());
        const std::string_view type = colon < member.size() ? member.substr(colon + 1) : "";
        std::string_view name = member.substr(0, colon);
        const bool optional = name.ends_with('?');
        if (optional)
            name.remove_suffix(1);
        const Json value = content[name];
        if (!value.exists()) {
            if (!optional)
                return concat("'", name, "' is missing");
            continue;
        }
        if (!hasType(value, type))
            return concat("'", name, "' should be ", type.empty() ? "a whole number" : type);
        ++known;
    }
    return known == content.members().size() ? "" : "there are members that nobody reads";
}
