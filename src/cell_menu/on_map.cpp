// The menu comes with a chosen tile, and goes with the next touch or move of the map, or when the tile
// changes hands or something is built on it.
#include "cell_menu/menu.hpp"
#include "display/display.hpp"
#include "net/codes.hpp"
#include "world/world_view.hpp"

namespace cell_menu {
namespace {

class MenuOnMap : public MapFeature
{
public:
    explicit MenuOnMap(WorldMapView& view) : MapFeature(view)
    {
        on<CellSelected>([this](const CellSelected& selected) {
            shownAt_ = middleOf(selected.tile);
            tile_ = selected.tile;
            state_ = stateOfTile();
            initOptMenu(tile_, shownAt_, selected.fortRank);
        });
        for (const MsgCode ranks : {MsgCode::MSG_MUMBO_RANKINIT, MsgCode::CROSS_SEVER_SCORE_RANK})
            on(ranks, [this](const Content&) {
                if (openScreen<MapOptMenuLayer>())
                    initOptMenu(tile_, shownAt_);
            });
        keepFresh([this] {
            if (const State state = stateOfTile(); std::exchange(state_, state) != state)
                hideOptMenu();
        });
        on<MapTouched>([](const MapTouched&) { hideOptMenu(); });
        on<DisplayTapped>([](const DisplayTapped&) { hideOptMenu(); });
        on<MapMoved>([this](const MapMoved&) {
            if (middleOf(tile_) != shownAt_)
                hideOptMenu();
        });
    }

private:
    using State = std::pair<PlayerId, PointType>;

    [[nodiscard]] Vec2 middleOf(Tile tile) const { return world().skyLayer().toStage(world().placeOf(tile)); }

    [[nodiscard]] State stateOfTile() const
    {
        const MapCellData* const cell = getMapCellData(world().state(), tile_);
        return cell ? State(cell->ownerId, cell->pointType) : State();
    }

    Tile tile_;
    State state_;
    Vec2 shownAt_;
};

const OnMap<MenuOnMap> menu(ON_TILE_MAPS);

const CellActions home({{.button = CellButton::Lord, .run = [](Tile) { pWorldMap()->goCityView(); }}});

} // namespace
} // namespace cell_menu
