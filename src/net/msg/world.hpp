// The world map: views, lands, strongholds, city moves and searches.
#pragma once

#include "net/request.hpp"

namespace msg {

inline Request worldMapView(int x, int y, bool refresh = true)
{
    return Request(WORLD_MAP_VIEW).with("opt", int(refresh)).with("x", x).with("y", y);
}
inline Request dropPoint(int x, int y) { return Request(WORLD_MAP_DROP_POINT).with("x", x).with("y", y); }
inline Request cancelDropPoint(int x, int y)
{
    return Request(WORLD_MAP_DROP_POINT_CANCEL).with("x", x).with("y", y);
}
inline Request giveupNow(int x, int y) { return Request(GIVEUP_LANDNOW).with("x", x).with("y", y); }
inline Request moveCity(int x, int y) { return Request(WORLD_MAP_MOVE_CITY).with("x", x).with("y", y); }
inline Request randPlaceMoveCity(std::int64_t itemUid)
{
    return Request(RAND_PLACE_MOVECITY).with("itemUid", itemUid);
}
inline Request msgCitymovehigh(int x, int y, std::int64_t itemUid)
{
    return Request(MSG_CITYMOVE_HIGH).with("x", x).with("y", y).with("itemUid", itemUid);
}
inline Request roleLandInfo() { return Request(ROLE_MAP_LAND_INFO); }
inline Request randlandInfo() { return Request(RAND_LANDINFO); }
inline Request buildBastion(int x, int y, std::string_view name, bool quick = false)
{
    return Request(WORLD_STRONG_HOLD_STRUCT)
        .with("x", x)
        .with("y", y)
        .with("name", name)
        .with("quick", oneIf(quick));
}
inline Request levelUpBastion(int x, int y, bool quick = false)
{
    return Request(WORLD_STRONG_HOLD_UPlEVEL).with("x", x).with("y", y).with("quick", oneIf(quick));
}
inline Request levelUpSpeedUp(int x, int y)
{
    return Request(WORLD_STRONG_HOLD_SPEEDUP).with("x", x).with("y", y);
}
inline Request cancelUpSpeedUp(int x, int y)
{
    return Request(WORLD_STRONG_HOLD_CANCELUP).with("x", x).with("y", y);
}
inline Request worldSearchInfo() { return Request(WORLD_USER_SEARCH_INFO); }
inline Request worldSearchList(int eventType, int level, bool paid)
{
    return Request(WORLD_USER_SEARCH).with("type", eventType).with("lv", level).with("useGem", int(paid));
}
inline Request getCrood(int type, int param, std::optional<int> taskType = {})
{
    return Request(GET_CROOD).with("type", type).with("param", param).with("extraParam", taskType);
}
inline Request alliancePeoplemove(int x, int y)
{
    return Request(ALLIANCE_PEOPLEMOVE).with("x", x).with("y", y);
}
inline Request allianceSendMoveCity() { return Request(ALLIANCE_SENDMOVECITY); }

} // namespace msg
