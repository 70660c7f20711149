// The realm's day. At its end daily limits and stocks begin anew.
#pragma once

#include "realm/player.hpp"

namespace realm {

[[nodiscard]] constexpr std::int64_t dayOf(Millis time)
{
    return time / 24h;
}
[[nodiscard]] inline Millis untilTomorrow(const Player& player)
{
    return 24h - player.now() % 24h;
}

} // namespace realm
