// What the terrain itself has standing on the tiles in view: woods, hills, mountains, plots, bridges, walls.
// It makes way for what the map's cells put there.
#pragma once

#include "data/map_state.hpp"
#include "world/land/tile_window.hpp"

#include <map>
#include <string>

class Sprite;
class WorldLand;

class Scenery
{
public:
    Scenery(WorldLand& land, const TilePlaces& places, const MapState& state);

    void follow();  // the camera
    void refresh(); // after the cells or the floor have changed

private:
    struct Standing
    {
        std::string picture;
        Sprite* sprite;
    };
    void show(Tile tile);

    WorldLand& land_;
    const TilePlaces places_;
    const MapState& state_;
    TileWindow window_;
    std::map<TileId, Standing> standing_;
};
