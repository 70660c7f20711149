// All that lies flat on a map: soils, sea, rivers, roads, fields and tufts. It is one node, which paints the
// tiles in view anew for every frame and keeps nothing of them. tools/art/map/README.md tells how the pieces
// fit together.
#pragma once

#include "data/map/floor.hpp"
#include "engine/scene/node.hpp"
#include "kit/map_geometry.hpp"

struct GroundPieces;

class Ground : public Node
{
public:
    Ground(const TilePlaces& places, const MapFloor& floor);
    ~Ground() override;

protected:
    void paint(Canvas& canvas, const Transform& place, Colour colour) const override;

private:
    const TilePlaces places_;
    const MapFloor& floor_;
    const std::unique_ptr<const GroundPieces> pieces_;
};
