// The land of a world map under the camera, with its layers from the bottom to the top.
#pragma once

#include "engine/map/map_view.hpp"
#include "kit/map_geometry.hpp"

class MapFloor;
class Sprite;

class WorldLand : public MapView
{
public:
    WorldLand(const TilePlaces& places, const MapFloor& floor);

    [[nodiscard]] Node& occupyLayer() { return occupy_; } // whose the tiles are
    [[nodiscard]] Node& groundLayer() { return ground_; }
    [[nodiscard]] Node& unitLayer() { return units_; } // all that stands, in the order of depthOf
    [[nodiscard]] Node& unitNameLayer() { return names_; }
    [[nodiscard]] Node& skyLayer() { return sky_; }

    [[nodiscard]] Rect seen() const; // in the land's own space
    void jumpTo(Vec2 onLand);        // whatever the camera was doing ends

private:
    Node& occupy_;
    Node& ground_;
    Node& units_;
    Node& names_;
    Node& sky_;
};

// A square of tiles that something stands on.
struct Footing
{
    int side = 1;
    int front = 0; // how many tiles its front tile lies before the one that names it, along both axes

    // Seen from the middle of the tile that names it.
    [[nodiscard]] Vec2 middle() const;
    [[nodiscard]] Vec2 frontCorner() const;
    [[nodiscard]] int depthOf(Tile tile) const { return tile.x + tile.y + 2 * front - (side - 1); }
    // Puts a standing picture there.
    void stand(Sprite& picture, Vec2 tileMiddle = {}) const;
};
