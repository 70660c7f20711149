// Tiles of the world maps and their places. Tile (0, 0) is the top of the diamond; x grows down to the right,
// y down to the left.
#pragma once

#include "data/map_state.hpp"
#include "engine/base/geometry.hpp"

#include <utility>

[[nodiscard]] constexpr TileId getIdByCoord(MapGrid grid, Tile tile)
{
    return grid.tile(tile.x, tile.y);
}
[[nodiscard]] constexpr Tile converCoordbyId(MapGrid grid, TileId id)
{
    return {grid.x(id), grid.y(id)};
}
[[nodiscard]] constexpr Tile getCoordByFortId(FortId id)
{
    return {int(id.number() / 10000), int(id.number() % 10000)};
}
// The two ends of a road, the one with the smaller id first.
[[nodiscard]] constexpr std::pair<TileId, TileId> converDualCrood(SegmentId road)
{
    return {TileId(road.number() % 10'000'000), TileId(road.number() / 10'000'000)};
}
// A place that players may name: the first row and column are none.
[[nodiscard]] constexpr bool isPointLegal(MapGrid grid, Tile tile)
{
    return grid.contains(tile.x, tile.y) && tile.x > 0 && tile.y > 0;
}
// The opposite corners of the square around a tile that the server sends at a time.
[[nodiscard]] std::pair<Tile, Tile> getNearTiles(MapGrid grid, Tile centre);

// Where tiles lie on the land, in its own units from the lower left corner.
struct TilePlaces
{
    MapGrid grid;
    Size tile; // the diamond's width and height

    [[nodiscard]] Size land() const { return tile * float(grid.width()); }
    [[nodiscard]] Vec2 convertToScreenCoord(Tile at) const; // the middle of the tile
    [[nodiscard]] Tile converScreenToTiledCoord(Vec2 place) const;
    // The same, but never beyond the map's edge.
    [[nodiscard]] Tile convertToTiledCoord(Vec2 place) const;
};
