#include "game/item_offers.hpp"

#include "data/texts.hpp"
#include "engine/base/find.hpp"
#include "game/buy_dialog.hpp"
#include "game/open/backpack.hpp"
#include "game/open/offers.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"

namespace {

const std::map<ItemId, ShopItemData>* waresOf(ShopId shop)
{
    return findIn(session().user.get<ItemsPart>().shopList, int(shop.number()));
}

void showWhatItIs(const Form& cell, ItemId id, std::int64_t count, bool owned)
{
    const ItemRow& item = session().config[id];
    showItem(cell.the("Image_quality"), id, count, ItemTap::Nothing);
    cell.setShown("Text_count", owned || count > 1);
    cell.setText("Text_title", item.name);
    cell.setText("Text_desc", item.describe);
    cell.setShown("Button_use", owned);
    cell.setShown("Panel_buy", !owned);
}

void tellLackOfDiamonds(const Weak<Node>& list, const std::function<void()>& leaves)
{
    confirm(tr("CN2_58"), [list, leaves] {
        jumpToPackageShopView();
        if (list && leaves)
            leaves();
    });
}

void showWare(const Form& cell, const WareOffer& offer, const Weak<Node>& list,
              const std::function<void()>& leaves)
{
    const ShopItemData& ware = offer.ware;
    showWhatItIs(cell, ware.defid, ware.amount, false);
    cell.setText("Text_price", ware.price);
    const ShopEntry entry{.shop = offer.shop,
                          .uid = GoodsId(ware.uid),
                          .defid = ware.defid,
                          .price = ware.price,
                          .left = ware.limit > 0 ? std::optional(ware.limit - ware.buyed) : std::nullopt};
    cell.setText("Button_buy", tr(termsOf(offer.shop).usesAtOnce ? "USE_BUY_WEAR"_key : "BACKPACK_BUY"_key));
    cell.onClick("Button_buy", [entry, list, leaves] {
        if (entry.price <= session().user.wealth.diamond)
            showBackpackBuy(entry);
        else
            tellLackOfDiamonds(list, leaves);
    });
}

} // namespace

std::vector<ItemOffer> getShopResourceDataByType(ShopId shop, int itemType)
{
    const auto* const wares = waresOf(shop);
    if (!wares)
        return {};
    const bool any = itemType == ITEM_USE_TYPE_NONE;
    const auto isSold = [&](ItemId item) {
        const auto ware = wares->find(item);
        return ware != wares->end() && (any || ware->second.itemtype == itemType);
    };
    const ItemsPart& items = session().user.get<ItemsPart>();
    std::vector<EtcItemData> owned;
    for (const auto& [uid, stack] : items.pkg)
        if (isSold(stack.defid) || (!any && session().config[stack.defid].useType == itemType))
            owned.push_back(stack);
    std::ranges::stable_sort(owned, {}, &EtcItemData::defid);
    std::vector<ItemOffer> offers(owned.begin(), owned.end());
    for (const auto& [item, ware] : *wares)
        if (isSold(item) && items.countOf(item) == 0)
            offers.emplace_back(WareOffer{shop, ware});
    return offers;
}

std::vector<ItemOffer> getShopResourceData(ShopId shop)
{
    std::vector<ItemOffer> offers;
    if (const auto* const wares = waresOf(shop))
        for (const auto& [item, ware] : *wares)
            offers.emplace_back(WareOffer{shop, ware});
    return offers;
}

void showItemOffers(TableView& table, std::vector<ItemOffer> offers, std::function<void()> leaves)
{
    const auto showOffer = [&table, then = std::move(leaves)](const Form& cell, const ItemOffer& offer) {
        if (const auto* const stack = std::get_if<EtcItemData>(&offer)) {
            showWhatItIs(cell, stack->defid, stack->count, true);
            cell.onClick("Button_use", [uid = stack->uid] { openItemUse(uid); });
        } else {
            showWare(cell, std::get<WareOffer>(offer), Weak<Node>(&table), then);
        }
    };
    showEach(table, std::move(offers), showOffer);
}
