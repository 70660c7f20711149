#include "ocean/sea_map.hpp"

#include "engine/base/text.hpp"

namespace ocean {
namespace {

constexpr Size SEA{3072, 2048};
// Water beyond the edges, so that no stronghold stays under the queue, the card or the war's panel.
constexpr Vec2 RIM{320, 180};

} // namespace

SeaMap::SeaMap()
    : MapView({.land = {SEA.width + 2 * RIM.x, SEA.height + 2 * RIM.y},
               .farthest = 0.75f,
               .nearest = 1.5f,
               .glideResumes = true}),
      layer_(land().add(loadLayout("oceanLayer"))), floor_(Form(layer_).the("floor").make<Node>())
{
    setName("seaMap");
    doLayout(layer_, SEA);
    layer_.setPosition(layer_.position() + RIM);
}

void SeaMap::centreOn(Vec2 place)
{
    lookAt(place + RIM);
}

void SeaMap::glideTo(Vec2 place)
{
    travelTo(place + RIM);
}

Image& SeaMap::waterOf(SeaAreaId area) const
{
    return Form(layer_).the<Image>(concat("oceanArea", area.number()));
}

Image& SeaMap::overlayOf(SeaAreaId area) const
{
    return Form(layer_).the<Image>(concat("oceanAreaState", area.number()));
}

Panel& SeaMap::put(std::string_view layout, Vec2 place) const
{
    Panel& thing = floor_.add(loadLayout(layout));
    doLayout(thing, thing.size());
    thing.setAnchor({0.5f, 0.5f});
    standAt(thing, place);
    return thing;
}

void standAt(Node& thing, Vec2 place)
{
    thing.setPosition(place);
    thing.setZOrder(int(SEA.height - place.y));
}

} // namespace ocean
