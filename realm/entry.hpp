// The way into the city.
#pragma once

#include "realm/player.hpp"

namespace realm {

// Before the lists, for a client that has just come and knows nothing. One that stays hears them without
// this, after skipped time.
struct Enters
{
    void (*forget)(Player&);
};

// What all features `tell`.
void tellLists(Player& player);

} // namespace realm
