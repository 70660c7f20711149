#include "kit/map_geometry.hpp"

namespace {

constexpr int NEAR = 50;

constexpr Tile within(MapGrid grid, Tile tile)
{
    return {std::clamp(tile.x, 0, grid.width() - 1), std::clamp(tile.y, 0, grid.width() - 1)};
}

} // namespace

std::pair<Tile, Tile> getNearTiles(MapGrid grid, Tile centre)
{
    return {within(grid, {centre.x - NEAR, centre.y - NEAR}),
            within(grid, {centre.x + NEAR, centre.y + NEAR})};
}

Vec2 TilePlaces::convertToScreenCoord(Tile at) const
{
    const auto width = float(grid.width());
    return {tile.width * (width + float(at.x - at.y)) / 2,
            tile.height * (2 * width - float(at.x + at.y) - 1) / 2};
}

Tile TilePlaces::converScreenToTiledCoord(Vec2 place) const
{
    const auto width = float(grid.width());
    const float across = place.x / tile.width - width / 2;
    const float down = width - place.y / tile.height;
    return {int(std::floor(down + across)), int(std::floor(down - across))};
}

Tile TilePlaces::convertToTiledCoord(Vec2 place) const
{
    return within(grid, converScreenToTiledCoord(place));
}
