// The market's hall, and a city-state's: a tab for each shop that the server has open, and the goods of one
// of them.
#include "data/config/map.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/building_options.hpp"
#include "game/buy_dialog.hpp"
#include "game/cell_actions.hpp"
#include "game/open/backpack.hpp"
#include "kit/icons.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "model/city.hpp"
#include "net/msg/shops.hpp"
#include "shops/wares.hpp"

#include <cmath>

namespace shops {
namespace {

constexpr double LEAST_BARGAIN = 80; // per cent of the price: above it there is no badge

// One bargain, bought with one tap.
class Goldshopcell : public Screen
{
public:
    Goldshopcell(ShopId shop, const Ware& ware) : Screen("GoldShopcell", {.popIn = "bg"})
    {
        const ItemRow& item = session().config[ware.item];
        showItem(the("Image_boxbg"), ware.item, ware.num, ItemTap::Nothing);
        setText("item_name", item.name);
        setText("item_describe", item.describe);
        setPicture("Image_price", getItemIcon(ware.currency));
        setText("Text_price", ware.price);
        setActive("Button_buy", !ware.bought);
        onClick("Button_buy", [this, shop, id = ware.id] {
            send(shop == GOLD_SHOP_VIEW_MYSTERY ? msg::GoldshopBuy(id) : msg::CityStatebaackShopbuy(id),
                 {.closes = true});
        });
    }
};

void showWare(Node& node, const Ware& ware, bool isBargain)
{
    const Form cell(node);
    node.setName(concat("ware_", ware.item.number()));
    showItem(cell.the("Image_box"), ware.item, ware.num > 1 ? std::optional(ware.num) : std::nullopt,
             ItemTap::Nothing);
    cell.setText("item_name", session().config[ware.item].name);
    cell.setPicture("no_dimond", getItemIcon(ware.currency));
    cell.setText("dimondNums_new", shortNumber(ware.price));
    cell.setShown("dimondNums_old", isBargain && ware.currency == DIAMOND_GET && ware.price < ware.fullPrice);
    cell.setText("dimondNums_old", ware.fullPrice);
    cell.setShown("zhe_kou", ware.paidPercent <= LEAST_BARGAIN && !ware.bought);
    cell.setText("zhe_kou_nums", tr("GOLDSHOPVIEW_OFF", std::lround(100 - ware.paidPercent)));
    cell.setShown("DITU", ware.bought);
    const bool locked = ware.level > townCentreLevel();
    cell.setShown("Panel_level", locked);
    cell.setText("Text_Level", tr("GOLD_SHOP_VIEW_CENTERLEVEL", ware.level));
    cell.setShown("Panel_limit", ware.left && !locked);
    cell.setText("Text_limitNum", tr("LABEL_AND_VALUE", tr("ALLIANCESHOP_BUY_LIMIT"), ware.left.value_or(0)));
}

class GoldShopView : public Screen
{
public:
    // At a city-state, with only the shops that it keeps.
    explicit GoldShopView(std::optional<Tile> cityState = {}) : Screen("GoldShopView", {.popIn = "bg"})
    {
        onClick("reflash_btn", [this] { refresh(); });
        the<TableView>("ScrollView_1").onTap([this](int place) { offer(shelf_->wares[std::size_t(place)]); });
        listen();
        keepFresh([this] { showHeader(); });
        onNewDay([this] { // some goods are sold by the day
            if (wanted_)
                choose(*wanted_);
        });
        if (cityState)
            askForShopsOf(*cityState);
        else
            askForShops();
    }

private:
    void askForShops()
    {
        ask(msg::allstoreinit(), [this](const Content& c) {
            initstoreBtn(c["res"]);
            if (wanted_)
                return; // a city-state's, which was listed earlier and tapped
            const HallShop* const first = firstOf(c["res"]);
            choose(first ? *first : *findHallShop(NORMALSHOP_TYPE));
        });
        const UnionCityRow& first = *session().config.all<UnionCityRow>().begin();
        ask(msg::CityStateShopInit({first.x, first.y}), [this](const Content& c) { initstoreBtn(c["res"]); });
    }

    void askForShopsOf(Tile cityState)
    {
        setText("title", tr("SERVANT_BUTTON_STATESHOP"));
        ask(msg::CityStateShopInit(cityState), [this](const Content& c) {
            initstoreBtn(c["res"]);
            if (const HallShop* const first = firstOf(c["res"]))
                choose(*first);
        });
    }

    void listen()
    {
        using enum MsgCode;
        on(SHOP_INIT, [this](const Content& c) { takeList(ShopId(c["shopId"].toInt()), c); });
        on(CITYSTATE_SHOPLIST, [this](const Content& c) { takeList(PRESTIGE_SHOP_TYPE, c); });
        for (const MsgCode code : {GOLD_SHOP_INIT, GOLD_SHOP_REFLASH})
            on(code, [this](const Content& c) { takeList(GOLD_SHOP_VIEW_MYSTERY, c); });
        for (const MsgCode code : {CITYSTATE_BLACKLIST, CITYSTATE_BLACKSHOPRFALSH, CITYSTATE_BLACKSHOPBUY})
            on(code, [this](const Content& c) { takeList(GOLD_SHOP_VIEW_BLACK, c); });
        on(GOLDSHOP_BUY, [this](const Content& c) {
            for (const Json offer : c["list"])
                if (Ware* const ware = find(offer["id"]); ware && shelf_->shop->id == GOLD_SHOP_VIEW_MYSTERY)
                    ware->bought = true;
            the<TableView>("ScrollView_1").refresh();
        });
        on(SHOP_BUY, [this](const Content& c) {
            if (Ware* const ware = find(c["id"]); ware && ware->left)
                *ware->left -= int(c["amount"].toInt());
            the<TableView>("ScrollView_1").refresh();
        });
    }

    Ware* find(const Json& id)
    {
        if (!shelf_)
            return nullptr;
        const auto found = std::ranges::find(shelf_->wares, GoodsId(id.toInt()), &Ware::id);
        return found == shelf_->wares.end() ? nullptr : &*found;
    }

    void initstoreBtn(const Json& ids)
    {
        for (const Json id : ids) {
            const HallShop* const shop = findHallShop(ShopId(id.toInt()));
            if (!shop || std::ranges::count(tabs_, shop) > 0)
                continue;
            NodePtr tab = copyOf(the<Node>("shore_btn"));
            tab->setName(tabName(*shop));
            Form(*tab).setText("Text_tab", tr(shop->tab));
            the("Panel_tabs").add(std::move(tab));
            onClick(tabName(*shop), [this, shop] { choose(*shop); });
            tabs_.push_back(shop);
        }
    }

    static const HallShop* firstOf(const Json& ids)
    {
        for (const Json id : ids)
            if (const HallShop* const shop = findHallShop(ShopId(id.toInt())))
                return shop;
        return nullptr;
    }

    static std::string tabName(const HallShop& shop) { return concat("shop_", shop.id.number()); }

    void choose(const HallShop& shop)
    {
        wanted_ = &shop;
        const auto ended = [this](Outcome outcome) {
            if (outcome != Outcome::Answered && shelf_)
                wanted_ = shelf_->shop; // whose goods are still on show
        };
        asking_ = keep(
            askServer(shop.listRequest(), {}, tappedWidget().get(), {.wheelOver = this, .ended = ended}));
    }

    // The list of a shop that the player has left, or never asked for, is none of the hall's business.
    void takeList(ShopId shop, const Content& c)
    {
        if (!wanted_ || wanted_->id != shop)
            return;
        const bool isOther = !shelf_ || shelf_->shop != wanted_;
        shelf_.emplace(*wanted_, c, session().device.clock);
        auto& grid = the<TableView>("ScrollView_1");
        grid.show(int(shelf_->wares.size()), [this](Node& cell, int place) {
            showWare(cell, shelf_->wares[std::size_t(place)], shelf_->shop->sellsBargains());
        });
        if (isOther)
            grid.scrollToStart();
        for (const HallShop* const tab : tabs_)
            the<Button>(tabName(*tab)).setChosen(tab == wanted_);
        setShown("Panel_restock", shelf_->restocked.has_value());
        if (shelf_->restocked)
            countDown("Text_restock", *shelf_->restocked, [this] { choose(*wanted_); });
        showHeader();
    }

    void showHeader()
    {
        if (!shelf_)
            return;
        const HallShop& shop = *shelf_->shop;
        const Currency& currency = termsOf(shop.source.empty() ? NORMALSHOP_TYPE : shop.id).currency;
        setShown("shopGirl", shop.keeper == HallShop::Woman);
        setShown("shopBoy", shop.keeper == HallShop::Man);
        setShown("Panel_7", true);
        setPicture("Image_smallIcon", currency.icon());
        setText("Text_1", currency.balance());
        setShown("Panel_source", !shop.source.empty());
        setText("Text_Infolaiyuan", shop.source.empty() ? "" : tr(shop.source));
        setShown("Image_2", shelf_->rebate.value_or(1) < 1);
        setText("saleNum", rebateText(shelf_->rebate.value_or(1)));
        setShown("reflash_btn", shop.sellsBargains());
        setShown("nogold_text", shelf_->needPrice == 0);
        setShown("Panel_refreshPrice", shelf_->needPrice > 0);
        setText("reflash_dimondNums", shelf_->needPrice.value_or(0));
    }

    void offer(const Ware& ware)
    {
        const HallShop& shop = *shelf_->shop;
        if (shop.sellsBargains())
            openChild<Goldshopcell>(shop.id, ware);
        else if (ware.level > townCentreLevel())
            showTips(tr("CN2_10038"));
        else
            showBackpackBuy({.shop = shop.id,
                             .uid = ware.id,
                             .defid = ware.item,
                             .price = ware.price,
                             .left = ware.left});
    }

    void refresh()
    {
        if (!shelf_ || shelf_->shop != wanted_ || !shelf_->needPrice)
            return;
        if (session().user.wealth.diamond < *shelf_->needPrice) {
            showTipsMessageDialog(tr("DIAMOND_SHORTAGE"));
            return;
        }
        const auto refreshNow = [this] {
            // Whatever becomes of the request, this price is spent: only the next list names another.
            shelf_->needPrice.reset();
            const auto ended = [this](Outcome outcome) {
                if (outcome != Outcome::Answered)
                    choose(*wanted_);
            };
            send(shelf_->shop->id == GOLD_SHOP_VIEW_MYSTERY ? msg::GoldShopReflash()
                                                            : msg::CityStatebaackShoprfalsh(),
                 {.locks = "reflash_btn", .ended = ended});
            widget("reflash_btn").lock(1s);
        };
        // Midnight brings other wares.
        confirmDiamonds(shelf_->needPrice, refreshNow,
                        [this, price = shelf_->needPrice] { return shelf_->needPrice == price; });
    }

    std::vector<const HallShop*> tabs_;
    const HallShop* wanted_ = nullptr;
    Started asking_;             // for its list
    std::optional<Shelf> shelf_; // on show
};

void openCitystateShop(Tile tile)
{
    if (const std::optional<Tile> centre = getUnionCityData(gameMap(), tile))
        open<GoldShopView>(centre);
}

const CellActions atCityStates({{.button = CellButton::CitystateShop, .run = openCitystateShop}});
const Provides hall(openGoldShopView, [] { open<GoldShopView>(); });
const BuildingOptions option({{.id = BTN_ALLIANCESHOP,
                               .icon = "icon/shop",
                               .caption = "IMG_BUILDMENU_STORE"_key,
                               .open = [](PlotId) { openGoldShopView(); }}});

} // namespace
} // namespace shops
