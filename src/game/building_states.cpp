#include "game/building_states.hpp"

#include "data/texts.hpp"

using enum BuildingState;

std::string_view nameOf(BuildingState state, std::string_view type)
{
    switch (state) {
    case BUILDINGSTATE_BUILD:
        return "BUILDING_BUILD"_key;
    case BUILDINGSTATE_LEVEUP:
        return "BUILD_UPGRADE"_key;
    case BUILDINGSTATE_CHANGE:
        return "BUILD_CONVERT"_key;
    case BUILDINGSTATE_WORK_TRAIN:
        return "BUILD_TRAIN"_key;
    case BUILDINGSTATE_WORK_STUDY:
        return "BUILD_STUDY"_key;
    case BUILDINGSTATE_WORK_PRODUCE:
        return "BUILD_AMKE"_key;
    case BUILDINGSTATE_WORK_TREAT:
        return type == BUILDING_TYPE_DOCK ? "SHIP_TEXT_REPAIR_TITLE"_key : "BUILD_TREADT"_key;
    default:
        return "BUILD_NARMOL"_key;
    }
}
