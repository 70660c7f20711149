/*
 * Turns rectangles and lines into quads without a texture, tinted with the colour handed to paint
 * times the node's own.
 */
#include "engine/draw/shapes.hpp"

#include "engine/scene/canvas.hpp"

void ColourBox::paint(Canvas& canvas, const Transform& place, Colour colour) const
{
    canvas.quad(nullptr, place, bounds(), {}, colour * colour_);
}

void Lines::add(Vec2 from, Vec2 to)
{
    lines_.push_back({from, to});
    setSize({std::max({size().width, from.x, to.x}), std::max({size().height, from.y, to.y})});
}

void Lines::clear()
{
    lines_.clear();
    setSize({});
}

void Lines::paint(Canvas& canvas, const Transform& place, Colour colour) const
{
    for (const Line& line : lines_) {
        const Vec2 way = line.to - line.from;
        const float length = way.length();
        if (length <= 0)
            continue;
        const Vec2 along = way / length;
        // Lays the x axis along the line: from (1, 1) to (4, 5) the length is 5 and the axis (0.6,
        // 0.8).
        const Transform turned{along.x, along.y, -along.y, along.x, line.from.x, line.from.y};
        canvas.quad(nullptr, place * turned, {0, -thickness_ / 2, length, thickness_}, {}, colour * colour_);
    }
}
