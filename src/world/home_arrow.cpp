// Points from beside the display to the lord's city while that is out of sight, and leads back there.
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "display/display.hpp"
#include "engine/scene/stage.hpp"
#include "kit/banners.hpp"
#include "kit/screen.hpp"
#include "world/world_view.hpp"

#include <numbers>

namespace {

constexpr int IN_SIGHT = 5; // tiles along each axis

constexpr float EDGE = 140;         // from the window's edges
constexpr float AROUND = 72;        // it, its tip and its distance
constexpr Size LOOKED_AT{480, 280}; // in the middle
constexpr Vec2 ASIDE[]{{0, 1}, {0, -1}, {1, 0}, {-1, 0}, {1, 1}, {1, -1}, {-1, 1}, {-1, -1}};
constexpr Seconds OFTEN = 0.1s;
constexpr float ABOVE = 58, BELOW = -22; // the distance, on the button

Rect around(Vec2 middle, Size size)
{
    return {middle.x - size.width / 2, middle.y - size.height / 2, size.width, size.height};
}

class HomeArrow : public MapFeature
{
public:
    explicit HomeArrow(WorldMapView& view) : MapFeature(view), arrow_(view.add(loadLayout("homeArrow")))
    {
        arrow_.setName("pointRot");
        arrow_.setAnchor({0.5f, 0.5f});
        Form(arrow_).onClick("Button_home", [this] {
            world().lookMapAt(majorCityCrood());
            session().device.stage.windowsChanged(); // a hasty second tap opens nothing on the land there
        });
        on<MapMoved>([this](const MapMoved&) { updateArrowMove(); });
        every(OFTEN, [this] { updateArrowMove(); }); // menus and announcements come and go
    }

private:
    void updateArrowMove()
    {
        const Tile city = majorCityCrood();
        const Tile centre = world().centre();
        const Vec2 way{float(city.x - centre.x), float(city.y - centre.y)};
        const bool isFar = std::abs(way.x) > IN_SIGHT || std::abs(way.y) > IN_SIGHT;
        arrow_.setVisible(isFar && openScreens().empty());
        if (!arrow_.visible())
            return;
        const Form form(arrow_);
        Node& pointer = form.the<Node>("Panel_pointer");
        pointer.moveAnchor({0.5f, 0.5f});
        pointer.setRotation(std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float> + 45);
        arrow_.setPosition(placeOnWay({way.x, -way.y}));
        const bool pointsDown = way.x + way.y > 0;
        form.the<Node>("Panel_distance").setCorner({0, pointsDown ? ABOVE : BELOW});
        form.setText("pointRotText", tr("WORLD_HOME_DISTANCE", numberText(std::int64_t(way.length()))));
    }

    // At the edge to which the way leads, or as near to that as it covers nothing.
    [[nodiscard]] Vec2 placeOnWay(Vec2 way) const
    {
        constexpr float STEP = 2; // so that it glides while the map moves
        const Rect window{0, 0, world().size().width, world().size().height};
        const Vec2 middle = window.centre();
        const Vec2 wanted =
            middle + way / std::max(std::abs(way.x) / (middle.x - EDGE), std::abs(way.y) / (middle.y - EDGE));
        const std::vector<Rect> taken = takenAreas();
        const auto isFree = [&](Vec2 place) {
            const Rect own = around(place, {2 * AROUND, 2 * AROUND});
            return window.contains(own.origin()) && window.contains({own.right(), own.top()}) &&
                   std::ranges::none_of(taken, [&own](const Rect& area) { return area.overlaps(own); });
        };
        for (float aside = 0; aside < middle.x; aside += STEP)
            for (const Vec2 to : ASIDE)
                if (isFree(wanted + to * aside))
                    return wanted + to * aside;
        return wanted;
    }

    [[nodiscard]] std::vector<Rect> takenAreas() const
    {
        std::vector<Rect> areas{around({world().size().width / 2, world().size().height / 2}, LOOKED_AT)};
        addWidgets(world().display(), areas);
        if (const Node* const strip = runningAnnouncement())
            areas.push_back(strip->boundsOnStage());
        return areas;
    }

    static void addWidgets(const Node& node, std::vector<Rect>& areas)
    {
        if (!node.visible())
            return;
        if (node.touchable())
            return areas.push_back(node.boundsOnStage());
        for (const NodePtr& child : node.children())
            addWidgets(*child, areas);
    }

    Panel& arrow_;
};
const OnMap<HomeArrow> homeArrow(ON_TILE_MAPS);

} // namespace
