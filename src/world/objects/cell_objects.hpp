// Keeps what stands on the land in line with the camera and the map's state. Only tiles in or near the window
// have nodes: the others cost nothing, however many cells the state holds.
#pragma once

#include "world/land/scenery.hpp"
#include "world/objects/map_obj.hpp"

class CellObjects
{
public:
    CellObjects(WorldLand& land, const TilePlaces& places, MapState& state);

    void follow();                    // once a frame
    void refresh() { stale_ = true; } // the state may have changed

    [[nodiscard]] Node* objectAt(Tile tile) const;
    // The building there twinkles, in place of the last one.
    void buildingClickAni(std::optional<Tile> tile);

private:
    struct Shown
    {
        std::unique_ptr<MapObj> object;
        Scoped road{}; // a relay post's, for as long as it stands
    };
    void update(Tile tile, bool fades);
    [[nodiscard]] Scoped chanageRoad(const MapCellData& cell);
    [[nodiscard]] MapObj* find(std::optional<Tile> tile) const;

    WorldLand& land_;
    const TilePlaces places_;
    MapState& state_;
    Scenery scenery_;
    TileWindow window_;
    std::map<TileId, Shown> cellMoudels_;
    std::optional<Tile> twinkling_;
    bool stale_ = false;
    bool filled_ = false; // all that the map opens with stands there
    int budget_ = 0;      // objects that may still be made in this frame
};
