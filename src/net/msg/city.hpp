// The player's own city: buildings, workers, harvest, tax, protection, boosts.
#pragma once

#include "net/request.hpp"

namespace msg {

inline Request buildingStruct(int shopId, int index, int farmer, bool quick = false, int queue = 1)
{
    return Request(CITY_BUILDING_STRUCT)
        .with("shopId", shopId)
        .with("index", index)
        .with("farmer", farmer)
        .with("quick", int(quick))
        .with("isFirst", queue);
}
inline Request buildingUpLevel(int index, int farmer, bool quick = false)
{
    return Request(CITY_BUILDING_UPLEVEL)
        .with("index", index)
        .with("farmer", farmer)
        .with("quick", int(quick));
}
inline Request getResource(int index) { return Request(CITY_GET_RESOURCE).with("index", index); }
inline Request getnewResource(int index) { return Request(GET_NEWCOACHRES).with("index", index); }
inline Request randResource(int place) { return Request(CITY_RAND_RESOURCE).with("place", place); }
inline Request getRandResource(int place) { return Request(CITY_RAND_RESOURCE_GET).with("place", place); }
inline Request buildQuickGem(int bid) { return Request(CITY_QUICK_GEM).with("bid", bid); }
inline Request buildQuickFree(int bid) { return Request(CITY_QUICK_FREE).with("bid", bid); }
inline Request buildQuickItem(int bid, int itemId, int count)
{
    return Request(CITY_QUICK_ITEM).with("bid", bid).with("itemUid", itemId).with("itemNum", count);
}
inline Request buildingCancel(int bid) { return Request(CITY_BUILDING_CANCEL).with("bid", bid); }
inline Request resourceBuildingInfo(int index) { return Request(CITY_RESOURCE_INFO).with("bindex", index); }
inline Request newresourceBuildingInfo(int index) { return Request(NEWCOACHRES_INFO).with("bindex", index); }
inline Request taxInfo() { return Request(CITY_TAX_INFO); }
inline Request taxGet(bool paid, int itemId)
{
    return Request(CITY_TAX_GET).with("useGem", int(paid)).with("itemId", itemId);
}
inline Request changeWonder(int farmer, bool quick, int index, int defId)
{
    return Request(WONDER_CHANGE)
        .with("farmer", farmer)
        .with("quick", int(quick))
        .with("index", index)
        .with("defid", defId);
}
inline Request activeSecondBuildingQueue(int lineId)
{
    return Request(ACTIVE_SECOND_BUILDING_QUEUE).with("lineId", lineId);
}
inline Request buildingQueueAssignBuilder(int lineId, int farmer)
{
    return Request(BUILDING_QUEUE_ASSIGN_BUILDER).with("lineId", lineId).with("famer", farmer);
}
inline Request taxfreeTimes() { return Request(NEWCOACH_FREEINFO); }
inline Request goldTradeinit() { return Request(GOLD_TRADE_INIT); }
inline Request goldTradeBuy(int itemId) { return Request(GOLD_TRADE_BUY).with("itemId", itemId); }
inline Request RoleProtected() { return Request(ROLE_PROTECTED); }
inline Request RoleCleanProtectedCountdonw() { return Request(ROLE_CLEAN_PROTECTED_COUNTDONW); }
inline Request RoleCancelProtected() { return Request(ROLE_CANCEL_PROTECTED); }
inline Request RoleProtectedInfo() { return Request(ROLE_PROTECTED_INFO); }
inline Request cancalprotectstate() { return Request(CANCALPROTECTSTATE); }
inline Request BuffInit() { return Request(BUFF_INIT); }
inline Request resbuildbuffbuy(int index, int saleId, std::optional<int> buffListId = {})
{
    return Request(RES_BUILD_BUFF_BUY)
        .with("index", index)
        .with("saleId", saleId)
        .with("isBuffListOpenBuy", oneIf(buffListId.has_value()))
        .with("buffListOpenBuyId", buffListId);
}
inline Request allianceWholeBuff(int tab) { return Request(ALLIANCEWHOLEBUFF).with("type", tab); }
inline Request allianceWholeInfodata(int id) { return Request(ALLIANCEWHOLEINFODATA).with("id", id); }
inline Request allianceWholeInfoActive(int id) { return Request(ALLIANCEWHOLEINFO_ACTIVE).with("id", id); }
inline Request allianceSendDebuffItem() { return Request(ALLIANCE_DEBUFFITEM); }

// `build` 0: working staff, not builders.
inline Request allotMsg(int bid, int workers)
{
    const JsonWriter change = JsonWriter().member("bid", bid).member("num", workers).member("build", 0);
    return Request(CITY_BUILDING_FARMERCHANGE).with("blist", std::vector{change});
}

struct Land
{
    int x = 0;
    int y = 0;
};

inline Request coachturnoff(const std::vector<Land>& lands, int box, bool state)
{
    std::vector<JsonWriter> list;
    for (const Land& land : lands)
        list.push_back(JsonWriter().member("x", land.x).member("y", land.y));
    return Request(COACHTURNOFF).with("landDatas", list).with("box", box).with("state", int(state));
}

} // namespace msg
