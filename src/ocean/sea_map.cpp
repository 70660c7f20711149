#include "ocean/sea_map.hpp"

#include "engine/base/text.hpp"
#include "model/session.hpp"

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
    for (const float x : {-1.f, 0.f, 1.f})
        for (const float y : {-1.f, 0.f, 1.f})
            if (x != 0 || y != 0)
                addRim({x, y});
}

// The water at that side or corner once more, mirrored.
void SeaMap::addRim(Vec2 side)
{
    Node& rim = land().make<Node>();
    rim.setSize(SEA);
    rim.setAnchor({0.5f, 0.5f});
    rim.setPosition(RIM + Vec2{SEA.width * (0.5f + side.x), SEA.height * (0.5f + side.y)});
    rim.setScale({side.x == 0 ? 1.f : -1.f, side.y == 0 ? 1.f : -1.f});
    rim.setZOrder(-1);
    rim.add(Form(layer_).the("mNode").children().front()->clone());
    const auto reaches = [](float towards, float middle, float length, float whole, float width) {
        return towards == 0 || towards * (middle - whole / 2) + length / 2 > whole / 2 - width;
    };
    for (const OceanAreaRow& area : session().config.all<OceanAreaRow>()) {
        const Image& water = waterOf(area.id);
        const Vec2 middle = water.boundsInParent().centre();
        if (reaches(side.x, middle.x, water.size().width, SEA.width, RIM.x) &&
            reaches(side.y, middle.y, water.size().height, SEA.height, RIM.y))
            rim.add(water.clone()).setName("");
    }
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
