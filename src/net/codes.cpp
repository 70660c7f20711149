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

// A request becomes a row of the table only by saying what a server that grants it is sure to send. That, or
// a refusal, ends the client's wait; our realm is held to it.
struct Asked
{
    MsgInfo info;

    // It costs or changes something: see Connection::send.
    [[nodiscard]] consteval Asked once() const
    {
        Asked order = *this;
        order.info.once = true;
        return order;
    }

    // A message of the request's own code.
    [[nodiscard]] consteval MsgInfo answered() const { return info.answeredBy({info.code}); }
    // One of these at least.
    [[nodiscard]] consteval MsgInfo answeredBy(std::initializer_list<MsgCode> codes) const
    {
        return info.answeredBy(codes);
    }
    // Nothing, or only the pushes of whatever it has changed: nobody waits.
    [[nodiscard]] consteval MsgInfo unanswered() const { return info.unanswered(); }
};

template<MsgCode CODE>
consteval Asked request(Route route, std::string_view members)
{
    return {{.code = CODE, .name = spelling<CODE>(), .sent = true, .route = route, .members = members}};
}

template<MsgCode CODE>
consteval Asked toGame(std::string_view members = "")
{
    return request<CODE>(Route::Game, members);
}

template<MsgCode CODE>
consteval Asked toMap(std::string_view members = "")
{
    return request<CODE>(Route::Map, members);
}

template<MsgCode CODE>
consteval Asked toCross(std::string_view members = "")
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
    toGame<AUTH_SIGN_LOGIN>("pid gid sid time source:text token:text account:text lan language?:text "
                            "registerId:text channel:text qqOpenId?:text")
        .answeredBy({AUTH_SIGN_LOGIN, AUTH_ENTRY_GAME, AUTH_SELECT_COUNTRY, AUTH_LOGIN}),
    pushed<AUTH_ENTRY_GAME>(),
    toGame<AUTH_SELECT_COUNTRY>("id registerId:text").answeredBy({AUTH_ENTRY_GAME}),
    toGame<AUTH_SIGN_RELOGIN>("pid gid sid time source:text token:text lan language?:text qqOpenId?:text")
        .answered(),

    // Chat
    toGame<GET_CHAT_RECORD>().answered(),
    toGame<FAMLIY_CHAT_INFO>("c:text").answered(),
    toGame<WORLD_CHAT_INFO>("c:text").answered(),
    toCross<CAMOP_CHAT_INFO>("c:text").answered(),
    toCross<CROSS_CHAT_INFO>("c:text").answered(),
    toCross<CROSS_CHAT_RECORD>().answered(),
    toGame<CROSS_CHAT_TRUMPET>("type content:text").once().answered(),

    // The player
    pushed<ERROR_ALERT>(),
    toGame<ROLE_INFO>("opt ver:text").answered(),
    toGame<ROLE_DATELINE_DATA>().answered(),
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
    toMap<ROLE_VIEW_PLAYER_INFO>("uid").answered(),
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
    toGame<ACTIVE_SECOND_BUILDING_QUEUE>("lineId").once().answered(),
    toGame<BUILDING_QUEUE_ASSIGN_BUILDER>("lineId famer").once().answered(),
    toGame<CITY_BUILDING_CANCEL>("bid").once().answered(),
    toGame<CITY_BUILDING_FARMERCHANGE>("blist:list").once().answered(),
    toGame<CITY_BUILDING_STRUCT>("shopId index farmer quick isFirst").once().answered(),
    toGame<CITY_BUILDING_UPLEVEL>("index farmer quick").once().answered(),
    toGame<CITY_GET_RESOURCE>("index").once().unanswered(),
    toGame<CITY_QUICK_FREE>("bid").once().unanswered(),
    toGame<CITY_QUICK_GEM>("bid").once().unanswered(),
    toGame<CITY_QUICK_ITEM>("bid itemUid itemNum").once().unanswered(),
    toGame<CITY_RAND_RESOURCE>("place").once().answeredBy({CITY_RAND_RESOURCE_UPDATE}),
    toGame<CITY_RAND_RESOURCE_GET>("place").once().answeredBy({CITY_RAND_RESOURCE_UPDATE}),
    toGame<CITY_RESOURCE_INFO>("bindex").answered(),
    toGame<CITY_TAX_GET>("useGem itemId").once().answered(),
    toGame<CITY_TAX_INFO>().answered(),
    toMap<COACHTURNOFF>("landDatas:list box state").once().unanswered(),
    toGame<GET_NEWCOACHRES>("index").once().answered(),
    toGame<GOLD_TRADE_BUY>("itemId").once().answered(),
    toGame<GOLD_TRADE_INIT>().answered(),
    toGame<NEWCOACHRES_INFO>("bindex").answered(),
    toGame<NEWCOACH_FREEINFO>().unanswered(),
    toGame<WONDER_CHANGE>("farmer quick index defid").once().answered(),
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
    toGame<CITY_ARMY_INFO>().answered(),
    toGame<CITY_P_REVERT_SOLDIER>("army:list quick")
        .once()
        .answeredBy({CITY_P_REVERT_SOLDIER, CITY_SOLDIER_UPDATE}),
    toGame<CITY_P_REVERT_SOLDIER_VIEW>().answered(),
    toGame<CITY_P_SOLDIER>("bid num sid quick").once().answeredBy({CITY_P_SOLDIER, CITY_SOLDIER_UPDATE}),
    toGame<CITY_P_SOLDIER_VIEW>("bid").answered(),
    toGame<CITY_TECH_UPLEVEL>("tid lv bid quick").once().answered(),
    toGame<WOUNDED_SOLDIERS_DISBANDED>("num type defId")
        .once()
        .answeredBy({WOUNDED_SOLDIERS_DISBANDED, CITY_SOLDIER_UPDATE}),
    pushed<CITY_P_REVERT_SOLDIER_FINISH>(),
    pushed<CITY_P_REVERT_SOLDIER_LINE>(),
    pushed<CITY_P_SOLDIER_FINISH>(),
    pushed<CITY_P_SOLDIER_INIT>(),
    pushed<CITY_SOLDIER_UPDATE>(),
    pushed<CITY_TECH_FINISH>(),
    pushed<CITY_TECH_INIT>(),
    pushed<CITY_TECH_VIEW>(),

    // City protection
    toGame<ROLE_PROTECTED>().once().answered(),
    toGame<ROLE_CLEAN_PROTECTED_COUNTDONW>().once().answered(),
    toGame<ROLE_CANCEL_PROTECTED>().once().answered(),
    toGame<CANCALPROTECTSTATE>().once().unanswered(),
    toGame<ROLE_PROTECTED_INFO>().answered(),

    // Boosts
    toGame<ALLIANCEWHOLEBUFF>("type").answered(),
    toGame<ALLIANCEWHOLEINFODATA>("id").answered(),
    toGame<ALLIANCEWHOLEINFO_ACTIVE>("id").once().answered(),
    toGame<ALLIANCE_DEBUFFITEM>().answered(),
    toGame<BUFF_INIT>().answered(),
    toGame<RES_BUILD_BUFF_BUY>("index saleId isBuffListOpenBuy? buffListOpenBuyId?").once().answered(),
    pushed<BUFF_OVER_SHOW>(),
    pushed<BUFF_TIPSINIT>(),
    pushed<HOWMANYBUFFS_HAVEACTIVE>(),
    pushed<RES_BUILD_BUFF_DATAINIT>(),
    pushed<RES_BUILD_BUFF_END>(),
    pushed<ROLE_BUFF_UPDATE>(),
    pushed<UPDATE_STATE>(),

    // World map
    toGame<GET_CROOD>("type param extraParam?:text").answered(),
    toMap<GIVEUP_LANDNOW>("x y").once().unanswered(),
    toGame<MSG_CITYMOVE_HIGH>("x y itemUid").once().answeredBy({ROLE_ORIGIN_UPDATE}),
    toGame<RAND_LANDINFO>().answered(),
    toGame<RAND_PLACE_MOVECITY>("itemUid").once().answeredBy({ROLE_ORIGIN_UPDATE}),
    toMap<ROLE_MAP_LAND_INFO>().answered(),
    toMap<WORLD_MAP_DROP_POINT>("x y").once().answeredBy({WORLD_MAP_DROP_POINT, WORLD_POINT}),
    toMap<WORLD_MAP_DROP_POINT_CANCEL>("x y").once().answeredBy({WORLD_MAP_DROP_POINT_CANCEL, WORLD_POINT}),
    toGame<WORLD_MAP_MOVE_CITY>("x y").once().answeredBy({ROLE_ORIGIN_UPDATE}),
    toMap<WORLD_MAP_VIEW>("opt x y").answered(),
    toMap<WORLD_STRONG_HOLD_CANCELUP>("x y").once().answered(),
    toMap<WORLD_STRONG_HOLD_SPEEDUP>("x y").once().answered(),
    toMap<WORLD_STRONG_HOLD_STRUCT>("x y name:text quick?").once().answeredBy({WORLD_STRONG_HOLD_UPDATE}),
    toMap<WORLD_STRONG_HOLD_UPlEVEL>("x y quick?").once().answered(),
    toGame<WORLD_USER_SEARCH>("type lv useGem").once().answered(),
    toGame<WORLD_USER_SEARCH_INFO>().answered(),
    toGame<ALLIANCE_PEOPLEMOVE>("x y").once().answeredBy({ROLE_ORIGIN_UPDATE}),
    toGame<ALLIANCE_SENDMOVECITY>().unanswered(),
    pushed<ALLIANCE_MOVECITY>(),
    pushed<MSG_WORLD_REMOVE>(),
    pushed<WORLD_POINT>(),
    pushed<WORLD_STRONG_HOLD_LIST>(),
    pushed<WORLD_STRONG_HOLD_REMOVE>(),
    pushed<WORLD_STRONG_HOLD_UPDATE>(),

    // Marches
    toGame<COLLECTING_SPEED_UP>("auid").once().answered(),
    toMap<SPEED_COMEHOME_BUFF>("armyUid id").once().answered(),
    toMap<SPEED_GOHOME_BUFF>("armyUid id").once().answered(),
    toMap<WORLD_ARMY_DP>("x y ox oy status army:list archtime petDefId waitTime teamId captiveCancel:bool "
                         "teamType servants?:text")
        .once()
        .answered(),
    toMap<WORLD_MAP_ARMY_CALL_BACK>("auid").once().unanswered(),
    toMap<WORLD_MAP_PATH>("status ox oy x y").answered(),
    toMap<WORLD_MAP_SPY>("x y army:object").once().answeredBy({WORLD_ARMY_DP}),
    pushed<WORLD_BATTLE_INFO>(),
    pushed<WORLD_MAP_ARMY_REMOVE>(),
    pushed<WORLD_MAP_ARMY_REMOVE_TABLE>(),
    pushed<WORLD_MAP_DP_TRADINGPOST>(),

    // Rallies
    toMap<ROLE_DEFENS_HISTORY>().answered(),
    toMap<WORLD_ARMY_CALL_BACK>("auid useGem:bool").once().unanswered(),
    toMap<WORLD_ARMY_DETAIL>("armyId").answered(),
    toMap<WORLD_CITY_TEAM_VIEW>("uid").answered(),
    toMap<WORLD_TEAM_CALL_BACK>("auid useGem:any").once().unanswered(),
    toMap<WORLD_TEAM_CITY_ARMY>().answered(),
    toMap<WORLD_TEAM_DETAIL>("teamId attackId?").answered(),
    toMap<WORLD_TEAM_HISTORY>().answered(),
    toMap<WORLD_TEAM_INFO>().answered(),
    toMap<WORLD_TEAM_REJECT_ARMY>("teamId armyId").once().answered(),
    toMap<WORLD_TEAM_RELEASE>("teamId").once().answered(),
    pushed<ALLIANCE_CONVERGE_HINT>(),
    pushed<ALLIANCE_CONVERGE_RENIVE_HINT>(),
    pushed<WORLD_TEAM_ADD>(),
    pushed<WORLD_TEAM_ARMY_WAIT>(),
    pushed<WORLD_TEAM_CITY_ARMY_WAIT>(),
    pushed<WORLD_TEAM_CREATE>(),

    // Alliances
    toGame<ALLIANCEFORTINFO_GIVEUP>("defId").once().answered(),
    toGame<ALLIANCEFORTINFO_INIT>("defId").answered(),
    toGame<ALLIANCEFORTINFO_SEND>("defId appointUid").once().answered(),
    toGame<ALLIANCE_BOUNS>("level").answered(),
    toGame<ALLIANCE_CD>().answered(),
    toGame<ALLIANCE_GETBOUNS>().once().answered(),
    toGame<ALLIANCE_LOG>().answered(),
    toGame<FAMILY_AGREE>("uid agree:bool").once().answered(),
    toGame<FAMILY_APPLY>("uid").once().answeredBy({FAMILY_APPLY, FAMILY_INIT, FAMILY_APPLY_ERROR}),
    toGame<FAMILY_APPLY_INVITE>("uid RefuseAggree").once().answered(),
    toGame<FAMILY_CAPTIVE_LIST>().answered(),
    toMap<FAMILY_CAPTIVE_REVERT>("food? wood? stone? gold?")
        .once()
        .answeredBy({FAMILY_CAPTIVE_REVERT_SUCCESS, FAMILY_CAPTIVE}),
    toGame<FAMILY_CHANGE_FLAG>("familyFlag").once().answered(),
    toGame<FAMILY_CREATE>("name:text notice:text familyFlag")
        .once()
        .answeredBy({FAMILY_CREATE, FAMILY_CREATE_ERROR, FAMILY_NOT_INFOR_HINT}),
    toGame<FAMILY_FORT_LIST>().answered(),
    toGame<FAMILY_HELP>("index").once().answered(),
    toGame<FAMILY_HELP_ALL>().once().answered(),
    toGame<FAMILY_HELP_LIST>().answered(),
    toGame<FAMILY_INIT>().answered(),
    toGame<FAMILY_INVITE_ALL>().once().unanswered(),
    toGame<FAMILY_INVITE_LIST>().answered(),
    toGame<FAMILY_INVITE_NAME>("name:text").once().answered(),
    toGame<FAMILY_KICK>("uid").once().unanswered(),
    toGame<FAMILY_LIST>().answered(),
    toGame<FAMILY_MEMBER_ESC>().once().answeredBy({FAMILY_MEMBER_ESC, FAMILY_MEMBER_DISMISS}),
    toGame<FAMILY_NOTICE_EDIT>("type content:text")
        .once()
        .answeredBy({FAMILY_NOTICE_EDIT, FAMILY_NOT_INFOR_HINT}),
    toGame<FAMILY_RECRUIT_OPEN>("recruit").once().answered(),
    toGame<FAMILY_REQUEST>("uid").once().answered(),
    toGame<FAMILY_REQUEST_INIT>().answered(),
    toGame<FAMILY_REQUEST_LIST>().answered(),
    toGame<FAMILY_SET_CANCELL>().once().unanswered(),
    toGame<FAMILY_SET_DEGREE>("uid degree").once().unanswered(),
    toGame<FAMILY_SET_HELP>("uid roleUid").once().answeredBy({BULID_HELP_REMOVE}),
    toGame<FAMILY_SET_RESTRI>("minLevel minPower needBuyPackage").once().answered(),
    toGame<FAMILY_TECH>().answeredBy({FAMILY_TECH_GIVEN}),
    toGame<FAMILY_TECH_CLEAR_TIME>().once().answered(),
    toGame<FAMILY_TECH_GIVEN>("techId resourceId num number").once().answered(),
    toGame<FAMILY_TECH_UPDATING>("techId quick")
        .once()
        .answeredBy({FAMILY_TECH_UPDATING, FAMILY_FINISH_UPDATING}),
    toGame<FAMILY_TECH_UPDATING_SPEED>("techId").once().answeredBy({FAMILY_FINISH_UPDATING}),
    toGame<MSG_FAMILY_INIT_MEMBER_LIST>().answered(),
    toGame<UNION_CONTRIBUTION>("techId").answered(),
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
    toGame<ROLE_BACKPACK_USE>("itemUid amount").once().answered(),
    pushed<ROLE_BACKPACK_ITEM>(),
    pushed<ROLE_BACKPACK_ITEM_ADD>(),
    pushed<ROLE_BACKPACK_ITEM_REMOVE>(),
    pushed<ROLE_BACKPACK_ITEM_CHANGE>(),
    toGame<ROLE_BACKPACK_HERO_EXPLAIN>("itemUid amount").once().answered(),
    toGame<ANTICENTHERO_COMPOSE>("itemUid amount").once().answered(),
    toGame<BOOK_COMPOUND>("id num").once().answered(),
    toGame<BOOK_EQUIP>("uid index?").once().unanswered(),
    toGame<BOOK_INIT>("id").answered(),
    toGame<EQUIP_UN_LOAD>("uid").once().unanswered(),
    toGame<MSG_DETERMINE_ADDTION>("itemUid").once().answered(),
    toGame<MSG_EQUIPADDITION>("itemUid defId").once().answered(),
    toGame<MSG_EQUIP_RESOLVE>("itemId num").once().answered(),
    toGame<MSG_REFINED>("itemUid").once().answered(),
    toGame<BOOK_UN_EQUIP>("uid index?").once().unanswered(),
    pushed<BOOK_ADD>(),
    pushed<BOOK_MENU_ADD>(),
    pushed<ROLE_BOOK_ITEM>(),
    pushed<ROLE_BOOK_ITEM_ADD>(),
    pushed<ROLE_BOOK_ITEM_CHANGE>(),
    pushed<ROLE_BOOK_ITEM_REMOVE>(),

    // Mail
    pushed<ROLE_MAIL_NEW>(),
    toMap<ROLE_MAIL_INFO>("type isNew").answered(),
    pushed<ROLE_MAIL_ADD>(),
    toMap<ROLE_MAIL_GET>("uid").unanswered(),
    toMap<ROLE_MAIL_GET_ITEM>("uid").once().answered(),
    toMap<ROLE_MAIL_BATTTLE_REPORT>("uid index").answered(),
    toMap<ROLE_MAIL_SPY_REPORT>("uid").answered(),
    toGame<CHAT_MAIL>("names:list title:text content:text").once().answered(),
    toMap<ROLE_MAIL_CARAVAN_REPORT>("uid").answered(),
    toGame<SEND_SHARE_INFO>("type content:object noticeId name?:text").once().answered(),
    toGame<SOCIAL_SHARE_SUCCESS>().unanswered(),
    toMap<SYSTEM_READALL>().once().answered(),

    // Ranks
    toGame<RANK_FAMILY_INFO>("uid").answered(),
    toGame<WORLD_RANK_LIST>("typeId duid").answered(),

    // Heroes
    toGame<DRAWCARD_INITDATA>().answered(),
    toGame<DRAWCARD_SENDMESSAGE>("type times").once().answered(),
    toGame<HEROENTER_DATASEND>("enterData:list").once().unanswered(),
    toGame<HEROENTER_INITDATA>().answered(),
    toGame<MSG_SEND_ONCE_PVETIME>("defIds:text x y").answered(),
    toGame<PVE_EXPROLE_SHOP>().once().unanswered(),
    toGame<SERVANT_GETREWARDS_TASK>("cityX cityY").once().answered(),
    toGame<SERVANT_GET_TASK>("defId cityX cityY").once().answered(),
    toGame<SERVANT_GIVEUP_TASK>().once().answered(),
    toGame<SERVANT_PVE_ARCHAEOLOGY_ACTION>("armyId count").once().answered(),
    toGame<SERVANT_PVE_ARCHAEOLOGY_STOP>("armyId").once().unanswered(),
    toGame<SERVANT_PVE_ARCHREWARDS>("armyId").answered(),
    toGame<SERVANT_PVE_EXPLORE_REWARDS>().answered(),
    toGame<SERVANT_REFLASH_TASK>("cityX cityY").once().answered(),
    toGame<SERVANT_STAGE_UP>("defId").once().answered(),
    toGame<SERVANT_SUMMON>("defId").once().answered(),
    toGame<SERVANT_TASK_LIST>("cityX cityY").answered(),
    toGame<SERVANT_TROOP_STATE_CHANGE>("defIds:text x y ox oy opt opt2? count").once().answered(),
    toGame<SERVANT_UPDATE_TASK>().answered(),
    toGame<SERVANT_UPGRADE>("defId num itemUid").once().answered(),
    pushed<HERO_EQUIP_CHANGE>(),
    pushed<HERO_INIT>(),
    pushed<HERO_SKILL_NOTICE>(),
    pushed<SERVANT_LIST>(),
    pushed<SERVANT_PVE_EXPLORE_ACTION>(),
    pushed<SERVANT_PVE_GET_ARCHREWARDS>(),
    pushed<SERVANT_PVE_GET_UNIONCITY_LIST>(),
    pushed<SERVANT_PVE_OTHER_PLAYERS>(),

    // Forts and god-generals
    toGame<HERO_FIGHT_FORT_IDS>().answered(),
    toGame<FORT_MIRACLE_RECRUIT_DIAMOND_SPEED>().once().answered(),
    toGame<FORT_MIRACLE_RECRUIT_LIST>("id?").answered(),
    toGame<FORT_MIRACLE_RECRUIT_PROP_SPEED>("itemDefId itemNum").once().answered(),
    toGame<FORT_MIRACLE_RECRUIT_TRAN>("defId num quick").once().answered(),
    toMap<GIVEUPL_FORTRESS>("x y").once().answered(),
    toMap<GODGENERAL_FIGHT_SPEED>("armyUid id").once().answered(),
    toMap<GODGENERAL_HOME_SPEED>("armyUid id").once().answered(),
    toGame<GOD_GENERAL_BATTLE>().answered(),
    toGame<GOD_GENERAL_BATTLE_RANK>("id").answered(),
    toGame<GOD_GENERAL_BATTLE_RECEIVE>("defId").once().answered(),
    toGame<GOD_GENERAL_BATTLE_REWORD>().answered(),
    toGame<HERO_FIGHT_ADD>("heroId").once().answered(),
    toMap<HERO_FIGHT_RALLY>("ox oy x y petId? armyList:list servantIds?:text").once().answered(),
    toMap<WORLD_FORTRESS_INIT>().answeredBy({WORLD_FORTRESS_FAMILY_INIT}),
    toGame<WORLD_FORT_HERO_ACTIVITION>("defId heroBookId").once().answered(),
    toGame<WORLD_FORT_HERO_EXCHANGE>("buyId sellId number").once().answered(),
    toMap<WORLD_FORT_HERO_GENERAL>("x y").answeredBy({WORLD_FORTRESS_FAMILY_INIT}),
    toGame<WORLD_FORT_HERO_HOSTORY_GENERAL>("type").answered(),
    toGame<WORLD_FORT_HERO_IDENTIFY_LIST>().answered(),
    toGame<WORLD_FORT_HERO_OPEN>("x y").once().answered(),
    toMap<WORLD_FORT_HERO_RANK>("x y").answered(),
    toGame<WORLD_FORT_HERO_SKILL_LIST>().answered(),
    toGame<WORLD_FORT_HERO_UPGRADE>("heroBookId voluntarily autoBuy").once().answered(),
    toGame<WORLD_FORT_HERO_UPGRADE_DETIAL>("heroBookId").answered(),
    toGame<WORLD_FORT_HERO_USE_SKILL>("id").once().answered(),
    toGame<WORLD_FORT_RECURIT_SOLDIER>("type").answered(),
    toGame<WORLD_FORT_SOLDIER_BUY>("type index").once().answered(),
    toGame<WORLD_FORT_SOLDIER_UPDATA>("type").once().answeredBy({WORLD_FORT_RECURIT_SOLDIER}),
    toGame<WORLF_FORT_HERO_SOLDIER>().answered(),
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
    toGame<KINGDOM_ADMIN_OFFICER>("type target:text degree").once().answered(),
    toGame<KINGDOM_CHANGE_MOTTO>("kingWorlds:text").once().answered(),
    toGame<KINGDOM_DONATE_ITEM>("defId count").once().unanswered(),
    toGame<KINGDOM_FOUNDATION_DONATE>().answered(),
    toGame<KINGDOM_GIVEN_ITEM>("target:text food wood stone gold").once().answered(),
    toGame<KINGDOM_NATIONAL_POLICY_PUBLISH>("defId name:text").once().answered(),
    toGame<KINGDOM_TYPE_DETAIL>("type").answered(),
    toMap<WORLD_THRONE_CREATE>().answered(),
    toMap<WORLD_THRONE_INIT>().answered(),
    toMap<WORLD_THRONE_STRATEGY>().answered(),
    toGame<WORLD_THRONE_STRATEGY_START>("strategyId").once().answered(),
    pushed<WORLD_THRONE_MORALE>(),

    // Activities
    toGame<ACTIVITY_INIT_VIEW>("id").answered(),
    toGame<ACTIVITY_LIMIT_REWARDS>("type").answered(),
    toGame<ACTIVITY_LIST>("gp").answered(),
    toGame<ACTIVITY_REDEEM>("code:text").once().unanswered(),
    toGame<ACTIVITY_UPDATE_DETAIL>("activityId defid typeid? num?").once().answered(),
    toGame<ACTIVITY_VIGOUR_INFO>().answered(),
    toGame<INITPVE_ALLDATA>("id").answered(),
    toGame<INITPVE_INFO>().answered(),
    toGame<INITPVPWEEKACT_ALLDATA>("id").answered(),
    toGame<INITPVPWEEKACT_INFO>("gp").answered(),
    toGame<MSG_BIGBROTHER_GETREWARDS>("vipLevel").once().answered(),
    toGame<MSG_BIGBROTHER_INIT>().answered(),
    toMap<MSG_MUMBO_RANKINIT>().answered(),
    toGame<MSG_ONLINEREWARDS_GET>("id").once().answered(),
    toGame<MSG_ONLINEREWARDS_INIT>().answered(),
    toGame<NEW_POWER_BUY>().once().answered(),
    toGame<NEW_POWER_INFO>().answered(),
    toGame<PVE_ALLREWARD>("id").answered(),
    toGame<PVE_NOWRANK>("id").answered(),
    toGame<PVE_REWARDDATA>("id key").once().answered(),
    toGame<PVE_WEEKALLRANK>("type").answered(),
    toGame<PVPWEEKACT_GERREWARD>("activityId boxId").once().answered(),
    toGame<PVPWEEKACT_NOWRANK>("id").answered(),
    toGame<DIMOND_TURNTABLE>().answered(),
    toGame<TURNTABLE_START>("type").once().answered(),
    pushed<ACTIVITY_DARW_RECORD>(),
    pushed<ACTIVITY_FINISH_REWARD>(),
    pushed<DIAMONDS_JACKPOT>(),
    pushed<TURNTABLE_PRIX>(),
    pushed<TURNTABLE_REWARD>(),

    // Welfare
    toGame<CHECK_MONTH>("select").answered(),
    toGame<CHINA_ZERO_ACTGET>("day").once().answered(),
    toGame<CHINA_ZERO_ACTINIT>().answered(),
    toGame<GET_MULATIVE_RECHARGE_WELFALE>().once().answered(),
    toGame<GET_PACKAGE>("packageId").once().unanswered(),
    toGame<GLOBAL_ZERO_ACTGET>("day").once().answered(),
    toGame<GLOBAL_ZERO_ACTINIT>().answered(),
    toGame<GROWTH_FUND_INIT>().answered(),
    toGame<GROWTH_FUND_UPDATE>("lv").once().answered(),
    toGame<MONTHLY_SIGN_IN_DAILY>().once().answered(),
    toGame<MONTHLY_SIGN_IN_INFOS>().answered(),
    toGame<MONTHLY_SIGN_IN_TOTAL>("day").once().answered(),
    toGame<MSG_DAILY_PACK>().answered(),
    toGame<MSG_DAILY_PACK_GET>("pkgId").once().answered(),
    toGame<MULATIVE_RECHARGE_WELFALE>().answered(),
    toGame<NEWPUSHFIRST_INITDATA>().answeredBy({NEWPUSHFIRST_INITDATA, NEWPUSHBACK_INITDATA}),
    toGame<NEW_YEAR_PUSHBACK_GETDATA>().answered(),
    toGame<PACKAGE_SHOP_INIT>().answered(),
    toGame<SEVENDAYS_LOGANGET>("day").once().answered(),
    toGame<SEVENDAYS_LOGANINIT>().answered(),
    toGame<UPDATE_MONTH>("id").once().answered(),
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
    toGame<ALLSTORE_INIT>().answered(),
    toGame<GOLDSHOP_BUY>("defId").once().answered(),
    toGame<GOLD_SHOP_INIT>().answered(),
    toGame<GOLD_SHOP_REFLASH>().once().answered(),
    toGame<MSG_COURAGEHAVE>("itemUid amount").once().answered(),
    toGame<SHOP_BUY>("shopId defId buyAmount use isBuffListOpenBuy? buffListOpenBuyId? isPrestigeBuy?")
        .once()
        .answered(),
    toMap<SHOP_INIT>("shopId").answered(),
    pushed<VIP_PREMIUM_INIT>(),
    pushed<VIP_PREMIUM_UPDATE>(),

    // Statistics
    toGame<ANALYSIS_CHANNEL_PAY_RESULT>(
        "orderId:text itemId flagId channelCode cpOrderId:text sdkOrderID:text state")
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
    toGame<ACHIEVEVIEW_GETRWARDS>("achievementId").once().answered(),
    toGame<ACHIEVEVIEW_INITDATA>().answered(),
    toGame<GUIDE_STEP_RECORD>("id").unanswered(),
    toGame<MSG_EVERYDAY_GETREWARDS>("id").once().answered(),
    toGame<MSG_EVERYDAY_TASKINIT>().answered(),
    toGame<MSG_SKIP_GUIDE>().unanswered(),
    toGame<TASK_COMPLETE>("taskDefId").once().answered(),
    toGame<UPLOAD_GUIDE_INDEX>("guideIndex").unanswered(),
    pushed<ACHIEVEMENT_SHOWTIPS>(),
    pushed<TASKVIEW_ALLREWARDS>(),
    pushed<TASK_BUTTON_STATUS>(),
    pushed<TASK_LIST>(),
    pushed<TASK_UPDATE>(),

    // Account
    toGame<INVITE_CODE_EXCHANGE>("code:text").once().answered(),
    toGame<LORD_RENAME>("name:text").once().answered(),
    toGame<MSG_LOARDCHANGE_ICON>("defId").once().answered(),
    toGame<MSG_QQ_PACKAGE>().answered(),
    toGame<MSG_QQ_UNBIND_ACTION>().unanswered(),
    toGame<NOTIFICATION_STATES>("notificationPushState:text").once().answered(),

    // Cross-server war
    toGame<ACTIVITY_CROSS_APPLY_AUTH>().answered(),
    toGame<CROSS_SEVER_FIGHT_RECORD>().answered(),
    toMap<CROSS_SEVER_ONEXIT>().answered(),
    toGame<CROSS_SEVER_REWARD>("type stp").answered(),
    toMap<CROSS_SEVER_SCORE_RANK>("typeId").answered(),
    toMap<MAP_MARK_KING>("x y").once().answered(),
    toCross<MSG_CROSS_PLAYER_AUTH>("uid time sid token:text").answeredBy({MSG_CROSS_PLAYER_INIT_RE}),
    toCross<MSG_CROSS_PLAYER_ENTRY>().answered(),
    pushed<CROSS_SEVER_PROMOTION_LIST>(),
    pushed<CROSS_SEVER_STATUS>(),
    pushed<CROSS_THRONE_END>(),
    pushed<CROSS_THRONE_OCCUPY>(),
    pushed<MSG_CROSS_PLAYER_INIT_RE>(),
    pushed<ROLE_PROPERTY_UPDATE_SERVER>(),

    // Ocean war
    toGame<MSG_CANCEL_SIGNUP>("uid").once().unanswered(),
    toGame<MSG_OCEANVIEW_SIGNUPINIT>("style").answeredBy({MSG_OCEANVIEW_SIGNUPINIT, MSG_OCEAN_WAR_INFO}),
    toGame<MSG_OCEANWAR_JOINUS>("type").once().answered(),
    toGame<MSG_OCEAN_POINT_PROTECT_TIME>("stonId").answered(),
    toGame<MSG_OCEAN_WAR_FORCE_MEMBER_RANK>().answered(),
    toGame<MSG_OCEAN_WAR_FORCE_RANK>().answered(),
    toMap<MSG_OCEAN_WAR_GOING>("ncId x y status armyList:list servantIds?:text")
        .once()
        .answeredBy({MSG_OCEAN_WAR_GOING, MSG_OCEAN_WAR_ADD_LINE}),
    toGame<MSG_OCEAN_WAR_RETURN_SPEED_UP>("armyUid id").once().answered(),
    toGame<MSG_OCEAN_WAR_SPEED_UP>("armyUid id").once().answered(),
    toGame<MSG_OCEAN_WAR_UPDATE_LINE_OTHER>("ncId lineId x y status")
        .once()
        .answeredBy({MSG_OCEAN_WAR_UPDATE_LINE}),
    toGame<MSG_SIGNUP_DETAILS>().answered(),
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
    toGame<MSG_DOCK_INIT>("bid").answered(),
    toGame<MSG_INIT_REPAIR_SHIP>("sid?").answered(),
    toGame<MSG_REPAIR_START>("bid sid quick")
        .once()
        .answeredBy({MSG_REPAIR_START, MSG_REPAIR_END, MSG_REPAIR_END_QUICK}),
    toGame<MSG_SHIP_START>("bid sid quick").once().answeredBy({MSG_SHIP_START, MSG_SHIP_END}),
    pushed<MSG_REPAIR_END>(),
    pushed<MSG_REPAIR_END_QUICK>(),
    pushed<MSG_SHIP_END>(),

    // City-states
    toGame<CITYSTATE_BLACKLIST>().answered(),
    toGame<CITYSTATE_BLACKSHOPBUY>("defId").once().answered(),
    toGame<CITYSTATE_BLACKSHOPRFALSH>().once().answered(),
    toGame<CITYSTATE_SHOPINIT>("cityX cityY").answered(),
    toGame<CITYSTATE_SHOPLIST>("shopId").answered(),
    toMap<MSG_CITY_TRADING>("defId").answered(),
    toGame<MSG_GET_TRADING_RES>().once().answered(),
    toGame<MSG_TRADE_REFALSH>().once().answered(),
    toMap<MSG_TRADING_BACK>().once().unanswered(),
    toGame<MSG_TRADING_EXCHANGE>("defId selfNum:any selfType targetType num")
        .once()
        .answeredBy({MSG_TRADING_EXCHANGE, WORLD_ARMY_DP}),
    toGame<MSG_UNION_CITY_TRADE_INIT>().answered(),
    toGame<MSG_UNION_CITY_TRADE_NUM_ADD>().once().answered(),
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
