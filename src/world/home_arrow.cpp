// Points from beside the display to the lord's city while that is out of sight, and leads back there.
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "display/display.hpp"
#include "engine/scene/stage.hpp"
#include "kit/pointer.hpp"
#include "kit/screen.hpp"
#include "world/world_view.hpp"

#include <numbers>

namespace {

constexpr int IN_SIGHT = 5; // tiles along each axis

constexpr float EDGE = 140;   // from the window's edges
constexpr float AROUND = 58;  // it and its distance
constexpr float NEAREST = 90; // to the middle
constexpr Seconds OFTEN = 0.1s;
constexpr float ABOVE = 58, BELOW = -22; // the distance, on the button

class HomeArrow : public MapFeature
{
public:
    explicit HomeArrow(WorldMapView& view) : MapFeature(view), arrow_(view.add(loadLayout("homeArrow")))
    {
        arrow_.setName("pointRot");
        arrow_.setAnchor({0.5f, 0.5f});
        Form(arrow_).onClick("Button_home", [this] { world().lookMapAt(majorCityCrood()); });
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
        arrow_.setPosition(placeOnRay({way.x, -way.y}));
        const bool pointsDown = way.x + way.y > 0;
        form.the<Node>("Panel_distance").setCorner({0, pointsDown ? ABOVE : BELOW});
        form.setText("pointRotText", tr("WORLD_HOME_DISTANCE", numberText(std::int64_t(way.length()))));
    }

    // As far out as it covers nothing that the display shows.
    [[nodiscard]] Vec2 placeOnRay(Vec2 way) const
    {
        constexpr float STEP = 10;
        const Vec2 middle{world().size().width / 2, world().size().height / 2};
        const Vec2 edge =
            way / std::max(std::abs(way.x) / (middle.x - EDGE), std::abs(way.y) / (middle.y - EDGE));
        const Vec2 direction = edge / edge.length();
        const std::vector<Rect> taken = takenAreas();
        const auto isFree = [&](float reach) {
            const Vec2 corner = middle + direction * reach - Vec2{AROUND, AROUND};
            const Rect own{corner.x, corner.y, 2 * AROUND, 2 * AROUND};
            return std::ranges::none_of(taken, [&own](const Rect& area) { return area.overlaps(own); });
        };
        float reach = edge.length();
        while (reach > NEAREST && !isFree(reach))
            reach -= STEP;
        return middle + direction * reach;
    }

    [[nodiscard]] std::vector<Rect> takenAreas() const
    {
        std::vector<Rect> areas;
        addWidgets(world().display(), areas);
        for (const NodePtr& layer : session().device.stage.scene().children())
            if (const Node* const announcement =
                    layer->name() == "marqueeLayer" ? layer->find("Image_bg") : nullptr)
                areas.push_back(areaOnStage(*announcement));
        return areas;
    }

    static void addWidgets(const Node& node, std::vector<Rect>& areas)
    {
        if (!node.visible())
            return;
        if (node.touchable())
            return areas.push_back(areaOnStage(node));
        for (const NodePtr& child : node.children())
            addWidgets(*child, areas);
    }

    Panel& arrow_;
};
const OnMap<HomeArrow> homeArrow(ON_TILE_MAPS);

} // namespace
