// Points from beside the display to the lord's city while that is out of sight, and leads back there.
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "display/display.hpp"
#include "world/world_view.hpp"

#include <numbers>

namespace {

constexpr int IN_SIGHT = 5; // tiles along each axis

// From the window's edges: clear of the marches' queue, the mini-map, announcements and the buttons.
constexpr float LEFT_INSET = 350;
constexpr float RIGHT_INSET = 300;
constexpr float TOP_INSET = 240;
constexpr float BOTTOM_INSET = 190;

// Where a ray from the middle of the window meets the rectangle within those insets.
Vec2 onRectangle(Size window, Vec2 way)
{
    const Vec2 middle{window.width / 2, window.height / 2};
    const Vec2 room =
        middle - Vec2{way.x > 0 ? RIGHT_INSET : LEFT_INSET, way.y > 0 ? TOP_INSET : BOTTOM_INSET};
    return middle + way / std::max(std::abs(way.x) / room.x, std::abs(way.y) / room.y);
}

class HomeArrow : public MapFeature
{
public:
    explicit HomeArrow(WorldMapView& view) : MapFeature(view), arrow_(view.add(loadLayout("homeArrow")))
    {
        arrow_.setName("pointRot");
        arrow_.setAnchor({0.5f, 0.5f});
        Form(arrow_).onClick("Button_home", [this] { world().lookMapAt(majorCityCrood()); });
        on<MapMoved>([this](const MapMoved&) { updateArrowMove(); });
        keepFresh([this] { updateArrowMove(); });
    }

private:
    void updateArrowMove()
    {
        const Tile city = majorCityCrood();
        const Tile centre = world().centre();
        const Vec2 way{float(city.x - centre.x), float(city.y - centre.y)};
        arrow_.setVisible(std::abs(way.x) > IN_SIGHT || std::abs(way.y) > IN_SIGHT);
        if (!arrow_.visible())
            return;
        const Form form(arrow_);
        Node& pointer = form.the<Node>("Panel_pointer");
        pointer.moveAnchor({0.5f, 0.5f});
        pointer.setRotation(std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float> + 45);
        arrow_.setPosition(onRectangle(world().size(), {way.x, -way.y}));
        form.setText("pointRotText", tr("WORLD_HOME_DISTANCE", numberText(std::int64_t(way.length()))));
    }

    Panel& arrow_;
};
const OnMap<HomeArrow> homeArrow(ON_TILE_MAPS);

} // namespace
