// The shop of all that costs money: packages, the ways to two other windows of offers, and diamonds.
#include "data/number_text.hpp"
#include "data/profile.hpp"
#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "game/actors/effects.hpp"
#include "game/open/offers.hpp"
#include "game/open/vip.hpp"
#include "game/products.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/motion.hpp"
#include "kit/screen.hpp"
#include "model/feature_buttons.hpp"
#include "net/msg/statistics.hpp"
#include "net/msg/welfare.hpp"

namespace shops {
namespace {

// The last list of packages from the server. It is kept with the player's data and not in the
// window, so a redraw after a purchase needs no new request.
struct PackageShopDatas
{
    std::vector<PackageRecord> list;
};

// Each message brings the whole list: the old one is cleared first, so a package that the server
// no longer names disappears.
void takePackages(Session& session, const Content& c)
{
    auto& list = session.user.get<PackageShopDatas>().list;
    list.clear();
    for (const Json record : c["list"])
        list.emplace_back(record, session.device.clock);
}
// PackageShopView listens to the same message and reads the stored list while drawing, so this
// handler has to run before the window's own.
const Handles packages({{MsgCode::PACKAGE_SHOP_INIT, takePackages}});

// The way to another window.
struct SpecialCell
{
    // This is a text key, translated only when the cell is filled. It and the picture point at
    // literals, so cells can be copied and kept without owning any text.
    std::string_view title;
    std::string_view picture;
    // 0 means that there is no amount to show.
    std::int64_t diamond = 0;
    // The bonus in percent; 0 hides it, and the diamonds as well.
    std::int64_t discount = 0;
    // A plain function pointer, so the lambdas that fill it can't capture anything.
    void (*open)();
};

// Gives none, one or two cells. Their order counts, since the first goes into the left-hand slot
// of addSpecialCells() and the last into the other.
std::vector<SpecialCell> specialCellsOf(const Json& shop)
{
    std::vector<SpecialCell> cells;
    if (session().device.profile.isChannelPackage())
        return cells;
    // Three conditions: the server sends the offer, the feature is open to this player, and some
    // code has provided the window. Without the last test a tap could call an empty function.
    if (shop.has("vip") && isFeatureOpen(OpenButtonID_VipPremium) && openVipPremiumView) {
        // Two figures in one text, diamonds and then percent: "500,20" gives 500 and 20, "500"
        // gives 500 and 0. A part that is absent or not a number counts as 0, and with 0 diamonds
        // the percent is dropped too, so "0,20" gives 0 and 0.
        const std::string figures = shop["vip"]["cd"].toText();
        const std::vector<std::string_view> parts = split(figures, ',');
        const auto figure = [&parts](std::size_t i) {
            return i < parts.size() ? parseInt(parts[i]).value_or(0) : 0;
        };
        cells.push_back({"PACKAGESHOPVIEW_PANEL_BOUNSCELLLONG_TEXT_TITLE_P1"_key, "offer-tile/vip-offers",
                         figure(0), figure(0) == 0 ? 0 : figure(1), [] { openVipPremiumView(); }});
    }
    if (isFeatureOpen(OpenButtonID_Bonus) && openInitNewActivityWealView) {
        // The fund's first figure only switches the bonus on or off: [1, 30] shows +30%, [0, 30]
        // shows nothing. Its cell has no diamonds, hence the fixed 0 below.
        const Json fund = shop["fund"]["multiplying"];
        cells.push_back({"PACKAGESHOPVIEW_PANEL_BOUNSCELLLONG_TEXT_TITLE_P2"_key, "offer-tile/growth-fund", 0,
                         fund.at(0).toInt() == 0 ? 0 : fund.at(1).toInt(),
                         [] { openInitNewActivityWealView(OpenButtonID_None); }});
    }
    return cells;
}

void setSpecialItemCell(Node& node, const SpecialCell& special)
{
    const Form cell(node);
    cell.setText("Text_title", tr(special.title));
    cell.setPicture("Image_picture", special.picture);
    // Diamonds appear only beside a bonus: 500 with 20 shows both panels, 500 with 0 shows
    // neither. The texts are written in either case, because a hidden panel does no harm.
    cell.setShown("Panel_diamond", special.diamond > 0 && special.discount > 0);
    cell.setText("Text_diamond", special.diamond);
    cell.setShown("Panel_bonus", special.discount > 0);
    cell.setText("Text_bonus", concat('+', percentText(special.discount)));
    // The whole panel and its button do the same. The function pointer is copied into the handler,
    // since `special` refers to an entry of specialCells_ that the next reply replaces.
    for (const std::string_view tapped : {"Panel_tap", "Button_recharge"})
        cell.onClick(tapped, [cell, opened = special.open] {
            cell.setShown("ImageView_new", false);
            // The glow has faded to nothing after an earlier tap, so its opacity is set back to 1
            // before it fades again.
            Node& glow = cell.the<Node>("Image_onSelect");
            glow.setVisible(true);
            glow.setOpacity(1);
            glow.run(act::fadeOut(3s));
            opened();
        });
}

// Builds one diamond product for both windows of this file; the caller puts it into its own panel.
NodePtr makeDiamondCell(const RechargeData& product)
{
    NodePtr node = loadLayout("Panel_diamondCell");
    node->setName(concat("diamonds_", product.id));
    const Form cell(*node);
    cell.setPicture("Image_icon", heapOf(product));
    // A product with a limit of 3 is marked hot but not "only once"; a limit of 1 shows both
    // marks, and 0 shows neither.
    cell.setShown("Image_hot", product.limit > 0);
    cell.setShown("Text_diamondOnlyOnce", product.limit == 1);
    cell.setText("Text_base", product.diamond);
    cell.setShown("Text_give", bonusOf(product) > 0);
    cell.setText("Text_give", concat('+', numberText(bonusOf(product))));
    cell.setText("Button_buy", priceTextOf(product));
    buyOnTap(cell, "Button_buy", product);
    return node;
}

// Visits and clicks are stamped with the server's clock, so that the times in both kinds of report
// can be compared.
std::int64_t now()
{
    return session().serverClock.now().count();
}

// Asks for the shop when it opens and again on each new day. The reply renews the special cells
// and redraws everything, while a recharge redraws from what is already held.
class PackageShopView : public Screen
{
public:
    PackageShopView() : Screen("packageShopView", {.popIn = "Image_frameBg", .backdropCloses = false})
    {
        on(MsgCode::PACKAGE_SHOP_INIT, [this](const Content& shop) {
            // Any other `opt` leaves the special cells and the rows on screen as they are.
            if (shop["opt"].toInt() != 0)
                return;
            // Kept for later redraws, because initDatas() also runs after a recharge, whose
            // message isn't read for them.
            specialCells_ = specialCellsOf(shop);
            initDatas();
        });
        on(MsgCode::RECHARGE, [this](const Content&) { initDatas(); });
        askForPacks();
        onNewDay([this] { askForPacks(); });
    }

private:
    void askForPacks() { send(msg::InitPackageShop(), {.waits = true}); }

    void onExit() override
    {
        session().send(msg::analysisHelpPackageShopTime(startTime_, now()));
        Screen::onExit();
    }

    // Rebuilds all rows in a fixed order: first-recharge packages from last to first, the special
    // cells, the other packages as the server sent them, then the diamonds. A list of A, B, C, D
    // with A and C for the first recharge becomes C, A, special cells, B, D, diamonds.
    void initDatas()
    {
        const Vec2 place = list().offset(); // who has just bought something stays where it was
        list().clear();
        const auto& all = session().user.get<PackageShopDatas>().list;
        for (auto package = all.rbegin(); package != all.rend(); ++package)
            if (package->packageType == PackageRecord::PACKAGE_SHOP_ITEM_FIRST_RECHARGE)
                addPackage(*package);
        addSpecialCells();
        for (const PackageRecord& package : all)
            if (package.packageType != PackageRecord::PACKAGE_SHOP_ITEM_FIRST_RECHARGE)
                addPackage(package);
        NodePtr diamonds = loadLayout("Panel_diamondCells");
        for (const RechargeData& product : diamondProducts())
            Form(*diamonds).the("Panel_cells").add(makeDiamondCell(product));
        // All diamonds share one row of the list. The scroll position is restored after it, once
        // the list has its full length again.
        list().insert(std::move(diamonds));
        list().scrollTo(place);
    }

    void addPackage(const PackageRecord& package)
    {
        // The number is copied because the next PACKAGE_SHOP_INIT clears the list that `package`
        // belongs to, while the cell may still hold this function.
        const auto report = [rid = int(package.rid)] {
            session().send(msg::analysisHelpPackageShopClick(now(), rid));
        };
        // A package for which no cell is made simply gets no row.
        if (NodePtr cell = makePackageCell(package, report))
            list().insert(std::move(cell));
    }

    void addSpecialCells()
    {
        if (specialCells_.empty())
            return;
        const Form row(list().insert(loadLayout("Panel_BounsCells")));
        row.setShown("Panel_second", specialCells_.size() > 1);
        // With a single cell, front() and back() are the same one: the second panel is filled with
        // it too, but stays hidden.
        setSpecialItemCell(row.the("Panel_first"), specialCells_.front());
        setSpecialItemCell(row.the("Panel_second"), specialCells_.back());
    }

    ListView& list() { return the<ListView>("Panel_itemList"); }

    // Set while the window is being built, so the time reported in onExit() includes the wait for
    // the first reply.
    const std::int64_t startTime_ = now();
    std::vector<SpecialCell> specialCells_;
};

// Diamonds alone, the dearest first.
class DiamondShopView : public Screen
{
public:
    // Draws at once from the products at hand and sends no request of its own; a recharge draws
    // them anew.
    DiamondShopView() : Screen("diamondShopView", {.popIn = "bg"})
    {
        on(MsgCode::RECHARGE, [this](const Content&) { showProducts(); });
        showProducts();
    }

private:
    void showProducts()
    {
        const std::vector<RechargeData> products = diamondProducts();
        // Without this, each recharge would add a second set of cells below the first.
        the("Panel_cells").removeChildren();
        for (auto product = products.rbegin(); product != products.rend(); ++product)
            the("Panel_cells").add(makeDiamondCell(*product));
    }
};

const Provides shop(jumpToPackageShopView, [] { open<PackageShopView>(); });

// Puts six sample products into the session before opening the window. The counter serves as key,
// id and icon: 99 cents becomes product 1 with 200 diamonds, 9999 cents product 6 with 20000.
const GalleryEntry diamondsAlone("Diamonds alone", [] {
    std::int64_t heap = 0;
    for (const std::int64_t cents : {99, 499, 999, 1999, 4999, 9999}) {
        RechargeData& product = session().user.get<RechargePart>().recharge[++heap];
        product.id = heap;
        product.rmb = cents;
        product.diamond = 2 * (cents + 1);
        product.icon = concat(heap);
    }
    open<DiamondShopView>();
});

void entice(Node& button)
{
    wobble(button);
    Node& flash = button.add(createAnimation("NewActivityBtn1", playButtonActivity));
    flash.setPosition(button.bounds().centre());
}

const DisplayButtons
    buttons({{.name = "allotBtn_diamond", .open = [] { jumpToPackageShopView(); }},
             {.name = "rechargeBtn", .open = [] { jumpToPackageShopView(); }, .made = entice}});

} // namespace
} // namespace shops
