#include "engine/draw/paint.hpp"

#include "engine/draw/text_block.hpp"

Rect drawnRect(const Picture& picture, const Rect& where)
{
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

void paintMissing(Canvas& canvas, const Transform& place, std::string_view name, const Rect& where,
                  Colour colour)
{
    constexpr Colour TILE = Colour::hex(0xB9A88A);
    constexpr TextStyle STYLE{.size = 12, .colour = Colour::hex(0x4F2F18)};
    canvas.quad(nullptr, place, where, {}, colour * TILE);
    TextBlock text;
    text.set(name, STYLE, {.width = where.width, .wrap = Wrap::Anywhere});
    text.paint(canvas, place, {where.x, where.centre().y + text.size().height / 2}, STYLE, colour);
}
