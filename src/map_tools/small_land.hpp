// The land at the size of the mini-map, painted like the chart of the world: soft edges, light shores.
#pragma once

#include "data/map/floor.hpp"
#include "engine/draw/texture.hpp"
#include "engine/scene/node.hpp"
#include "kit/map_geometry.hpp"

namespace map_tools {

class SmallLand : public Node
{
public:
    SmallLand(const TilePlaces& places, const MapState& map);

    // The tile in the middle of the mini-map.
    void lookAt(Tile centre);
    void showChanges(); // of the land

protected:
    void paint(Canvas& canvas, const Transform& place, Colour colour) const override;

private:
    const TilePlaces places_;
    const MapState& map_;
    std::optional<Tile> centre_;
    const std::unique_ptr<Texture> picture_; // of the square of tiles around it
};

} // namespace map_tools
