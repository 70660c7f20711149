#include "game/map_pictures.hpp"

#include "engine/base/text.hpp"
#include "engine/draw/textures.hpp"

std::string getMapRandEventIcon(const MapEventRow& row)
{
    constexpr std::string_view LOADS[]{"food", "wood", "stone", "gold"};
    if (row.isCarriage())
        return concat("map/caravan-", LOADS[std::max(0, row.type - EVENTSKIPLAYER_LIANGSHI)]);
    if (row.type == EVENTSKIPLAYER_LIUKOU)
        return row.color == 1 ? "map/bandits-1" : "map/bandits-2";
    return row.type == EVENTSKIPLAYER_BAOPXIANG ? "map/chest" : "map/lair-pumpkin";
}

std::string getBossIcon(const BossRow& row)
{
    const std::string lair = "map/lair-" + row.icon;
    return textures().has(lair) ? lair : "map/lair-ogre";
}
