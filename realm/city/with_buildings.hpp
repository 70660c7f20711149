// A hook for what a client hears together with its buildings: further members of CITY_BUILDING_INIT.
#pragma once

#include "realm/player.hpp"

namespace realm {

struct WithBuildings
{
    void (*tell)(const Player&, JsonWriter& content);
};

} // namespace realm
