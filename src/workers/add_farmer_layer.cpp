// The items that hire workers for a time: used if the lord has them, else bought and used at once.
#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "game/building_options.hpp"
#include "game/item_offers.hpp"
#include "game/open/workers.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "net/msg/shops.hpp"

#include <algorithm>

namespace workers {
namespace {

const std::map<StackId, EtcItemData>& backpack()
{
    return session().user.get<ItemsPart>().pkg;
}

// The shop's goods; what the lord has of them takes their place.
std::vector<ItemOffer> offers()
{
    std::vector<ItemOffer> all = getShopResourceData(FARMERSHOP_TYPE);
    for (ItemOffer& offer : all) {
        const ItemId item = std::get<WareOffer>(offer).ware.defid;
        const auto owned =
            std::ranges::find(backpack(), item, [](const auto& stack) { return stack.second.defid; });
        if (owned != backpack().end())
            offer = owned->second;
    }
    return all;
}

class AddFarmerLayer : public Screen
{
public:
    AddFarmerLayer() : Screen("addFarmerLayer", {.popIn = "bg"})
    {
        onClick("close", [this] { close(); });
        send(msg::initShop(FARMERSHOP_TYPE));
        keepFresh([this] { showItemOffers(the<TableView>("Panel_items"), offers(), [this] { close(); }); });
        on(MsgCode::ROLE_BACKPACK_ITEM_ADD, [this](const Content&) { stacks_ = backpack(); });
        on(MsgCode::ROLE_BACKPACK_ITEM_CHANGE,
           [this](const Content& c) { tellUse(ItemId(c["iteminfo"]["defId"].toInt())); });
        on(MsgCode::ROLE_BACKPACK_ITEM_REMOVE, [this](const Content& c) {
            if (const auto last = stacks_.find(StackId(c["uid"].toInt())); last != stacks_.end())
                tellUse(last->second.defid);
        });
    }

private:
    void tellUse(ItemId id)
    {
        const ItemRow* const item = session().config.find(id);
        if (!item || item->useType != ITEM_USE_TYPE_BUFF)
            return;
        showTips(item->describe);
        close();
    }

    std::map<StackId, EtcItemData> stacks_ = backpack(); // a removal doesn't name its item
};

const Provides items(openAddFarmerLayer, [] { open<AddFarmerLayer>(); });

const DisplayButtons button({{.name = "addfarmerBtn", .open = [] { openAddFarmerLayer(); }}});

const BuildingOptions option({{.id = BTN_BUFFFARMER,
                               .icon = "icon/option-worker-boost",
                               .caption = {"BUILDRESSPEEDTITLE"_key, "light-green"},
                               .open = [](PlotId) { openAddFarmerLayer(); }}});

} // namespace
} // namespace workers
