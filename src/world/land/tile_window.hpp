// The tiles whose middles lie in a rectangle of the land. However large the map is and whatever it holds,
// only these cost anything.
#pragma once

#include "kit/map_geometry.hpp"

#include <cstdint>

// How far beyond the window a tile may lie and still reach into it.
struct Reach
{
    float sides = 0;
    float above = 0;
    float below = 0; // what stands there is tall
};

class TileWindow
{
public:
    TileWindow() = default; // empty
    TileWindow(const TilePlaces& places, const Rect& seen, Reach reach);

    [[nodiscard]] bool contains(Tile tile) const
    {
        return tile.x - tile.y >= left_ && tile.x - tile.y <= right_ && tile.x + tile.y >= top_ &&
               tile.x + tile.y <= bottom_;
    }
    // From the back to the front; also those beyond the map's edge.
    template<class Visit>
    void forEach(Visit visit) const
    {
        for (int row = top_; row <= bottom_; ++row)
            for (int column = left_ + ((left_ + row) & 1); column <= right_; column += 2)
                visit(Tile{(row + column) / 2, (row - column) / 2});
    }
    friend bool operator==(const TileWindow&, const TileWindow&) = default;

private:
    int left_ = 0; // of x - y
    int right_ = -1;
    int top_ = 0; // of x + y
    int bottom_ = -1;
};

// Chance that is the same whenever a tile comes into view: from 0 to below `count`.
[[nodiscard]] int tileDice(Tile tile, int purpose, int count);
