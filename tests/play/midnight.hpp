// For tests of what changes with the server's day.
#pragma once

#include "tests/play/game.hpp"

// Twenty seconds before midnight.
inline void skipToLateEvening(Game& game)
{
    constexpr std::chrono::seconds LEFT = 20s;
    const Millis untilMidnight = 24h - game.session().serverClock.now() % 24h;
    game.setUp(concat("skip ", std::chrono::floor<std::chrono::seconds>(untilMidnight - LEFT).count(), "s"));
}
