// The end of the realm's day, at which daily limits and stocks begin anew.
#pragma once

#include "realm/player.hpp"

namespace realm {

[[nodiscard]] inline Millis untilTomorrow(const Player& player)
{
    return 24h - player.now() % 24h;
}

} // namespace realm
