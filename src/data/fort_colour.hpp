// The colour that an alliance has on the maps of forts, as the server numbers it. kit/colours.hpp paints it.
#pragma once

enum FortColour : int
{
    ALLOCCFORT_BLUE = 1,
    ALLOCCFORT_RED = 2,
    ALLOCCFORT_CYAN = 3,
    ALLOCCFORT_PURPLE = 4,
    ALLOCCFORT_YELLOW = 5,
    ALLOCCFORT_ORANGER = 6,
    ALLOCCFORT_GREEN = 7,
    ALLOCCFORT_PIKE = 8,
    ALLOCCFORT_GARY = 9,
    ALLOCCFORT_LIGHTBLUE = 10,
    ALLOCCFORT_DRAKGREEN = 11,
    ALLOCCFORT_BROWN = 12
};
