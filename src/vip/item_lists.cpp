/*
 * Shows the items that raise VIP points, VIP time, energy or march size, in two windows built on
 * one layout. The first is described by a constant ItemKind and draws from the shop data held in
 * the session; for march size that shop is requested before the window opens. The second requests
 * the VIP shop itself, keeps its own list of wares and counts purchases into it as the replies
 * arrive. Gallery entries fill the session's shop data with samples and then open the first
 * window.
 */
#include "vip/item_lists.hpp"

#include "data/texts.hpp"
#include "game/buy_dialog.hpp"
#include "game/item_offers.hpp"
#include "game/open/marches.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "net/msg/shops.hpp"
#include "net/process.hpp"

namespace vip {
namespace {

// Windows keep a reference to their kind and compare its address, so a kind has to be one of the
// constants below, not a temporary or a copy.
struct ItemKind
{
    ShopId shop;
    int itemType;
    std::string_view title; // texts' keys
    std::string_view hint;
    std::string_view picture;
};
constexpr ItemKind TIME{VIPSHOP_TYPE, ITEM_USE_TYPE_VIPTIME, "VIPSHOPVIEW_VIP_TIME_LIMIT"_key,
                        "VIPSHOPVIEW_TIME_ITEM"_key, "icon/week-card"};
constexpr ItemKind POINTS{VIPSHOP_TYPE, ITEM_USE_TYPE_VIPEXP, "VIP_POINTS"_key, "VIP_POINTS"_key, "icon/vip"};
constexpr ItemKind ENERGY_ITEMS{POWERSHOP_TYPE, ITEM_USE_TYPE_ENERGY, "VIP_POWER_SHOP"_key,
                                "VIPSHOPVIEW_HP_ITEM"_key, "icon/stamina"};
constexpr ItemKind MARCH_SIZE{ARMY_ADD_TYPE, ITEM_USE_TYPE_NONE, "VIP_EXPEDITION_UPPER"_key,
                              "VIPSHOPVIEW_MARCH_ITEM"_key, "icon/rally"};

// What the lord has of a kind of item, and what a shop sells of it.
class VipShopView : public Screen
{
public:
    explicit VipShopView(const ItemKind& kind) : Screen("vipShopView", {.popIn = "bg"})
    {
        setText("title", tr(kind.title));
        setText("Text_hint", tr(kind.hint));
        setPicture("Image_kind", kind.picture);
        // The callback outlives the constructor and holds kind by reference, which works because
        // the constants last as long as the program.
        keepFresh([this, &kind] {
            const bool vipRuns = !session().user.vip.vipTime.over(session().device.clock);
            // The lit picture needs both a kind from the VIP shop and VIP time that is still
            // running, so it stays hidden for energy and march size.
            setShown("Image_lit", kind.shop == VIPSHOP_TYPE && vipRuns);
            showItemOffers(the<TableView>("Image_tableView"),
                           getShopResourceDataByType(kind.shop, kind.itemType), [this] { close(); });
        });
        // Compared by address, not by content: a copy of MARCH_SIZE with equal fields would leave
        // the window open after use.
        if (&kind == &MARCH_SIZE)
            closeAfterUse();
    }

private:
    void closeAfterUse()
    {
        using enum MsgCode;
        for (const MsgCode code : {ROLE_BACKPACK_USE, ROLE_BACKPACK_ITEM_ADD, ROLE_BACKPACK_ITEM,
                                   ROLE_BACKPACK_ITEM_REMOVE, ROLE_BACKPACK_ITEM_CHANGE})
            on(code, [this](const Content& c) {
                // Backpack messages have other causes too, such as items being added. Closing
                // waits for one whose cause is the use of an item.
                if (causeOf(c) == Process::ItemUsed)
                    close();
            });
    }
};

// So many of each a day, used at once.
class NewvipShopView : public Screen
{
public:
    NewvipShopView() : Screen("vipShopView", {.popIn = "bg"})
    {
        setText("title", tr("VIPVIEW_TITLE"));
        setText("Text_hint", tr("NEWVIPVIEW_DESCREFLASH"));
        setPicture("Image_kind", POINTS.picture);
        on(MsgCode::SHOP_INIT, [this](const Content& c) { takeList(c); });
        // A purchase changes counts but not the number of wares, so redrawing the cells is enough.
        // The redraw also renews the entry that each buy button holds.
        on(MsgCode::SHOP_BUY, [this](const Content& c) {
            for (ShopItemData& ware : wares_)
                if (ware.uid == c["id"].toInt())
                    ware.buyed += int(c["amount"].toInt());
            the<TableView>("Image_tableView").refresh();
        });
        askForList();
        // The limits are daily, so the counts kept here are stale after midnight; the new list
        // replaces them.
        onNewDay([this] { askForList(); });
    }

private:
    void askForList() { send(msg::initShop(VIPSHOP_TYPE)); }

    void takeList(const Content& c)
    {
        // Lists of other shops arrive under the same message code and must not replace the wares.
        if (ShopId(c["shopId"].toInt()) != VIPSHOP_TYPE)
            return;
        wares_.clear();
        for (const Json entry : c["list"])
            if (const ShopItemData ware(entry);
                ware.itemtype == ITEM_USE_TYPE_VIPEXP && session().config.find(ware.defid))
                wares_.push_back(ware);
        the<TableView>("Image_tableView").show(int(wares_.size()), [this](Node& cell, int place) {
            setVipCell(cell, wares_[std::size_t(place)]);
        });
    }

    static void setVipCell(Node& node, const ShopItemData& ware)
    {
        const Form cell(node);
        const ItemRow& item = session().config[ware.defid];
        // With a limit of 5 and 3 bought, 2 are left and the button works. At 0 it changes its
        // caption and goes inactive.
        const int left = ware.limit - ware.buyed;
        node.setName(concat("ware_", item.id.number()));
        showItem(cell.the("Image_quality"), item.id, {}, ItemTap::Nothing);
        cell.setText("Text_title", item.name);
        cell.setText("Text_desc", concat(item.describe, '\n', tr("EVENT_FREENUM"), left));
        cell.setText("Text_price", ware.price);
        cell.setText("Button_buy", tr(left > 0 ? "USE_BUY_WEAR"_key : "NEWVIPVIEW_HAVENOITEMS"_key));
        cell.setActive("Button_buy", left > 0);
        // Copied into the tap handler, so it does not depend on wares_, which takeList may clear
        // while the cell is still there.
        const ShopEntry entry{VIPSHOP_TYPE, GoodsId(ware.uid), ware.defid, ware.price, left};
        cell.onClick("Button_buy", [entry] { showBackpackBuy(entry); });
    }

    std::vector<ShopItemData> wares_;
};

const Provides marchSize(openMarchSizeShop, [] {
    askInScene(msg::initShop(ARMY_ADD_TYPE).via(Route::Map),
               [](const Content&) { open<VipShopView>(MARCH_SIZE); });
});

// Writes priced items of the wanted use type into the session's own shop list, where the window
// looks for them. Entries are keyed by item id, so opening a sample twice overwrites them and adds
// no duplicates.
void openSample(const ItemKind& kind)
{
    auto& shop = session().user.get<ItemsPart>().shopList[int(kind.shop.number())];
    for (const ItemRow& item : session().config.all<ItemRow>())
        if (item.useType == kind.itemType && item.price > 0) {
            ShopItemData& ware = shop[item.id];
            ware.defid = item.id;
            ware.itemtype = kind.itemType;
            ware.price = item.price;
        }
    open<VipShopView>(kind);
}
const GalleryEntry pointItems("Items: VIP points", [] { openSample(POINTS); });
const GalleryEntry energyItems("Items: energy", [] { openSample(ENERGY_ITEMS); });

} // namespace

void openTimeItems()
{
    open<VipShopView>(TIME);
}

// Leads to the window with daily limits. The POINTS kind opens a VipShopView just from the
// gallery; here it lends its picture.
void openPointsShop()
{
    open<NewvipShopView>();
}

} // namespace vip
