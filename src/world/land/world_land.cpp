/*
 * Builds the layers of a world map under a camera that may rest only over legal tiles, and places
 * standing pictures on their tiles. Footing measures from the middle of the naming tile, with y
 * growing upwards, so the front corner has a negative y.
 */
#include "world/land/world_land.hpp"

#include "engine/draw/shapes.hpp"
#include "engine/draw/sprite.hpp"
#include "kit/colours.hpp"
#include "world/land/ground.hpp"
#include "world/world_view.hpp"

namespace {

constexpr float SLOWING = 1.05f;
constexpr float PICTURE_RIM = 24; // a standing picture reaches so far below the front corner of its tiles

CameraRules cameraOver(const TilePlaces& places)
{
    // The places are captured by value, as the rule is kept beyond this call.
    return {.land = places.land(), .slowing = SLOWING, .mayBeMiddle = [places](Vec2 middle) {
                return isPointLegal(places.grid, places.converScreenToTiledCoord(middle));
            }};
}

void addBorder(Node& layer, Size land)
{
    const Vec2 corners[]{{0, land.height / 2},
                         {land.width / 2, land.height},
                         {land.width, land.height / 2},
                         {land.width / 2, 0}};
    Lines& border = layer.make<Lines>(COLOR_RED, 3.f);
    border.setName("disLoadNode");
    for (std::size_t i = 0; i < std::size(corners); ++i)
        border.add(corners[i], corners[(i + 1) % std::size(corners)]);
}

} // namespace

// The layers are made in the order in which the members are declared, so moving a member changes
// what lies over what.
WorldLand::WorldLand(const TilePlaces& places, const MapFloor& floor)
    : MapView(cameraOver(places)), occupy_(land().make<Node>("occupyLayer")),
      ground_(land().make<Node>("groundLayer")), units_(land().make<Node>("unitLayer")),
      names_(land().make<Node>("unitNameLayer")), sky_(land().make<Node>("skyLayer"))
{
    setName("Panel_Map");
    // The ground is made after the layers, and its order of -1 puts it beneath them.
    land().make<Ground>(places, floor).setZOrder(-1);
    addBorder(ground_, places.land());
}

Rect WorldLand::seen() const
{
    const Vec2 corner = camera().toLand({});
    return {corner.x, corner.y, size().width, size().height};
}

void WorldLand::jumpTo(Vec2 onLand)
{
    lookAt(onLand);
    travelTo(onLand); // no way at all, but it takes the place of a glide or a journey
}

Vec2 Footing::middle() const
{
    // With side 2 and front 0 this is half a tile above the naming tile's middle: half down to the
    // corner, one up.
    return frontCorner() + Vec2{0, cellSize.height * float(side) / 2};
}

Vec2 Footing::frontCorner() const
{
    return {0, -cellSize.height * (float(front) + 0.5f)};
}

void Footing::stand(Sprite& picture, Vec2 tileMiddle) const
{
    // The anchor is a share of the height, so the picture must have its size by now: of 240, a
    // tenth hangs below the corner.
    picture.setAnchor({0.5f, PICTURE_RIM / picture.size().height});
    picture.setPosition(tileMiddle + frontCorner());
}
