#include "city/buildings/kinds.hpp"

#include "game/sound.hpp"

#include <algorithm>

using enum BuildingState;

std::string_view soundOf(std::string_view type, BuildingState state)
{
    static constexpr std::pair<std::string_view, std::string_view> SOUNDS[] = {
        {BUILDING_TYPE_CENTER, MUSIC_EFFECT_CITY_CENTER},
        {BUILDING_TYPE_HOUSE, MUSIC_EFFECT_CITY_HOUSE},
        {BUILDING_TYPE_DOOR, MUSIC_EFFECT_CITY_DOOR},
        {BUILDING_TYPE_TOWER, MUSIC_EFFECT_CITY_TOWER},
        {BUILDING_TYPE_BARRACK, MUSIC_EFFECT_CITY_BARRACK},
        {BUILDING_TYPE_RANGE, MUSIC_EFFECT_CITY_RANGE},
        {BUILDING_TYPE_HORSE, MUSIC_EFFECT_CITY_HORSE},
        {BUILDING_TYPE_SIEGE, MUSIC_EFFECT_CITY_SIGIE},
        {BUILDING_TYPE_ABBEY, MUSIC_EFFECT_CITY_ABBEY},
        {BUILDING_TYPE_CASTLE, MUSIC_EFFECT_CITY_CASTLE},
        {BUILDING_TYPE_COLLEGE, MUSIC_EFFECT_CITY_COLLEGE},
        {BUILDING_TYPE_FOOD, MUSIC_EFFECT_CITY_FOOD},
        {BUILDING_TYPE_LUMBER, MUSIC_EFFECT_CITY_LUMBER},
        {BUILDING_TYPE_MARKET, MUSIC_EFFECT_CITY_MARKET},
        {BUILDING_TYPE_WONDER, MUSIC_EFFECT_CITY_WONDER},
        {BUILDING_TYPE_STONE, MUSIC_EFFECT_CITY_STONE},
        {BUILDING_TYPE_BLACKSMITH, MUSIC_EFFECT_CITY_BLACKSMIT},
    };
    switch (state) {
    case BUILDINGSTATE_BUILD:
        return MUSIC_EFFECT_CITY_BUILF_TRAIN;
    case BUILDINGSTATE_LEVEUP:
    case BUILDINGSTATE_CHANGE:
        return MUSIC_EFFECT_CITY_BUILD_UPGRADE;
    case BUILDINGSTATE_WORK_STUDY:
        return MUSIC_EFFECT_CITY_BUILD_STUDY;
    default:
        const auto sound = std::ranges::find(SOUNDS, type, [](const auto& entry) { return entry.first; });
        return sound == std::end(SOUNDS) ? "" : sound->second;
    }
}

std::string_view iconOf(BuildingState state, std::string_view type)
{
    const bool dock = type == BUILDING_TYPE_DOCK;
    switch (state) {
    case BUILDINGSTATE_BUILD:
    case BUILDINGSTATE_CHANGE:
        return "icon/build";
    case BUILDINGSTATE_LEVEUP:
        return "icon/upgrade";
    case BUILDINGSTATE_WORK_STUDY:
        return dock ? "icon/option-refit" : "icon/option-research";
    case BUILDINGSTATE_WORK_TREAT:
        return dock ? "icon/option-repair" : "icon/option-heal";
    case BUILDINGSTATE_WORK_PRODUCE:
        return dock ? "icon/option-ship" : "icon/option-trap";
    default:
        return "icon/option-train";
    }
}
