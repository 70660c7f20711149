#include "kit/chance.hpp"

#include "model/session.hpp"

#include <algorithm>
#include <numbers>
#include <numeric>

namespace {

constexpr float DEGREE = std::numbers::pi_v<float> / 180;

float between(float low, float high)
{
    return std::uniform_real_distribution<float>(low, high)(session().device.random);
}

} // namespace

int getRandom(int highest)
{
    return std::uniform_int_distribution<int>(1, std::max(highest, 1))(session().device.random);
}

std::vector<int> randomArray(int count)
{
    std::vector<int> numbers(std::size_t(std::max(count, 0)));
    std::iota(numbers.begin(), numbers.end(), 1);
    std::ranges::shuffle(numbers, session().device.random);
    return numbers;
}

Vec2 randInRect(Vec2 centre, Size size)
{
    return centre + Vec2{between(-0.5f, 0.5f) * size.width, between(-0.5f, 0.5f) * size.height};
}

Vec2 randInCircle(Vec2 centre, float radius)
{
    return randInCircle2(centre, between(0, 1) * radius);
}
Vec2 randInCircle2(Vec2 centre, float radius)
{
    return circular(centre, radius, between(0, 360));
}

Vec2 circular(Vec2 centre, float radius, float degrees)
{
    return oval(centre, {radius, radius}, degrees);
}

Vec2 oval(Vec2 centre, Vec2 radii, float degrees)
{
    return centre + Vec2{radii.x * std::cos(degrees * DEGREE), radii.y * std::sin(degrees * DEGREE)};
}

float getAngle(Vec2 from, Vec2 to)
{
    return std::atan2(to.y - from.y, to.x - from.x) / DEGREE;
}

Vec2 getNewOriPoint(Vec2 from, Vec2 to, float before)
{
    return circular(from, distance(from, to) - before, getAngle(from, to));
}
