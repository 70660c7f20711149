// The player's own city: buildings, workers, harvest, tax, protection, boosts.
#pragma once

#include "net/codes.hpp"
#include "net/request.hpp"

using BuildingShopId = Id<struct BuildingShopRow>;
namespace thing {
struct Crew;
} // namespace thing
using CrewId = Id<thing::Crew>; // of builders: a building queue

namespace msg {

inline Request buildingStruct(BuildingShopId shopId, PlotId index, int farmer, bool quick = false,
                              int queue = 1)
{
    return Request(CITY_BUILDING_STRUCT)
        .with("shopId", shopId)
        .with("index", index)
        .with("farmer", farmer)
        .with("quick", int(quick))
        .with("isFirst", queue);
}
inline Request buildingUpLevel(PlotId index, int farmer, bool quick = false)
{
    return Request(CITY_BUILDING_UPLEVEL)
        .with("index", index)
        .with("farmer", farmer)
        .with("quick", int(quick));
}
inline Request getResource(PlotId index) { return Request(CITY_GET_RESOURCE).with("index", index); }
inline Request getnewResource(PlotId index) { return Request(GET_NEWCOACHRES).with("index", index); }
inline Request randResource(PlotId place) { return Request(CITY_RAND_RESOURCE).with("place", place); }
inline Request getRandResource(PlotId place) { return Request(CITY_RAND_RESOURCE_GET).with("place", place); }
inline Request buildQuickGem(PlotId bid) { return Request(CITY_QUICK_GEM).with("bid", bid); }
inline Request buildQuickFree(PlotId bid) { return Request(CITY_QUICK_FREE).with("bid", bid); }
inline Request buildQuickItem(PlotId bid, ItemId itemId, int count)
{
    return Request(CITY_QUICK_ITEM).with("bid", bid).with("itemUid", itemId).with("itemNum", count);
}
inline Request buildingCancel(PlotId bid) { return Request(CITY_BUILDING_CANCEL).with("bid", bid); }
inline Request resourceBuildingInfo(PlotId index)
{
    return Request(CITY_RESOURCE_INFO).with("bindex", index);
}
inline Request newresourceBuildingInfo(PlotId index)
{
    return Request(NEWCOACHRES_INFO).with("bindex", index);
}
inline Request taxInfo() { return Request(CITY_TAX_INFO); }
inline Request taxGet(bool paid, ItemId itemId)
{
    return Request(CITY_TAX_GET).with("useGem", int(paid)).with("itemId", itemId);
}
inline Request changeWonder(int farmer, bool quick, PlotId index, BuildingId defId)
{
    return Request(WONDER_CHANGE)
        .with("farmer", farmer)
        .with("quick", int(quick))
        .with("index", index)
        .with("defid", defId);
}
inline Request activeSecondBuildingQueue(CrewId lineId)
{
    return Request(ACTIVE_SECOND_BUILDING_QUEUE).with("lineId", lineId);
}
inline Request buildingQueueAssignBuilder(CrewId lineId, int farmer)
{
    return Request(BUILDING_QUEUE_ASSIGN_BUILDER).with("lineId", lineId).with("famer", farmer);
}
inline Request taxfreeTimes() { return Request(NEWCOACH_FREEINFO); }
inline Request goldTradeinit() { return Request(GOLD_TRADE_INIT); }
inline Request goldTradeBuy(int offer) { return Request(GOLD_TRADE_BUY).with("itemId", offer); }
inline Request RoleProtected() { return Request(ROLE_PROTECTED); }
inline Request RoleCleanProtectedCountdonw() { return Request(ROLE_CLEAN_PROTECTED_COUNTDONW); }
inline Request RoleCancelProtected() { return Request(ROLE_CANCEL_PROTECTED); }
inline Request RoleProtectedInfo() { return Request(ROLE_PROTECTED_INFO); }
inline Request cancalprotectstate() { return Request(CANCALPROTECTSTATE); }
inline Request BuffInit() { return Request(BUFF_INIT); }
inline Request resbuildbuffbuy(PlotId index, BuffSaleId saleId, std::optional<BuffListId> buffListId = {})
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
inline Request allotMsg(PlotId bid, int workers)
{
    const JsonWriter change = JsonWriter().member("bid", bid).member("num", workers).member("build", 0);
    return Request(CITY_BUILDING_FARMERCHANGE).with("blist", std::vector{change});
}

inline Request coachturnoff(const std::vector<Tile>& lands, int box, bool state)
{
    std::vector<JsonWriter> list;
    for (const Tile land : lands)
        list.push_back(JsonWriter().member("x", land.x).member("y", land.y));
    return Request(COACHTURNOFF).with("landDatas", list).with("box", box).with("state", int(state));
}

} // namespace msg
