// Moving the city to a chosen tile or by chance, and buying the items that it takes.
#include "data/texts.hpp"
#include "engine/ui/lists.hpp"
#include "game/cell_actions.hpp"
#include "game/coordinates.hpp"
#include "game/item_offers.hpp"
#include "game/open/backpack.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "land/move_state.hpp"
#include "model/alliance.hpp"
#include "model/cross_status.hpp"
#include "model/items.hpp"
#include "net/msg/shops.hpp"
#include "net/msg/world.hpp"
#include "world/world_view.hpp"

namespace land {
namespace {

struct MoveItem
{
    ItemUse useType;
    std::string_view line; // the widget that counts it
    std::string_view name; // a text's key
};
constexpr MoveItem MOVE_ITEMS[]{{ITEM_USE_TYPE_MOVECITY, "Text_propnormal35", "FORTLAYER_NEWADDDESC1"_key},
                                {RAND_PLACE_CITYMOVE, "Text_random35", "FORTLAYER_NEWADDDESC2"_key},
                                {ITEM_MOVECITYHIGH, "Text_high35", "FORTLAYER_NEWADDDESC3"_key}};

void showNewHome(const Content&)
{
    const Tile home = majorCityCrood();
    showTips(tr("BACKPACKGE_RAND_MOVE_END", coordinatesText(home)));
    if (WorldMapView* const map = pWorldMap(); map && gameMapKind() == MapKind::Home)
        map->lookMapAt(home);
}

class MoveCityShop : public Screen
{
public:
    MoveCityShop() : Screen("moveCityShop", {.popIn = "bg"})
    {
        send(msg::initShop(CITY_MOVESHOP));
        keepFresh([this] {
            showItemOffers(the<TableView>("Panel_items"), getShopResourceData(CITY_MOVESHOP),
                           [this] { close(); });
        });
    }
};

class FortLayer : public Screen
{
public:
    explicit FortLayer(Tile tile) : Screen("rmLayer", {.popIn = "bg"}), tag_(tile), state_(moveStateAt(tile))
    {
        setText("Text_place", coordinatesText(tile));
        if (session().user.get<CrossStatusPart>().isAway())
            setText("Text_movecity_info", tr("FORTLAYER_TEXT_MOVECITY_INFO"));
        keepFresh([this] {
            for (const MoveItem& item : MOVE_ITEMS) {
                const EtcItemData* const stack = stackFor(item.useType);
                setText(item.line, concat(tr(item.name), " x ", stack ? stack->count : 0));
            }
        });
        leadsTo("Button_about", openMoveCityInfo);
        onClick("Button_add", [this] { openChild<MoveCityShop>(); });
        onClick("Button_Move", [this] { moveHere(); });
        onClick("Button_MoveRandom", [this] {
            moveWith(RAND_PLACE_CITYMOVE, "FORTLAYER_NEWADDDESC10"_key,
                     [](StackId item) { return msg::randPlaceMoveCity(item); });
        });
    }

private:
    void moveHere()
    {
        if (session().user.get<CrossStatusPart>().isAway())
            return showTips(tr("FORTLAYER_TIPS_1"));
        switch (state_) {
        case MoveState::Enable:
        case MoveState::Ishuan:
            return moveNormally();
        case MoveState::IsHigh:
            return moveWith(ITEM_MOVECITYHIGH,
                            isInAllianceMove(tag_) ? "FORTLAYER_NEWADDDESC7"_key
                                                   : "FORTLAYER_NEWADDDESC8"_key,
                            [this](StackId item) { return msg::msgCitymovehigh(tag_, item); });
        case MoveState::LandQuelity:
            showTips(tr("FORTLAYER_NEWADDDESC6"));
            return close();
        case MoveState::Disable:
            return showTips(tr("FORTLAYER_TIAOJIANBUMANZU"));
        case MoveState::LandWall:
            return showTips(tr("FORTLAYER_WALLAWAY"));
        case MoveState::IsAllianceNow:
            return showTips(tr("FORTLAYER_NEWADDDESC9"));
        }
    }

    void moveNormally()
    {
        if (isCaptured())
            return showTips(tr("WORLD_NOT_MOVE_CITY"));
        moveWith(ITEM_USE_TYPE_MOVECITY,
                 isInAllianceMove(tag_) ? "FORTLAYER_NEWADDDESC4"_key : "FORTLAYER_NEWADDDESC5"_key,
                 [this](StackId) {
                     return isInAllianceMove(tag_) ? msg::alliancePeoplemove(tag_) : msg::moveCity(tag_);
                 });
    }

    void moveWith(ItemUse useType, std::string_view question, const std::function<Request(StackId)>& request)
    {
        const EtcItemData* const stack = stackFor(useType);
        if (!stack) {
            openChild<MoveCityShop>();
            return;
        }
        confirm(tr(question), [this, request, item = stack->uid] {
            askInScene(request(item), showNewHome);
            close();
        });
    }

    const Tile tag_;
    const MoveState state_;
};

const CellActions actions({{.button = CellButton::Fort, .run = [](Tile tile) { open<FortLayer>(tile); }}});

} // namespace
} // namespace land
