/*
 * Turns pictures into quads for the nodes that show them. A picture's own rectangle is laid over
 * the wanted place, its pixels are found from that, and they are drawn whole or cut to a shape.
 * Without a texture each way ends in a tile with the picture's name.
 */
#include "engine/draw/paint.hpp"

#include "engine/draw/text_block.hpp"

#include <numbers>

namespace {

constexpr int CORNER_STEPS = 12;
// Each corner has 13 points, both ends included, which makes 52. The straight edges come from
// joining the last point of a corner to the first of the next.
constexpr int OUTLINE_POINTS = 4 * (CORNER_STEPS + 1);

// Counter-clockwise, `inset` inside of the edge.
Vec2 outlinePoint(const CutOut& cut, int index, float inset)
{
    // No more than half the shorter side, so a huge radius gives round ends and not an outline
    // that crosses itself.
    const float radius = std::min({cut.radius, cut.rect.width / 2, cut.rect.height / 2});
    // Index 19 is corner 1, step 6 of 12, so 135 degrees. Index 52 is 0 again and closes the
    // outline. Corners run from upper right over upper left and lower left to lower right.
    const int corner = index % OUTLINE_POINTS / (CORNER_STEPS + 1);
    const float angle =
        (float(corner) + float(index % (CORNER_STEPS + 1)) / CORNER_STEPS) * std::numbers::pi_v<float> / 2;
    const Vec2 middle{corner == 0 || corner == 3 ? cut.rect.right() - radius : cut.rect.x + radius,
                      corner < 2 ? cut.rect.top() - radius : cut.rect.y + radius};
    return middle + Vec2{std::cos(angle), std::sin(angle)} * (radius - inset);
}

} // namespace

Rect drawnRect(const Picture& picture, const Rect& where)
{
    // A picture 100 wide whose pixels start at -5 and are 110 wide, laid over a width of 200, is
    // drawn from -10 with a width of 220.
    const float across = where.width / picture.size.width;
    const float up = where.height / picture.size.height;
    const Rect& drawn = picture.drawn;
    return {where.x + drawn.x * across, where.y + drawn.y * up, drawn.width * across, drawn.height * up};
}

void paintPicture(Canvas& canvas, const Transform& place, const Picture& picture, const Rect& where,
                  Colour colour, Look look)
{
    if (picture.texture)
        canvas.quad(picture.texture, place, drawnRect(picture, where), picture.uv, colour, look);
    else
        paintMissing(canvas, place, picture.missing, where, colour);
}

void paintCutOut(Canvas& canvas, const Transform& place, const Picture& picture, const Rect& where,
                 const CutOut& cut, Colour colour, Look look)
{
    if (!picture.texture)
        return paintMissing(canvas, place, picture.missing, cut.rect, colour);
    const Rect drawn = drawnRect(picture, where);
    const Rect seen = drawn.intersection(cut.rect);
    if (seen.empty())
        return;
    // Points stay on the picture's own pixels: its neighbours in the sheet lie beyond.
    const auto vertex = [&](Vec2 own, Colour paint) -> Vertex {
        // Place and texture place both come from the clamped point, so a point moved to the edge
        // doesn't distort the picture.
        own = {std::clamp(own.x, seen.x, seen.right()), std::clamp(own.y, seen.y, seen.top())};
        const Vec2 at = place(own);
        return {at.x, at.y, picture.uv.x + picture.uv.width * (own.x - drawn.x) / drawn.width,
                picture.uv.y + picture.uv.height * (own.y - drawn.y) / drawn.height, paint};
    };
    const auto quad = [&](const std::array<Vertex, 4>& corners) {
        canvas.quad(picture.texture, corners, look == Look::Grey);
    };
    // The renderer adds colours without weighing them by their alpha, so the vertices need it
    // multiplied in beforehand.
    const Colour full = Canvas::multiplied(colour);
    if (cut.radius <= 0)
        return quad({vertex(seen.origin(), full), vertex({seen.right(), seen.y}, full),
                     vertex({seen.right(), seen.top()}, full), vertex({seen.x, seen.top()}, full)});

    // A fan, and around it one pixel that fades, for a smooth edge.
    constexpr Colour CLEAR{0, 0, 0, 0};
    // One screen pixel in the node's own units: at a scale of 2 and a density of 1.5 it is a
    // third. It is at most 1, however small the node is shown.
    const float pixel = 1 / std::max(1.f, std::hypot(place.a, place.b) * canvas.density());
    const Vertex middle = vertex(cut.rect.centre(), full);
    for (int i = 0; i < OUTLINE_POINTS; ++i) {
        const Vertex from = vertex(outlinePoint(cut, i, pixel), full);
        const Vertex to = vertex(outlinePoint(cut, i + 1, pixel), full);
        // A quad is two triangles; naming the middle twice leaves the second without area.
        quad({middle, from, to, middle});
        quad({from, vertex(outlinePoint(cut, i, 0), CLEAR), vertex(outlinePoint(cut, i + 1, 0), CLEAR), to});
    }
}

void paintMissing(Canvas& canvas, const Transform& place, std::string_view name, const Rect& where,
                  Colour colour)
{
    constexpr Colour TILE = Colour::hex(0xB9A88A);
    constexpr TextStyle STYLE{.size = 12, .colour = Colour::hex(0x4F2F18)};
    canvas.quad(nullptr, place, where, {}, colour * TILE);
    TextBlock text;
    text.set(name, STYLE, {.width = where.width, .wrap = Wrap::Anywhere});
    // Text is placed by its top, so half its height above the centre puts it in the middle.
    text.paint(canvas, place, {where.x, where.centre().y + text.size().height / 2}, STYLE, colour);
}
