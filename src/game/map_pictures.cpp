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
    return row.type == EVENTSKIPLAYER_JIERIMACHE ? "map/lair-pumpkin" : "map/chest";
}

CellFigure getBossFigure(const BossRow& row)
{
    constexpr std::pair<std::string_view, CellFigure> BEASTS[]{
        {"ogre", {"bubingboss", 2.3f}},     {"wolf", {"qibingboss", 2.2f}},
        {"spider", {"gongbingboss", 2.2f}}, {"goblins", {"paobingboss", 1.5f, {-72, -14}}},
        {"lion", {"nianshouBoss", 2.2f}},   {"ice", {"frostboss", 2.3f}},
        {"fire", {"drakeboss", 2.3f}},      {"storm", {"god_modal_4", 0.6f}},
        {"shadow", {"god_modal_9", 0.6f}}};
    for (const auto& [lair, figure] : BEASTS)
        if (lair == row.icon)
            return figure;
    return {};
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

std::string getCityStateIcon(const UnionCityRow& row)
{
    const std::string town = concat("event_building_", row.icon);
    return textures().has(town) ? town : "event_building_1";
}

std::string getHeroTaskIcon(const PveBuildRow& row)
{
    const std::string place = concat("event_building_", row.model);
    return textures().has(place) ? place : "event_building_2";
}
