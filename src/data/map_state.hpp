// What the client knows about one world map while it is loaded: home, the cross-server war's, the tutorial's.
// Another map is another object, so that nothing of one is ever read as the other's.
#pragma once

#include "data/ids.hpp"
#include "data/parts.hpp"

#include <algorithm>

// Tiles are numbered row by row, so their ids depend on the map's width.
class MapGrid
{
public:
    constexpr explicit MapGrid(int width) : width_(width) {}

    [[nodiscard]] constexpr int width() const { return width_; }
    [[nodiscard]] constexpr bool contains(int x, int y) const
    {
        return x >= 0 && y >= 0 && x < width_ && y < width_;
    }
    [[nodiscard]] constexpr TileId tile(int x, int y) const { return TileId(x + std::int64_t(y) * width_); }
    [[nodiscard]] constexpr TileId tile(Tile at) const { return tile(at.x, at.y); }
    [[nodiscard]] constexpr int x(TileId tile) const { return int(tile.number() % width_); }
    [[nodiscard]] constexpr int y(TileId tile) const { return int(tile.number() / width_); }
    friend constexpr bool operator==(MapGrid, MapGrid) = default;

private:
    int width_;
};
inline constexpr MapGrid HOME_GRID(1201); // the tutorial's map too
inline constexpr MapGrid CROSS_GRID(101);

// Forts and thrones are numbered alike on every map.
[[nodiscard]] constexpr FortId fortAt(int x, int y)
{
    return FortId(x * 10000LL + y);
}

// The road between two tiles, whichever is named first.
[[nodiscard]] constexpr SegmentId segmentBetween(TileId a, TileId b)
{
    return SegmentId(std::min(a, b).number() + std::max(a, b).number() * 10'000'000);
}

// Cells, marches, forts …: each feature of the map defines its part and finds it here.
class MapState : public Parts
{
public:
    explicit MapState(MapGrid theGrid = HOME_GRID) : grid(theGrid) {}

    // What the server tells once, and not with every visit to the map: strongholds, roads.
    template<class Part>
    [[nodiscard]] Part& lasting()
    {
        return lasting_.get<Part>();
    }
    // Forgets all but the lasting parts, before the map is loaded anew.
    void cleanGameMapObj() { clear(); }
    // And these, before its server tells them anew.
    void forgetLasting() { lasting_.clear(); }

    MapGrid grid;

private:
    Parts lasting_;
};
