// More output for a time: the offer, its option at the buildings, and the mark on those that have it.
#include "city/building_pictures.hpp"
#include "city/city_feature.hpp"
#include "data/number_text.hpp"
#include "data/player/buffs.hpp"
#include "data/player/items.hpp"
#include "data/texts.hpp"
#include "game/building_options.hpp"
#include "game/open/buffs.hpp"
#include "kit/icons.hpp"
#include "kit/screen.hpp"
#include "model/city.hpp"
#include "net/msg/city.hpp"
#include "net/msg/marches.hpp"

namespace {

// Ties a kind of boost to its entry in the server's list and to its texts. The constants below
// serve as template arguments, which gives each kind functions of its own.
struct BoostKind
{
    // An index, so these numbers must follow the order in which the server sends its sales: STONE
    // with 2 reads the third.
    std::size_t sale; // its place among the server's
    std::string_view title;
    std::string_view text; // of the price, the hours and the gain in per cent
    // Looks up the price by the level of the town centre instead of that of the building itself.
    bool pricedByCentre = false;
};
constexpr BoostKind WOOD{0, "BUILD_WOODSPEEDTITLE"_key, "BUILD_WOODSPEEDDESC"_key};
constexpr BoostKind FOOD{1, "BUILD_FOODSPEEDTITLE"_key, "BUILD_FOODSPEEDDESC"_key};
constexpr BoostKind STONE{2, "BUILD_STONESPEEDTITLE"_key, "BUILD_STONESPEEDDESC"_key};
constexpr BoostKind COACH{3, "BUILD_COACHSPEEDTITLE"_key, "BUILD_COACHSPEEDDESC"_key, true};

// All that the screen needs, so that boosts of buildings and of gathering marches can share it.
// The march leaves item and running at their defaults.
struct BoostOffer
{
    std::string title;
    std::string text;
    std::string picture;
    double percent = 0;
    std::int64_t price = 0;
    ItemId item{}; // is taken in place of the price
    // Empty if no boost runs, which hides the panel with the time.
    std::optional<EndTime> running{};
    Request purchase;
};

// Has two faces, chosen once at opening: with a fitting item owned it shows that item, its
// description and how many there are; otherwise the price and the text of the offer.
class ResbuffView : public Screen
{
public:
    explicit ResbuffView(const BoostOffer& offer) : Screen("resbuffView", {.popIn = "msgBox"})
    {
        setText("resbuff_title", offer.title);
        setPicture("Image_subject", offer.picture);
        setText("Text_gain", concat('+', percentText(offer.percent)));
        setText("reflash_text", offer.price);
        setShown("Panel_running", offer.running.has_value());
        // The countdown hides its panel at the end, since the screen may stay open longer than the
        // boost runs.
        if (offer.running)
            countDown("Text_running", *offer.running, [this] { setShown("Panel_running", false); });

        const std::int64_t owned = session().user.get<ItemsPart>().countOf(offer.item);
        setText("resbuff_desc", owned > 0 ? session().config[offer.item].describe : offer.text);
        setShown("Panel_resbuff", owned == 0);
        setShown("Panel_resItems", owned > 0);
        // Only now is the item known to exist, so its picture is fetched here and not before.
        if (owned > 0) {
            setPicture("dimond_res", getItemIcon(offer.item));
            setText("reflash_text_0", owned);
        }
        // The next one may cost diamonds, so nobody orders it before this one has taken the item.
        onClick("reflash_btn", [this, price = owned > 0 ? 0 : offer.price, purchase = offer.purchase] {
            // An owned item makes the price 0, while the purchase message is the same either way.
            // Price and message are captured as copies, because the offer is only a reference and
            // need not outlast the constructor.
            confirmDiamonds(price, [this, purchase] { send(purchase, {.waits = true, .closes = true}); });
        });
    }
};

// Measured against the clock at each call, so the answer turns empty by itself once the boost is
// over. The offer, the building options and the marks all ask here and therefore agree.
std::optional<EndTime> boostEnd(PlotId plot)
{
    return session().user.get<BoostsPart>().endAt(plot, session().device.clock);
}

// The kind is a template argument so that the function takes nothing but the plot, as the option's
// .open calls it.
template<const BoostKind& KIND>
void offerBoost(PlotId plot)
{
    const std::vector<BoostSale>& sales = session().user.get<BoostsPart>().resbuildbuffdata;
    const BuildingRow* const building = buildingAt(plot);
    // The server's list may be shorter than the kinds known here, or not there yet; then the tap
    // does nothing.
    if (!building || KIND.sale >= sales.size())
        return;
    const BoostSale& sale = sales[KIND.sale];
    const auto price = sale.useGem.find(KIND.pricedByCentre ? townCentreLevel() : building->level);
    // A level without a price means no offer. The list is tested as well because its first entry
    // is read next.
    if (price == sale.useGem.end() || sale.list.empty())
        return;
    // The server sends a share: 0.25 becomes 25, which both the text and the gain show.
    const double percent = sale.list.front().second * 100;
    // Dividing the duration by one hour leaves a plain number for the text, so 7200 seconds read
    // as 2.
    open<ResbuffView>(BoostOffer{.title = tr(KIND.title),
                                 .text = tr(KIND.text, price->second, Seconds(sale.time) / 1h, percent),
                                 .picture = buildIcon(*building),
                                 .percent = percent,
                                 .price = price->second,
                                 .item = sale.itemId,
                                 .running = boostEnd(plot),
                                 .purchase = msg::resbuildbuffbuy(plot, sale.id)});
}

template<const BoostKind& KIND>
BuildingOption optionFor(OptionId id, std::string_view icon)
{
    return {.id = id,
            .icon = icon,
            .caption = {"BUILDRESSPEEDTITLE"_key, "light-green"},
            .open = offerBoost<KIND>,
            .end = boostEnd};
}

const BuildingOptions options({optionFor<FOOD>(BTN_FOODSPEED, "icon/option-food"),
                               optionFor<WOOD>(BTN_WOODSPEED, "icon/option-wood"),
                               optionFor<STONE>(BTN_STONESPEED, "icon/option-stone"),
                               optionFor<COACH>(BTN_BUFFCOACH, "icon/option-coach-boost")});

// Price and share come from the caller, not from the server's sales, and a share of 0.5 is shown
// as 50 per cent.
const Provides gathering(openGatheringSpeedUp, [](MarchId march, std::int64_t price, double share) {
    open<ResbuffView>(BoostOffer{.title = tr("BUILD_COACHSPEEDTITLE"),
                                 .text = tr("MAPOPTMENU_COACHDESC", price, share * 100),
                                 .picture = "icon/coach",
                                 .percent = share * 100,
                                 .price = price,
                                 .purchase = msg::collectingSpeedUp(march)});
});

// Buildings are put up bit by bit, so the marks look for theirs again and again.
class BoostMarks : public CityFeature
{
public:
    using CityFeature::CityFeature;

    // The repeated pass also removes marks: a boost can run out without new data, and the next
    // pass, at most about half a second later, notices it.
    void build() override
    {
        keepFresh(resbuffshow);
        every(0.5s, resbuffshow);
    }

private:
    static void resbuffshow()
    {
        for (const auto& [plot, building] : session().user.city.building) {
            Node* const signs = buildingSigns(plot);
            // The signs of this building aren't up yet; a later pass tries again.
            if (!signs)
                continue;
            const bool runs = boostEnd(plot).has_value();
            Node* const mark = signs->find("boostMark");
            if (mark) {
                // A mark is kept once it is made and only shown or hidden, so a boost that is
                // renewed loads nothing.
                mark->setVisible(runs);
            } else if (runs) {
                // Loaded when a boost is first seen, so buildings without one carry no hidden
                // mark. The next pass must find it under this name, or it would add another.
                signs->add(loadLayout("boostMark"));
                placeChildren(*signs, signs->bounds());
            }
        }
    }
};
const InCity<BoostMarks> marks;

} // namespace
