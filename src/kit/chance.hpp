// Random numbers and places. They come from the source that the program was given, so a test can repeat them.
#pragma once

#include "engine/base/geometry.hpp"

#include <vector>

[[nodiscard]] int getRandom(int highest);              // from 1
[[nodiscard]] std::vector<int> randomArray(int count); // 1 to `count`, shuffled
// Of a list that isn't empty.
template<class List>
[[nodiscard]] const auto& oneOf(const List& list)
{
    return list[std::size_t(getRandom(int(list.size())) - 1)];
}

[[nodiscard]] Vec2 randInRect(Vec2 centre, Size size);
[[nodiscard]] Vec2 randInCircle(Vec2 centre, float radius);  // gathering towards the centre
[[nodiscard]] Vec2 randInCircle2(Vec2 centre, float radius); // on its edge

// Degrees from the right, against the clock.
[[nodiscard]] Vec2 circular(Vec2 centre, float radius, float degrees);
[[nodiscard]] Vec2 oval(Vec2 centre, Vec2 radii, float degrees);
[[nodiscard]] float getAngle(Vec2 from, Vec2 to);
// On the way from one point to another, `before` short of it.
[[nodiscard]] Vec2 getNewOriPoint(Vec2 from, Vec2 to, float before);
