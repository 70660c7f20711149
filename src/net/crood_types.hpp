// What GET_CROOD can look for, and what its `param` is then.
#pragma once

enum CroodType : int
{
    CROOD_DIG_SITE = 1, // an item that lies there
    CROOD_EVENT = 3,    // a MapEventType, or 0 for any carriage
    CROOD_PLAYER = 4,
    CROOD_ANY_EVENT = 5,
    CROOD_OWN_FORT = 6
};

enum CroodState : int
{
    CROOD_LACKS_TOOL = -1,
    CROOD_NOWHERE = 0,
    CROOD_FOUND = 1
};
