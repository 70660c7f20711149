#include "ocean/sea_map.hpp"

#include "engine/base/text.hpp"
#include "model/session.hpp"

namespace ocean {
namespace {

constexpr Size SEA{3072, 2048};
constexpr float RIM = 300; // beyond its right edge, so that no stronghold stays under the war's panel

} // namespace

SeaMap::SeaMap()
    : MapView(
          {.land = {SEA.width + RIM, SEA.height}, .farthest = 0.75f, .nearest = 1.5f, .glideResumes = true}),
      layer_(land().add(loadLayout("oceanLayer"))), floor_(Form(layer_).the("floor").make<Node>())
{
    setName("seaMap");
    doLayout(layer_, SEA);
    addRim();
}

// The water at the edge once more, mirrored.
void SeaMap::addRim()
{
    Node& rim = land().make<Node>();
    rim.setSize(SEA);
    rim.setAnchor({1, 0});
    rim.setPosition({SEA.width, 0});
    rim.setMirrored(true);
    rim.setZOrder(-1);
    rim.add(Form(layer_).the("mNode").children().front()->clone());
    for (const OceanAreaRow& area : session().config.all<OceanAreaRow>())
        if (const Image& water = waterOf(area.id); water.boundsInParent().right() > SEA.width - RIM)
            rim.add(water.clone()).setName("");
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
