// The menu comes with a chosen tile, and goes with the next touch or move of the map, or when the tile
// changes hands, its lord turns friend or foe or is renamed, building begins or ends on it, or its event
// comes or goes. A tile that had no record, for it is bare or hasn't been told of yet, is chosen again with
// its first one.
#include "cell_menu/explanations.hpp"
#include "cell_menu/menu.hpp"
#include "display/display.hpp"
#include "kit/pointer.hpp"
#include "net/codes.hpp"
#include "world/world_view.hpp"

namespace cell_menu {
namespace {

constexpr Seconds MENU_STANDS = 0.05s;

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
            pointing_ = after(MENU_STANDS, [this] { pointAtWanted(); });
        });
        on<CellButtonWanted>([this](const CellButtonWanted& wanted) {
            wanted_ = wanted.button;
            world().doClickEvent(wanted.tile);
        });
        for (const MsgCode ranks : {MsgCode::MSG_MUMBO_RANKINIT, MsgCode::CROSS_SEVER_SCORE_RANK})
            on(ranks, [this](const Content&) {
                if (openScreen<MapOptMenuLayer>())
                    initOptMenu(tile_, shownAt_);
            });
        on<ExplanationRead>([this](const ExplanationRead&) { chooseAgain(); });
        keepFresh([this] {
            const State former = std::exchange(state_, stateOfTile());
            const MapOptMenuLayer* const menu = openScreen<MapOptMenuLayer>();
            if (former == state_ || !menu)
                return;
            const bool isOnTop = openScreens().back() == menu; // it must not come back over a window
            hideOptMenu();
            if (isOnTop && former == State())
                chooseAgain();
        });
        // Who holds a throne is no part of the map. This is all that tells of a new holder.
        on(MsgCode::WORLD_POINT, [this](const Content& c) {
            if (c["type"].toInt() == POINT_THRONE && readTile(c) == buildingTileOf(world().state(), tile_))
                hideOptMenu();
        });
        on<MapTouched>([this](const MapTouched&) { leave(); });
        on<DisplayTapped>([this](const DisplayTapped&) { leave(); });
        on<MapMoved>([this](const MapMoved&) {
            if (middleOf(tile_) != shownAt_)
                hideOptMenu();
        });
    }

private:
    using State = std::tuple<PlayerId, std::string, std::string, std::string, OccState, PointType, bool,
                             MapEventId, BossId>;

    [[nodiscard]] Vec2 middleOf(Tile tile) const { return world().skyLayer().toStage(world().placeOf(tile)); }

    // A tile without a record is bare land, as the empty state is.
    [[nodiscard]] State stateOfTile() const
    {
        const MapCellData* const cell = getMapCellData(world().state(), tile_);
        if (!cell)
            return {};
        const OverLordData* const owner = getOwnerData(world().state(), *cell);
        const FortData* const fort = getFortData(world().state(), *cell);
        return {cell->ownerId,
                owner ? owner->name : "",
                owner ? owner->familyName : "",
                fort && fort->famdata ? fort->famdata->name : "",
                getOccState(world().state(), *cell),
                cell->pointType,
                cell->stronghold && cell->stronghold->strongHoldNew,
                cell->eventId,
                cell->boss ? cell->boss->bossId : BossId()};
    }

    void chooseAgain()
    {
        again_ = after(0s, [this] { world().visit(tile_); });
    }

    void leave()
    {
        hideOptMenu();
        wanted_.reset();
    }

    void pointAtWanted() const
    {
        const MapOptMenuLayer* const menu = openScreen<MapOptMenuLayer>();
        if (!menu || !wanted_)
            return;
        if (Node* const button = menu->find(lookOf(*wanted_).name))
            pointAt(*button);
    }

    Tile tile_;
    State state_;
    Vec2 shownAt_;
    std::optional<CellButton> wanted_; // until the next touch: an explanation may come before the menu
    Started again_;
    Started pointing_;
};

const OnMap<MenuOnMap> menu(ON_TILE_MAPS);

const CellActions home({{.button = CellButton::Lord, .run = [](Tile) { goCityView(); }}});

} // namespace
} // namespace cell_menu
