/*
 * Turns a rectangle of the land into ranges of x - y and x + y, which run across and down the
 * screen, and draws repeatable chance from a tile's coordinates.
 */
#include "world/land/tile_window.hpp"

TileWindow::TileWindow(const TilePlaces& places, const Rect& seen, Reach reach)
{
    const Vec2 first = places.convertToScreenCoord({0, 0});
    const Size step = places.tile * 0.5f;
    // Rounding inwards keeps out tiles whose middles lie beyond the widened rectangle.
    left_ = int(std::ceil((seen.x - reach.sides - first.x) / step.width));
    right_ = int(std::floor((seen.right() + reach.sides - first.x) / step.width));
    top_ = int(std::ceil((first.y - seen.top() - reach.above) / step.height));
    bottom_ = int(std::floor((first.y - seen.y + reach.below) / step.height));
}

int tileDice(Tile tile, int purpose, int count)
{
    auto mixed = std::uint32_t(tile.x) * 0x9E3779B1u ^ std::uint32_t(tile.y) * 0x85EBCA77u ^
                 std::uint32_t(purpose) * 0xC2B2AE3Du;
    mixed = (mixed ^ mixed >> 15) * 0x2C1B3C6Du;
    mixed = (mixed ^ mixed >> 12) * 0x297A2D39u;
    // `count` is a divisor and must be above zero.
    return int((mixed ^ mixed >> 15) % std::uint32_t(count));
}
