// Giving up land or a fort, changing one's mind, and being led to land that could go.
#include "data/texts.hpp"
#include "game/cell_actions.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "land/strongholds.hpp"
#include "net/msg/forts.hpp"
#include "net/msg/world.hpp"
#include "world/world_view.hpp"

namespace land {
namespace {

class GiveupMessageBox : public Screen
{
public:
    explicit GiveupMessageBox(Tile tile)
        : Screen("Giveup_messageBox", {.popIn = "msgBox", .backdropCloses = false})
    {
        const LandRow& row = landAt(tile);
        const BastionData* const stronghold = strongholdAt(tile);
        setText("Text_land",
                stronghold ? stronghold->name : concat(row.name, ' ', tr("USE_LEVEL", row.landlv)));
        setPicture("Image_subject", stronghold ? "map/stronghold" : "icon/flag-white");
        if (stronghold && stronghold->state != BASTION_NORMAL)
            setText("Text_4", concat(tr("NEWWORLD_GIVE_UP_PS"), '\n', tr("STRONGHOLD_UNFINISHED")));
        setPrice(the<Node>("btn_NowGiveUp"), priceToGiveUp(session().config, row));
        orders("btn_NowGiveUp", msg::giveupNow(tile));
        orders("btn_giveup", msg::dropPoint(tile));
    }

private:
    void orders(std::string_view button, const Request& request)
    {
        onClick(button, [this, request] {
            session().send(request);
            close();
        });
    }
};

// A lord who may hold no more is shown the land that the server suggests.
class SuggestedLand : public MapFeature
{
public:
    explicit SuggestedLand(WorldMapView& view) : MapFeature(view)
    {
        on(MsgCode::RAND_LANDINFO, [this](const Content& c) {
            if (const Tile tile = readTile(c); tile.x >= 0 && tile.y >= 0)
                leadTo(tile);
        });
    }

private:
    void leadTo(Tile tile)
    {
        closeScreens();
        world().lookMapAt(tile);
        held_ = world().hold();
        opening_ = after(0.5s, [tile] {
            session().signals.raise(CellButtonWanted{tile, CellButton::GiveUp});
        });
        releasing_ = after(1s, [this] { held_.reset(); });
    }

    Scoped held_;
    Started opening_;
    Started releasing_;
};
const OnMap<SuggestedLand> suggestions(ON_WORLD_MAP);

// The same request begins it and calls it off, so no second tap may come before the answer.
void giveUpOrKeepFort(Tile tile)
{
    askInScene(msg::GiveUpCancelFortress(tile), {});
}

void giveUpFort(Tile tile)
{
    confirm(
        tr("WORLD_GIVE_UP_LAND1"), [tile] { giveUpOrKeepFort(tile); },
        [tile] {
            const MapCellData* const cell = getMapCellData(gameMap(), tile);
            const FortData* const fort = cell ? getFortData(gameMap(), *cell) : nullptr;
            return fort && fort->famdata && fort->famdata->mine && !fort->abandonTime;
        });
}

const CellActions
    actions({{.button = CellButton::GiveUp, .run = [](Tile tile) { open<GiveupMessageBox>(tile); }},
             {.button = CellButton::GiveUpCancel,
              .run = [](Tile tile) { session().send(msg::cancelDropPoint(tile)); }},
             {.button = CellButton::GiveUpFortress, .run = giveUpFort},
             {.button = CellButton::GiveUpCancelFortress, .run = giveUpOrKeepFort}});

} // namespace
} // namespace land
