// The land at the size of the mini-map: one colour a tile.
#pragma once

#include "data/map/floor.hpp"
#include "engine/scene/node.hpp"
#include "kit/map_geometry.hpp"

namespace map_tools {

class SmallLand : public Node
{
public:
    SmallLand(const TilePlaces& places, const MapState& map);

    // The tile in the middle of the mini-map.
    void lookAt(Tile centre);

protected:
    void paint(Canvas& canvas, const Transform& place, Colour colour) const override;

private:
    // Tiles of one colour that follow each other along x.
    struct Run
    {
        Tile first;
        int length;
        Colour colour;
    };

    const TilePlaces places_;
    const MapState& map_;
    std::optional<Tile> centre_;
    std::vector<Run> runs_;
};

} // namespace map_tools
