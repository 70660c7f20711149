// The items that hire workers for a time: used if the lord has them, else bought and used at once.
#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "game/building_options.hpp"
#include "game/item_offers.hpp"
#include "game/open/workers.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "model/events.hpp"
#include "net/msg/shops.hpp"

#include <algorithm>

namespace workers {
namespace {

class AddFarmerLayer : public Screen
{
public:
    AddFarmerLayer() : Screen("addFarmerLayer", {.popIn = "bg"})
    {
        on(MsgCode::SHOP_INIT, [this](const Content& c) { takeList(c); });
        send(msg::initShop(FARMERSHOP_TYPE));
        keepFresh([this] { showItemOffers(the<TableView>("Panel_items"), offers(), [this] { close(); }); });
        on(MsgCode::ROLE_BACKPACK_ITEM_CHANGE,
           [this](const Content& c) { tellUse(ItemId(c["iteminfo"]["defId"].toInt())); });
        on<StackUsedUp>([this](const StackUsedUp& gone) { tellUse(gone.item); });
    }

private:
    void takeList(const Content& c)
    {
        if (ShopId(c["shopId"].toInt()) != FARMERSHOP_TYPE)
            return;
        wares_.clear();
        for (const Json entry : c["list"])
            if (const ShopItemData ware(entry); session().config.find(ware.defid))
                wares_.push_back(ware);
    }

    // In the shop's order; what the lord has of its goods takes their place.
    [[nodiscard]] std::vector<ItemOffer> offers() const
    {
        const auto& backpack = session().user.get<ItemsPart>().pkg;
        std::vector<ItemOffer> all;
        for (const ShopItemData& ware : wares_) {
            const auto owned =
                std::ranges::find(backpack, ware.defid, [](const auto& stack) { return stack.second.defid; });
            if (owned == backpack.end())
                all.emplace_back(WareOffer{FARMERSHOP_TYPE, ware});
            else
                all.emplace_back(owned->second);
        }
        return all;
    }

    void tellUse(ItemId id)
    {
        const ItemRow* const item = session().config.find(id);
        if (!item || item->useType != ITEM_USE_TYPE_BUFF)
            return;
        showTips(item->describe);
        close();
    }

    std::vector<ShopItemData> wares_;
};

const Provides items(openAddFarmerLayer, [] { open<AddFarmerLayer>(); });

const DisplayButtons button({{.name = "addfarmerBtn", .open = [] { openAddFarmerLayer(); }}});

const BuildingOptions option({{.id = BTN_BUFFFARMER,
                               .icon = "icon/option-worker-boost",
                               .caption = {"BUILDRESSPEEDTITLE"_key, "light-green"},
                               .open = [](PlotId) { openAddFarmerLayer(); }}});

} // namespace
} // namespace workers
