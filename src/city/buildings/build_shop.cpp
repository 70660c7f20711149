// The shop that puts up new buildings: what the lord's country can build, page by page.
#include "city/city_map.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "game/open/buildings.hpp"
#include "game/products.hpp"
#include "kit/guide.hpp"
#include "kit/icons.hpp"
#include "kit/pointer.hpp"
#include "kit/screen.hpp"
#include "kit/time_text.hpp"
#include "kit/tips.hpp"
#include "model/city.hpp"
#include "model/city_marks.hpp"
#include "net/codes.hpp"

#include <algorithm>

namespace {

constexpr int PAGES = 4; // economy, military, technology, wonders: 1 to 4 in the table

std::vector<const BuildingShopRow*> offersOn(int page)
{
    std::vector<const BuildingShopRow*> offers;
    for (const BuildingShopRow& offer : session().config.all<BuildingShopRow>())
        if (offer.countryId == session().user.lord.countryId && offer.shopType == page)
            offers.push_back(&offer);
    std::ranges::stable_sort(offers, {}, &BuildingShopRow::sort);
    return offers;
}

// The first plot of the right size on which nothing stands or grows; none if all are taken.
PlotId getCroundwork(const BuildingRow& building)
{
    const CityPart& city = session().user.city;
    for (const CityPlot& plot : cityMap().plots())
        if (plot.range == building.iconWeight && !city.building.contains(plot.index) &&
            !city.buildingDateLine.contains(plot.index))
            return plot.index;
    return {};
}

void showGem(Node& node, const RechargeData& product)
{
    const Form cell(node);
    std::string bonus = concat(tr("DIAMOND_PRESENTER"), " x ", numberText(bonusOf(product)));
    if (product.limit == 1)
        bonus = tr("WITH_NOTE", bonus, tr("ACTIVITY_BUY_TIME_ONCE"));
    else if (product.limit > 1)
        bonus = tr("WITH_NOTE", bonus, tr("ACTIVITY_BUY_TIME", product.limit));
    node.setName(concat("diamonds_", product.id));
    cell.setPicture("icon", heapOf(product));
    cell.setText("name", product.diamond);
    cell.setShown("xiangou", product.limit > 0);
    cell.setText("give", bonusOf(product) > 0 ? bonus : "");
    cell.setText("rmbBtn", priceTextOf(product));
    buyOnTap(cell, "rmbBtn", product);
}

class BuildShopView : public Screen
{
public:
    BuildShopView(std::string_view wanted, int queue)
        : Screen("buildShopLayer", {.popIn = "shopbg"}), wanted_(wanted), queue_(queue)
    {
        mark(keys::userNewBuildingPage, PAGE_OF_BUILD_BUTTON, 0);
        const int page = pageOf(wanted);
        tabs().onChoose([this](int tab) { tab < PAGES ? showShop(tab + 1) : showGems(); });
        tabs().choose(page - 1);
        showShop(page);
        on(MsgCode::CITY_BUILDING_STRUCT, [this](const Content& c) {
            if (PlotId(c["index"].toInt()) == site_)
                close();
        });
        on(MsgCode::RECHARGE, [this](const Content&) {
            if (tabs().chosen() == PAGES)
                showGems();
        });
        on<DataChanged>([this](const DataChanged&) { the<TableView>("list").refresh(); });
        announce(GuideEvent::BuildShopOpened, this);
    }

private:
    Tabs& tabs() { return the<Tabs>("Panel_tabs"); }
    static Settings& settings() { return session().device.settings; }
    static void mark(const keys::Number& kind, std::int64_t index, std::int64_t mark)
    {
        settings().set(kind, index, mark);
        session().changed(); // for the red dots
    }

    static int pageOf(std::string_view type)
    {
        for (int page = 1; page <= PAGES; ++page)
            for (const BuildingShopRow* const offer : offersOn(page))
                if (session().config[offer->buildingId].type == type)
                    return page;
        return 1;
    }

    void showGems()
    {
        setShown("list", false);
        setShown("listRecharge", true);
        const std::vector<RechargeData> products = diamondProducts();
        the<TableView>("listRecharge").show(int(products.size()), [products](Node& cell, int place) {
            showGem(cell, products[products.size() - 1 - std::size_t(place)]);
        });
    }

    void showShop(int page)
    {
        setShown("list", true);
        setShown("listRecharge", false);
        mark(keys::userNewBuildingPage, page, MARK_SEEN);
        for (int other = 1; other <= PAGES; ++other)
            Form(*tabs().tab(other - 1))
                .setShown("Image_new", settings().get(keys::userNewBuildingPage, other) == MARK_NEW);

        offers_ = offersOn(page);
        auto& list = the<TableView>("list");
        list.show(int(offers_.size()), [this](Node& cell, int i) { fill(cell, *offers_[std::size_t(i)]); });
        list.scrollToStart();
        const auto wanted = std::ranges::find(offers_, wanted_, [](const BuildingShopRow* offer) {
            return std::string_view(session().config[offer->buildingId].type);
        });
        // Among the wonders the choice is the player's.
        const bool points = wanted != offers_.end() && wanted_ != BUILDING_TYPE_WONDER;
        if (!points)
            return;
        list.scrollToCell(int(wanted - offers_.begin()), Seconds(0), 1);
        pointAt(the<Node>(concat("offer_", wanted_, "/needBtn")));
    }

    void fill(Node& node, const BuildingShopRow& offer)
    {
        const Config& config = session().config;
        const BuildingRow& building = config[offer.buildingId];
        const BuildingNum number = getBuildingNum(building);
        const bool unlocked = isUnlocked(config, standingBuildings(), building);
        const bool isNew = settings().get(keys::userNewBuilding, building.id.number()) == MARK_NEW;
        node.setName(concat("offer_", building.type));
        const Form cell(node);
        cell.setText("name", building.name);
        cell.setPicture("icon", buildIcon(building));
        cell.setPicture("Image_ground", buildingGround(building));
        cell.setText("num", concat(number.count, " / ", number.limit));
        const BuildingQueue* const builders = nextBuilders();
        cell.setText("time",
                     formartSecTime(builders ? getBuildTime(building, *builders) : Millis(building.time)));
        cell.setText("peasant", building.farmer);
        cell.setShown("canBuild", unlocked);
        cell.setShown("mask", !unlocked);
        cell.setShown("Image_new", isNew && number.count == 0);
        if (const BuildingRow* const opener = config.find(building.openLevel))
            cell.setText("openBuild", tr("TID_REQUIRE_LEVEL", opener->level, opener->name));
        cell.the<Button>("needBtn").setDimmed(!unlocked || number.full());
        cell.leadsTo("descBtn", openBuildingInfo, building.id);
        cell.onClick("needBtn", [this, &offer, unlocked, number] { choose(offer, unlocked, number.full()); });
    }

    void choose(const BuildingShopRow& offer, bool unlocked, bool full)
    {
        const BuildingRow& building = session().config[offer.buildingId];
        if (!unlocked)
            return showTips(tr("TID_BUILD_LOCKED"));
        if (full)
            return showTips(tr("TID_BUILD_LIMIT"));
        const PlotId plot = getCroundwork(building);
        if (!plot)
            return showTips(tr("TID_BUILD_NO_TILED"));
        mark(keys::userNewBuilding, building.id.number(), MARK_SEEN);
        site_ = plot;
        openConstruction(offer.id, plot, queue_);
    }

    const std::string wanted_;
    const int queue_;
    std::vector<const BuildingShopRow*> offers_;
    PlotId site_; // of the last one chosen
};

const Provides shop(openBuildShop,
                    [](std::string_view wanted, int queue) { open<BuildShopView>(wanted, queue); });

Hint newBuildings()
{
    const auto mark = session().device.settings.get(keys::userNewBuildingPage, PAGE_OF_BUILD_BUTTON);
    return Hint::of(pageMark(mark == MARK_NEW, false));
}

const DisplayButtons buildButton({{.name = "buildBtn",
                                   .place = DisplayPlace::Menu,
                                   .order = 5,
                                   .scenes = IN_CITY,
                                   .icon = "build",
                                   .caption = "mtext_084"_key,
                                   .open = [] { openBuildShop("", 0); }}});
const DisplayHints buildDot({{"buildBtn", newBuildings}});

} // namespace
