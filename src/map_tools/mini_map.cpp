// The small map in the display's corner: the land around where the player looks, with a dot for every city
// and fort that the last block named, and the coordinates below it.
#include "display/display.hpp"
#include "engine/draw/shapes.hpp"
#include "game/coordinates.hpp"
#include "kit/colours.hpp"
#include "map_tools/bookmarks.hpp"
#include "map_tools/small_land.hpp"
#include "world/world_view.hpp"

namespace map_tools {
namespace {

constexpr float MINI_MAP_SCALE = 50;

Colour getImageColorByStatus(std::int64_t tag)
{
    constexpr std::pair<MiniMapTag, Colour> COLOURS[]{
        {MINE_TAG, COLOR_GREEN},     {FAMILY_TAG, COLOR_LIGHT_BLUE}, {ENEMY_TAG, COLOR_RED},
        {CAPTIVE_TAG, COLOR_YELLOW}, {UNIONCITY_TAG, COLOR_ORANGE},  {TASK_SET_TAG, COLOR_LIGHT_BLUE}};
    for (const auto& [known, colour] : COLOURS)
        if (known == tag)
            return colour;
    return WHITE;
}

class MiniMap : public DisplayPart
{
public:
    explicit MiniMap(Display& display)
        : DisplayPart(display), places_{gameMap().grid, cellSize * (1 / MINI_MAP_SCALE)}
    {
        addTo(Holder::Corner, "miniMap");
        land_ = &the("Panel_miniMap").make<SmallLand>(places_, gameMap());
        land_->setZOrder(-1);
        dots_ = &land_->make<Node>("dots");
        Display::onTap(the<Node>("map_signBtn"), showSignLayer);
        on<MapMoved>([this](const MapMoved&) { moveMiniMap(); });
        on(MsgCode::WORLD_MAP_VIEW, [this](const Content& c) {
            if (c.has("mini") && &mapOf(session(), c) == &gameMap())
                updateMiniMap(c["mini"]);
        });
    }

private:
    void moveMiniMap()
    {
        const WorldMapView& map = *pWorldMap();
        land_->setPosition(the("Panel_miniMap").bounds().centre() -
                           map.getWindowRect().centre() / MINI_MAP_SCALE);
        land_->lookAt(map.centre());
        setText("coord", coordinatesText(map.centre()));
    }

    void updateMiniMap(const Json& mini)
    {
        dots_->removeChildren();
        for (const Json& dot : mini)
            addDot({int(dot.at(0).toInt()), int(dot.at(1).toInt())}, dot.at(2).toInt());
        for (const auto& [id, cell] : gameMap().get<CellsPart>().mapCellDatas)
            if (cell.pointType == POINT_UNIONCITY || cell.pointType == POINT_HERO_TASK_SET)
                addDot(cell.crood, cell.pointType == POINT_UNIONCITY ? UNIONCITY_TAG : TASK_SET_TAG);
    }

    void addDot(Tile tile, std::int64_t tag)
    {
        constexpr Colour RIM = Colour::hex(0x3A2A20);
        const float side = tag == FORTRESS_TAG || tag == THRONE_TAG ? 8 : 4;
        Node& dot = dots_->make<ColourBox>(RIM, Size{side + 2, side + 2});
        dot.make<ColourBox>(getImageColorByStatus(tag), Size{side, side}).setPosition({1, 1});
        dot.setAnchor({0.5f, 0.5f});
        dot.setRotation(45);
        dot.setPosition(places_.convertToScreenCoord(tile));
    }

    const TilePlaces places_;
    SmallLand* land_ = nullptr;
    Node* dots_ = nullptr;
};
const OnDisplay<MiniMap> miniMap(ON_TILE_MAPS);

} // namespace
} // namespace map_tools
