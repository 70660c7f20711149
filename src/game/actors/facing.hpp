// Eight ways to look, from five drawings of every movement: those to the right are the left ones mirrored.
#pragma once

#include "engine/base/geometry.hpp"

#include <optional>

enum Facing : int
{
    DIR_BOTTOM = 1,
    DIR_LEFT_BOTTOM,
    DIR_LEFT,
    DIR_LEFT_TOP,
    DIR_TOP,
    DIR_RIGHT_TOP,
    DIR_RIGHT,
    DIR_RIGHT_BOTTOM
};

[[nodiscard]] constexpr bool isMirrored(Facing facing)
{
    return facing > DIR_TOP;
}
// The digit at the end of a movement's name: "move3".
[[nodiscard]] constexpr int drawingOf(Facing facing)
{
    return isMirrored(facing) ? 10 - facing : facing;
}

// Nothing for two equal points.
[[nodiscard]] std::optional<Facing> getDirPTP(Vec2 from, Vec2 to);
