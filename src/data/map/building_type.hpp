// A base tile counts as its building, for whoever asks what stands there and not which of its tiles this is.
#pragma once

#include "data/map/point_types.hpp"

[[nodiscard]] constexpr PointType buildingType(PointType tile)
{
    switch (tile) {
    case POINT_CBASE:
        return POINT_CITY;
    case POINT_FBASE:
        return POINT_FORT;
    case POINT_TBASE:
        return POINT_THRONE;
    case POINT_UNIONCITY_BASE:
        return POINT_UNIONCITY;
    case POINT_STORY_UNIONCITY_BASE:
        return POINT_STORY_UNIONCITY;
    default:
        return tile;
    }
}
