#include "game/map_pictures.hpp"

#include "data/config/buildings.hpp"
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

static std::string_view peopleOf(const BuildingRow& centre)
{
    constexpr std::string_view PEOPLES[]{"north", "west", "desert", "east", "frontier"};
    return PEOPLES[std::clamp<std::int64_t>(centre.countryId.number(), 1, std::ssize(PEOPLES)) - 1];
}

std::string getPostIcon(const BuildingRow& centre)
{
    return concat("map/post-", peopleOf(centre));
}

std::string getCityIcon(const BuildingRow& centre)
{
    return concat("map/city-", peopleOf(centre), '-', std::clamp(centre.era, 1, 3));
}

std::string getFortIcon(const FortRow& row)
{
    const std::string fort = concat("map/fort-", row.icon);
    return textures().has(fort) ? fort : "map/fort-1";
}
