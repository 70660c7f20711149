// The world map: views, lands, strongholds, city moves and searches.
#pragma once

#include "net/codes.hpp"
#include "net/request.hpp"

namespace msg {

inline Request worldMapView(Tile tile, bool refresh = true)
{
    return Request(WORLD_MAP_VIEW).with("opt", int(refresh)).at(tile);
}
inline Request dropPoint(Tile tile) { return Request(WORLD_MAP_DROP_POINT).at(tile); }
inline Request cancelDropPoint(Tile tile) { return Request(WORLD_MAP_DROP_POINT_CANCEL).at(tile); }
inline Request giveupNow(Tile tile) { return Request(GIVEUP_LANDNOW).at(tile); }
inline Request moveCity(Tile tile) { return Request(WORLD_MAP_MOVE_CITY).at(tile); }
inline Request randPlaceMoveCity(StackId itemUid)
{
    return Request(RAND_PLACE_MOVECITY).with("itemUid", itemUid);
}
inline Request msgCitymovehigh(Tile tile, StackId itemUid)
{
    return Request(MSG_CITYMOVE_HIGH).at(tile).with("itemUid", itemUid);
}
inline Request roleLandInfo() { return Request(ROLE_MAP_LAND_INFO); }
inline Request randlandInfo() { return Request(RAND_LANDINFO); }
inline Request buildBastion(Tile tile, std::string_view name, bool quick = false)
{
    return Request(WORLD_STRONG_HOLD_STRUCT).at(tile).with("name", name).with("quick", oneIf(quick));
}
inline Request levelUpBastion(Tile tile, bool quick = false)
{
    return Request(WORLD_STRONG_HOLD_UPlEVEL).at(tile).with("quick", oneIf(quick));
}
inline Request levelUpSpeedUp(Tile tile) { return Request(WORLD_STRONG_HOLD_SPEEDUP).at(tile); }
inline Request cancelUpSpeedUp(Tile tile) { return Request(WORLD_STRONG_HOLD_CANCELUP).at(tile); }
inline Request worldSearchInfo() { return Request(WORLD_USER_SEARCH_INFO); }
inline Request worldSearchList(int eventType, int level, bool paid)
{
    return Request(WORLD_USER_SEARCH).with("type", eventType).with("lv", level).with("useGem", int(paid));
}
inline Request getCrood(int type, int param, std::optional<std::string_view> taskType = {})
{
    return Request(GET_CROOD).with("type", type).with("param", param).with("extraParam", taskType);
}
inline Request alliancePeoplemove(Tile tile) { return Request(ALLIANCE_PEOPLEMOVE).at(tile); }
inline Request allianceSendMoveCity() { return Request(ALLIANCE_SENDMOVECITY); }

} // namespace msg
