// The market's board of trade with city-states.
#include "city/city_map.hpp"
#include "city/city_view.hpp"
#include "data/config/map.hpp"
#include "data/map/marches.hpp"
#include "data/number_text.hpp"
#include "data/resources.hpp"
#include "engine/ui/lists.hpp"
#include "game/actors/actor.hpp"
#include "game/building_options.hpp"
#include "game/coordinates.hpp"
#include "game/map_pictures.hpp"
#include "game/open/tasks.hpp"
#include "kit/countdown.hpp"
#include "kit/guide.hpp"
#include "kit/icons.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "model/city.hpp"
#include "model/map.hpp"
#include "net/msg/shops.hpp"
#include "rules/trade.hpp"

namespace trade {
namespace {

EndTime homecomingOf(const TroopLineData& caravan)
{
    const Clock& clock = session().device.clock;
    return {clock, caravan.end.left(clock) + (caravan.status == CITY_TRADING ? caravan.end.whole() : 0ms)};
}

// A little behind it, so that it is seen walking away once the map has opened.
Tile placeToWatch(const TroopLineData& caravan)
{
    constexpr Millis BEHIND = 7s;
    const Millis walked = caravan.end.whole() - caravan.end.left(session().device.clock) - BEHIND;
    if (walked <= 0ms)
        return caravan.ori;
    return tileBetween(caravan.ori, caravan.tag, float(walked.count()) / float(caravan.end.whole().count()));
}

std::int64_t loadOf(ItemId resource)
{
    for (const BuildingRow* const building : standingBuildings())
        if (building->type == BUILDING_TYPE_MARKET)
            return tradeLoad(*building, resource);
    return 0;
}

void showTradeAni()
{
    CityView* const city = mainCity();
    if (!city)
        return;
    const Actor::Path road = cityMap().path({78, 1, 32, 31, 33}); // from the market to the gate
    Actor& caravan = city->maplayer().buildLayer().make<Actor>("bing_maoyi_2");
    caravan.setName("tradeCaravan");
    caravan.setScale(0.75f);
    caravan.setPosition(road.front());
    caravan.moveOnPaths(road, [&caravan] { caravan.remove(); });
}

struct Route
{
    const UnionCityRow* ucData;
    int exchangeIndex; // per cent
    const Resource* source;
    const Resource* target;

    [[nodiscard]] Tile tile() const { return {ucData->x, ucData->y}; }
    [[nodiscard]] bool isTakenBy(const TroopLineData* caravan) const
    {
        return caravan && tile() == (caravan->status == CITY_TRADING ? caravan->tag : caravan->ori);
    }
};

// What the tables don't know is left out.
std::vector<Route> readRoutes(const Json& list)
{
    std::vector<Route> routes;
    for (const Json& entry : list) {
        const Route route{session().config.find(UnionCityId(entry["defId"].toInt())),
                          int(entry["exchangeIndex"].toInt()),
                          findResource(&Resource::item, ItemId(entry["source"].toInt())),
                          findResource(&Resource::item, ItemId(entry["target"].toInt()))};
        if (route.ucData && route.source && route.target)
            routes.push_back(route);
    }
    return routes;
}

class UnionCityTradeView : public Screen
{
public:
    explicit UnionCityTradeView(const Content& board) : Screen("unionCityTradeView", {.popIn = "bg"})
    {
        onClick("Button_addTradeNum", [this] { buyTrade(); });
        onClick("reflash_btn", [this] { refresh(); });
        for (const MsgCode code : {MsgCode::MSG_UNION_CITY_TRADE_INIT, MsgCode::MSG_TRADE_REFALSH})
            on(code, [this](const Content& c) { takeBoard(c); });
        takeBoard(board);
        onNewDay([this] { send(msg::unionCityTradeInit()); });
        keepFresh([this] { showRoutes(); });
        announce(GuideEvent::TradeBoardFilled, the<ListView>("Panel_items").row(0));
    }

private:
    void takeTrades(const Content& c)
    {
        tradeNum_ = c["num"].toInt();
        tradeCost_ = c["cost"].toInt();
        setText("Text_TradeNum", tradeNum_);
    }

    void takeBoard(const Content& c)
    {
        takeTrades(c);
        reflashGem_ = c["flushGem"].toInt();
        setShown("nogold_text", reflashGem_ == 0);
        setShown("Panel_price", reflashGem_ != 0);
        setText("reflash_dimondNums", reflashGem_);
        if (c.has("list"))
            routes_ = readRoutes(c["list"]);
        showRoutes();
    }

    void showRoutes()
    {
        const TroopLineData* const caravan = ownCaravan();
        std::vector<Route> rows = routes_;
        std::ranges::stable_partition(rows,
                                      [caravan](const Route& route) { return route.isTakenBy(caravan); });
        showEach(the<ListView>("Panel_items"), rows, [this, caravan](const Form& row, const Route& route) {
            showRoute(row, route);
            showButton(row, route, caravan);
        });
    }

    static void showRoute(const Form& row, const Route& route)
    {
        const std::int64_t load = loadOf(route.source->item);
        row.setPicture("Image_UnionCityIcon", getCityStateIcon(*route.ucData));
        row.setText("Text_name", route.ucData->name);
        showCoordinates(row.the("Button_croodJump"), {route.tile(), MapKind::Home});
        row.setText("Text_tradePercent", percentText(route.exchangeIndex));
        row.setPicture("Image_originType", route.source->picture);
        row.setPicture("Image_targetType", route.target->picture);
        row.setText("Text_originPrice", load);
        row.setText("Text_targetPrice",
                    tradeYield(load, route.source->item, route.target->item, route.exchangeIndex));
    }

    void showButton(const Form& row, const Route& route, const TroopLineData* caravan)
    {
        const bool isTaken = route.isTakenBy(caravan);
        row.setShown("Image_taken", isTaken);
        row.setShown("Panel_timeLeft", isTaken);
        row.setShown("Button_trade", isTaken || !caravan);
        row.setText("Button_trade", isTaken ? tr("CITYTRADINGVIEW_BTN_OK") : tr("GOLDTRADEVIEW_TRADE"));
        if (isTaken)
            row.countDown("Text_timeLeft", homecomingOf(*caravan));
        row.onClick("Button_trade", [this, route] { tradeOrWatch(route); });
    }

    void tradeOrWatch(const Route& route)
    {
        if (const TroopLineData* const caravan = ownCaravan())
            return jumpToPlace({placeToWatch(*caravan), MapKind::Home});
        if (tradeNum_ <= 0)
            return buyTrade();
        Stock price;
        price.*route.source->amount = loadOf(route.source->item);
        if (!checkEnough(price))
            return;
        ask(msg::cityTradeExchange(
                CityStateId(route.ucData->id.number()), concat(price.*route.source->amount),
                {.offered = int(route.source->item.number()), .wanted = int(route.target->item.number())})
                .answerNames("uid", session().user.lord.uid), // other caravans are told with the same code
            [this](const Content&) {
                the<ListView>("Panel_items").scrollToStart();
                showTradeAni();
            },
            {.rests = true});
    }

    void buyTrade()
    {
        const auto buy = [this] {
            ask(msg::unionCityTradeNumAdd(), [this](const Content& c) {
                takeTrades(c);
                showTips(tr("USE_BUY_SUCCEED"));
            });
        };
        // Each one makes the next dearer.
        confirmDiamonds(tradeCost_, buy, [this, price = tradeCost_] { return tradeCost_ == price; });
    }

    void refresh()
    {
        if (ownCaravan())
            showTips(tr("MAPOPTMENULAYER_TIPS_P5"));
        else if (session().user.wealth.diamond < reflashGem_)
            showMessageDialog(tr("DIAMOND_SHORTAGE"), {}, {.oneButton = true});
        else
            confirmDiamonds(
                reflashGem_, [this] { send(msg::msgTradeRefalsh(), {.waits = true}); },
                [this, price = reflashGem_] { return reflashGem_ == price; }); // midnight brings other routes
    }

    std::vector<Route> routes_;
    std::int64_t tradeNum_ = 0;
    std::int64_t tradeCost_ = 0;
    std::int64_t reflashGem_ = 0;
};

const Provides board(openUnionCityTradeView,
                     [] { askThenOpen<UnionCityTradeView>(msg::unionCityTradeInit()); });

const BuildingOptions option({{.id = BTN_GOLDTRADE,
                               .icon = "icon/trade",
                               .caption = "GOLDTRADEVIEW_TRADE"_key,
                               .open = [](PlotId) { openUnionCityTradeView(); },
                               .end = [](PlotId) -> std::optional<EndTime> {
                                   const TroopLineData* const caravan = ownCaravan();
                                   return caravan ? std::optional(homecomingOf(*caravan)) : std::nullopt;
                               }}});

} // namespace
} // namespace trade
