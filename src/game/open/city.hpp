// Ways into the lord's city.
#pragma once

#include "kit/opener.hpp"

enum class CityEntry
{
    First,    // after signing in: all has to be loaded
    Return,   // from another scene
    Reconnect // signed in again after a lost connection
};
inline constinit Opener<CityEntry> enterCity;
