// Loads of one resource for another, at a city-state's rate. Only a server opens this.
#include "data/number_text.hpp"
#include "data/resources.hpp"
#include "data/texts.hpp"
#include "kit/chance.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "net/msg/shops.hpp"
#include "rules/trade.hpp"
#include "world/world_view.hpp"

#include <algorithm>

namespace land {
namespace {

// Of equal stocks, the first is offered.
constexpr std::array<ItemId, 4> TRADED{GOLD_GET, FOOD_GET, WOOD_GET, STONE_GET};

struct Terms
{
    CityStateId defId;
    int num = 0;   // trades left
    int index = 0; // the rate, in percent
};

std::int64_t stockOf(ItemId item)
{
    return session().user.wealth.stock.*findResource(&Resource::item, item)->amount;
}

class CityTradingView : public Screen
{
public:
    CityTradingView(const Terms& terms, const BuildingRow& market)
        : Screen("cityTradingView", {.popIn = "bg"}), terms_(terms), market_(market),
          offered_(*std::ranges::max_element(TRADED, {}, stockOf))
    {
        std::vector<ItemId> others(TRADED.begin(), TRADED.end());
        std::erase(others, offered_);
        wanted_ = oneOf(others);
        setText("text_trade_num", tr("LABEL_AND_VALUE", tr("CITYTRADINGVIEW_TEXT_TRADE_NUM"), terms.num));
        setText("text_trade_proport",
                tr("LABEL_AND_VALUE", tr("CITYTRADINGVIEW_TEXT_TRADE_PROPORT"), percentText(terms.index)));
        setText("text_trade_max_proport",
                tr("LABEL_AND_VALUE", tr("CITYTRADINGVIEW_TEXT_TRADE_MAX_PROPORT"), percentText(237)));
        for (const Resource& resource : RESOURCES) {
            const ItemId item = resource.item;
            onClick(concat("btn_res_", resource.key, "_now"), [this, item] { offer(item); });
            onClick(concat("btn_res_", resource.key, "_targ"), [this, item] { want(item); });
        }
        onClick("btn_ok", [this] { trade(); });
        offer(offered_);
    }

private:
    void offer(ItemId item)
    {
        offered_ = item;
        if (wanted_ == item)
            wanted_ = item == GOLD_GET ? STONE_GET : GOLD_GET;
        showChoices();
        const std::int64_t load = tradeLoad(market_, item);
        const int left = std::max(0, terms_.num);
        const int most = load > 0 ? int(std::min<std::int64_t>(stockOf(item) / load, left)) : 0;
        const int least = std::min(1, most);
        showAmountSlider(the<Node>("Panel_loads"), {.lowest = least, .highest = most, .value = least},
                         [this, shownMost = most > 0 ? most : left](int loads) {
                             loads_ = loads;
                             setText("maxfarmer_curNum", concat(loads, '/', shownMost));
                         });
    }

    void want(ItemId item)
    {
        if (item == offered_)
            return showTips(tr("CITYTRADINGVIEW_TIPS_P3"));
        wanted_ = item;
        showChoices();
    }

    void showChoices()
    {
        for (const Resource& resource : RESOURCES) {
            showChoice(resource, "_now", tradeLoad(market_, resource.item), offered_);
            showChoice(resource, "_targ",
                       tradeYield(tradeLoad(market_, offered_), offered_, resource.item, terms_.index),
                       wanted_);
        }
    }

    void showChoice(const Resource& resource, std::string_view group, std::int64_t amount, ItemId chosen)
    {
        const Form choice(the(concat("btn_res_", resource.key, group)));
        choice.setPicture("Image_resource", resource.picture);
        choice.setText("Text_resource", tr(resource.name));
        choice.setText("Text_amount", amount);
        choice.setShown("Panel_chosen", resource.item == chosen);
    }

    void trade()
    {
        if (terms_.num <= 0)
            return showTips(tr("CITYTRADINGVIEW_TIPS_P2"));
        if (loads_ <= 0)
            return showTips(tr("CITYTRADINGVIEW_TIPS_P1"));
        send(msg::cityTradeExchange(
                 terms_.defId, tradeLoad(market_, offered_),
                 {.offered = int(offered_.number()), .wanted = int(wanted_.number()), .count = loads_})
                 .answerNames("uid", session().user.lord.uid), // other caravans are told with the same code
             {.closes = true});
    }

    const Terms terms_;
    const BuildingRow& market_;
    ItemId offered_;
    ItemId wanted_;
    int loads_ = 0;
};

class TradeOffers : public MapFeature
{
public:
    explicit TradeOffers(WorldMapView& view) : MapFeature(view)
    {
        on(MsgCode::MSG_CITY_TRADING, [](const Content& c) {
            const Terms terms{CityStateId(c["defId"].toInt()), int(c["num"].toInt()),
                              int(c["index"].toInt())};
            for (const auto& [plot, building] : session().user.city.building)
                if (const BuildingRow& row = session().config[building.defid];
                    row.type == BUILDING_TYPE_MARKET)
                    open<CityTradingView>(terms, row);
        });
    }
};
const OnMap<TradeOffers> offers(ON_SERVED_MAPS);

const GalleryEntry sample("City-state: exchange", [] {
    open<CityTradingView>(Terms{.defId = CityStateId(1), .num = 5, .index = 150},
                          *findBuilding(session().config, CountryId(1), BUILDING_TYPE_MARKET, 5));
});

} // namespace
} // namespace land
