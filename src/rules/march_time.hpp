// How far and how long a march is. It goes straight, whatever lies between.
#pragma once

#include "engine/base/clock.hpp"
#include "net/ids.hpp"

#include <cmath>

// In tiles.
[[nodiscard]] inline double getMarchDis(Tile from, Tile to)
{
    return std::hypot(to.x - from.x, to.y - from.y);
}

// `speed` is that of the slowest soldiers, and above 0.
[[nodiscard]] inline Seconds getMarchTimeTwoPoint(Tile from, Tile to, double speed)
{
    constexpr Seconds A_TILE_AT_SPEED_1 = 48s;
    return A_TILE_AT_SPEED_1 * getMarchDis(from, to) / speed;
}
