// The small map in the display's corner: the land around where the player looks, with a dot for every city
// and fort that the last block named, and the coordinates below it.
#include "display/display.hpp"
#include "engine/draw/sprite.hpp"
#include "game/coordinates.hpp"
#include "map_tools/bookmarks.hpp"
#include "map_tools/small_land.hpp"
#include "net/codes.hpp"
#include "world/world_view.hpp"

namespace map_tools {
namespace {

constexpr float MINI_MAP_SCALE = 50;

Colour getImageColorByStatus(std::int64_t tag)
{
    constexpr Colour ALLY = Colour::hex(0x3D8BEB);
    constexpr std::pair<MiniMapTag, Colour> COLOURS[]{
        {MINE_TAG, Colour::hex(0xE9FF5E)},      {FAMILY_TAG, ALLY},
        {ENEMY_TAG, Colour::hex(0xEB5240)},     {CAPTIVE_TAG, Colour::hex(0xFFD23C)},
        {UNIONCITY_TAG, Colour::hex(0xFF9A3C)}, {TASK_SET_TAG, ALLY}};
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
        on(MsgCode::FORT_RIM_STATE, [this](const Content&) { land_->showChanges(); });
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

    // Cities are small towers, forts larger ones; the rest of his own land is tiles.
    void addDot(Tile tile, std::int64_t tag)
    {
        const bool isLand = tag == MINE_TAG && tile != majorCityCrood();
        const float side = tag == FORTRESS_TAG || tag == THRONE_TAG ? 20 : 13;
        auto& dot = dots_->make<Sprite>(isLand ? "chart/dot" : "chart/fort");
        dot.setSize(isLand ? places_.tile * 1.6f : Size{side, side});
        dot.setTint(getImageColorByStatus(tag));
        dot.setAnchor({0.5f, 0.5f});
        dot.setPosition(places_.convertToScreenCoord(tile));
        dot.setZOrder(isLand ? 0 : 1);
    }

    const TilePlaces places_;
    SmallLand* land_ = nullptr;
    Node* dots_ = nullptr;
};
const OnDisplay<MiniMap> miniMap(ON_TILE_MAPS);

} // namespace
} // namespace map_tools
