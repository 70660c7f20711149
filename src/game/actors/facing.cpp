#include "game/actors/facing.hpp"

#include <numbers>

std::optional<Facing> getDirPTP(Vec2 from, Vec2 to)
{
    const float length = distance(from, to);
    if (length == 0)
        return std::nullopt;
    // Whole degrees: 0 straight to the left, 90 straight up or down, 180 straight to the right.
    const float cosine = std::clamp((from.x - to.x) / length, -1.f, 1.f);
    const int angle = int(std::acos(cosine) * 180 / std::numbers::pi_v<float>);
    const bool higher = from.y < to.y;
    if (angle <= 15)
        return DIR_LEFT;
    if (angle <= 75)
        return higher ? DIR_LEFT_TOP : DIR_LEFT_BOTTOM;
    if (angle <= 105)
        return higher ? DIR_TOP : DIR_BOTTOM;
    if (angle <= 165)
        return higher ? DIR_RIGHT_TOP : DIR_RIGHT_BOTTOM;
    return DIR_RIGHT;
}
