// The `typeId` of a ranking.
#pragma once

namespace rankView {

enum Kind : int
{
    PERSONAL = 1,
    ALLIANCE = 2,
    PLUNDER = 3,
    PVPSCORE = 4,
    // Of activities.
    CITY_LEVEL = 25,
    INVADE_SCORE = 26,
    PROMITION_SINGLE = 27,
    PROMITION_TOTAL = 28,
    PROMITION_HISTORY = 29
};

} // namespace rankView
