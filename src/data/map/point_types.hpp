// What stands on a tile of a world map and whose it is, as the servers number it.
#pragma once

// A building of several tiles has its own type on one of them, and a base type on the others.
enum PointType : int
{
    POINT_NONE = -1,  // no record: bare terrain
    POINT_NORMAL = 0, // held land, an event, a boss
    POINT_CITY = 100, // 2 x 2, of which this is the front tile
    POINT_POST = 101,
    POINT_CBASE = 102,
    POINT_FORT = 103, // the middle of 3 x 3
    POINT_FBASE = 104,
    POINT_THRONE = 106, // the middle of 5 x 5
    POINT_TBASE = 107,
    POINT_STRONG_HOLD = 110,
    POINT_UNIONCITY = 111, // a city-state: like a city
    POINT_UNIONCITY_BASE = 112,
    POINT_HERO_TASK_SET = 113,
    POINT_STORY_UNIONCITY = 200,
    POINT_STORY_UNIONCITY_BASE = 201,
    POINT_KING_MARK = 999 // only bookmarks have it
};

// As the player who looks at it sees it.
enum OccState : int
{
    OCC_STATE_NONE = 0,
    OCC_STATE_HOSTILE = 1,
    OCC_STATE_OWN = 2,
    OCC_STATE_OWN_OFF = 3, // cut off from the rest of his land
    OCC_STATE_ALLIED = 4,
    OCC_STATE_CAPTIVE_ALLYED = 5,        // of an ally who has fallen
    OCC_STATE_CAPTIVE = 6,               // of a lord who has fallen to the player's side
    OCC_STATE_CAPTIVE_MATSTER_FAMILY = 7 // of a fallen lord, as his captor's alliance sees it
};

enum LandStatus : int // `pstatus`
{
    LAND_PLAIN = 0,
    LAND_GIVEN_UP = 1,
    LAND_PROTECTED = 2
};

enum MiniMapTag : int // the third value of an entry of `mini`
{
    MINE_TAG = 1,
    FAMILY_TAG = 2,
    ENEMY_TAG = 3,
    FORTRESS_TAG = 4,
    CAPTIVE_TAG = 5,
    UNIONCITY_TAG = 6,
    TASK_SET_TAG = 7,
    THRONE_TAG = 8
};
