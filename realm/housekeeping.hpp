// What is long past is forgotten, so that a save doesn't grow for ever.
#pragma once

#include "realm/player.hpp"

namespace realm {

// Nothing asks for what is older.
inline constexpr Millis REMEMBERED_FOR = 60 * 24h;

// A hook: at each start, and each night.
struct Forgets
{
    void (*old)(World&);
};

} // namespace realm
