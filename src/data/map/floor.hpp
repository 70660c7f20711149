// The floor of a map as it is now: the terrain's, with the walls that still stand and the roads that have
// been connected.
#pragma once

#include "data/map/terrain.hpp"

#include <map>

class MapFloor
{
public:
    // The walls of the rims above `openRims` stand.
    explicit MapFloor(const Terrain& terrain = homeTerrain(), int openRims = LAST_RIM)
        : terrain_(&terrain), openRims_(openRims)
    {}

    [[nodiscard]] const Terrain& terrain() const { return *terrain_; }
    [[nodiscard]] int at(Tile tile) const; // a FloorId
    void set(Tile tile, int floor);
    void reset(Tile tile); // as before it was set
    void setOpenRims(int openRims) { openRims_ = openRims; }

    // Roads between two tiles of a row or column become connected ones; both ends stay as they are.
    void openRoad(Tile from, Tile to);
    [[nodiscard]] bool isOpened(Tile tile) const { return opened_.contains(terrain_->grid().tile(tile)); }

private:
    [[nodiscard]] int wallAt(Tile tile) const;

    const Terrain* terrain_;
    int openRims_;
    std::map<TileId, int> opened_;
    std::map<TileId, int> changed_; // lies over that
};

[[nodiscard]] constexpr bool isPlainRoad(int floor)
{
    return floor >= FLOOR_FIRST_ROAD && floor <= FLOOR_LAST_ROAD;
}
[[nodiscard]] constexpr bool isRoad(int floor)
{
    return isPlainRoad(floor) || floor >= FLOOR_FIRST_CONNECTED_ROAD;
}
// Nothing for what is no road.
[[nodiscard]] std::optional<int> getConnectedRoadByGird(int floor);

// A city may stand here as far as roads and the map's edge go: both are more than five tiles away.
[[nodiscard]] bool isWallState(const MapFloor& floor, Tile tile);
