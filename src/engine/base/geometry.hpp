// Points, sizes, rectangles and transforms. The y axis points up, as on paper; (0, 0) is the lower left.
#pragma once

#include <algorithm>
#include <cmath>

struct Vec2
{
    float x = 0;
    float y = 0;

    constexpr Vec2& operator+=(Vec2 o) { return *this = {x + o.x, y + o.y}; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = {x - o.x, y - o.y}; }
    friend constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
    friend constexpr Vec2 operator-(Vec2 a) { return {-a.x, -a.y}; }
    friend constexpr Vec2 operator*(Vec2 a, float k) { return {a.x * k, a.y * k}; }
    friend constexpr Vec2 operator/(Vec2 a, float k) { return {a.x / k, a.y / k}; }
    friend constexpr bool operator==(Vec2 a, Vec2 b) = default;

    [[nodiscard]] float length() const { return std::hypot(x, y); }
};

[[nodiscard]] inline float distance(Vec2 a, Vec2 b)
{
    return (b - a).length();
}
// Goes straight from `a` at t = 0 to `b` at t = 1: from 10 to 20 at 0.25 it is 12.5. `t` isn't
// limited, so values outside that range run on past the ends.
[[nodiscard]] constexpr Vec2 mix(Vec2 a, Vec2 b, float t)
{
    return a + (b - a) * t;
}

struct Size
{
    float width = 0;
    float height = 0;

    friend constexpr Size operator*(Size s, float k) { return {s.width * k, s.height * k}; }
    friend constexpr bool operator==(Size a, Size b) = default;
};

struct Rect
{
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;

    [[nodiscard]] constexpr float right() const { return x + width; }
    [[nodiscard]] constexpr float top() const { return y + height; }
    [[nodiscard]] constexpr Vec2 origin() const { return {x, y}; }
    [[nodiscard]] constexpr Vec2 centre() const { return {x + width / 2, y + height / 2}; }
    [[nodiscard]] constexpr Size size() const { return {width, height}; }
    // A negative width or height counts as empty too.
    [[nodiscard]] constexpr bool empty() const { return width <= 0 || height <= 0; }

    // The edges belong to the rectangle.
    [[nodiscard]] constexpr bool contains(Vec2 p) const
    {
        return p.x >= x && p.x <= right() && p.y >= y && p.y <= top();
    }
    // Strict, unlike contains(): rectangles that only share an edge, such as x from 0 to 10 and
    // from 10 to 20, don't overlap.
    [[nodiscard]] constexpr bool overlaps(const Rect& o) const
    {
        return x < o.right() && o.x < right() && y < o.top() && o.y < top();
    }
    [[nodiscard]] constexpr Rect intersection(const Rect& o) const
    {
        const float left = std::max(x, o.x);
        const float bottom = std::max(y, o.y);
        // Rectangles that lie apart would give a negative extent: for 0 to 10 and 15 to 20 it is
        // 10 - 15 = -5. It becomes 0, so that empty() holds for the result.
        return {left, bottom, std::max(0.f, std::min(right(), o.right()) - left),
                std::max(0.f, std::min(top(), o.top()) - bottom)};
    }
    friend constexpr bool operator==(const Rect& a, const Rect& b) = default;
};

// x' = a x + c y + tx,  y' = b x + d y + ty
struct Transform
{
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    [[nodiscard]] constexpr Vec2 operator()(Vec2 p) const
    {
        return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty};
    }
    // First `inner`, then this one.
    [[nodiscard]] constexpr Transform operator*(const Transform& inner) const
    {
        // The shift of `inner` passes through this one's factors before its own is added: doubling
        // after a shift by 5 shifts by 2 * 5 = 10. Swapping the two gives another transform.
        return {a * inner.a + c * inner.b,        b * inner.a + d * inner.b,
                a * inner.c + c * inner.d,        b * inner.c + d * inner.d,
                a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
    }
    // The factor by which areas grow; negative where the transform mirrors, 0 where it flattens.
    [[nodiscard]] constexpr float determinant() const { return a * d - b * c; }
    // A transform that flattens to a line has no inverse; it gives back the identity.
    [[nodiscard]] constexpr Transform inverse() const
    {
        const float det = determinant();
        // Compared exactly, so that a tiny scale still gets its inverse: 0.001 both ways has a
        // determinant of about 0.000001 and inverts to about 1000.
        if (det == 0)
            return {};
        // Doubling with tx = 10 has the determinant 4 and gives the factor 2 / 4 = 0.5 and the
        // shift -2 * 10 / 4 = -5; so 1 goes to 12 and back to 1.
        return {d / det, -b / det, -c / det, a / det, (c * ty - d * tx) / det, (b * tx - a * ty) / det};
    }
    // The smallest upright rectangle around the transformed one.
    [[nodiscard]] Rect bounds(const Rect& r) const
    {
        // The centre stays the centre, and each side adds its absolute share to the half extents,
        // so the four corners needn't be compared. A quarter turn (a = 0, b = 1, c = -1, d = 0)
        // makes 4 by 2 into 2 by 4.
        const Vec2 middle = (*this)(r.centre());
        const float halfWidth = (std::abs(a) * r.width + std::abs(c) * r.height) / 2;
        const float halfHeight = (std::abs(b) * r.width + std::abs(d) * r.height) / 2;
        return {middle.x - halfWidth, middle.y - halfHeight, 2 * halfWidth, 2 * halfHeight};
    }
    friend constexpr bool operator==(const Transform& a, const Transform& b) = default;
};
