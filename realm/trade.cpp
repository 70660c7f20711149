// Trade with the nearest city-states. A caravan takes one load there and brings another resource back, which
// waits at the market until it is collected.
#include "rules/trade.hpp"

#include "data/config/constants.hpp"
#include "data/resources.hpp"
#include "net/codes.hpp"
#include "realm/city/buildings.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/mail/mail.hpp"
#include "realm/map/homes.hpp"
#include "realm/setups.hpp"
#include "realm/war/marches.hpp"
#include "rules/march_time.hpp"

namespace realm {
namespace {

using war::March;
using war::MarchKind;

constexpr ConstKey TRADES_A_DAY{2801}, PRICES_OF_TRADES{2802}, PRICES_OF_REFRESHES{2803}, CARAVAN_SPEED{2804};
constexpr std::size_t ROUTES = 6;
constexpr int LOWEST_RATE = 95, RATES = 26; // per cent
constexpr int TILES_FOR_A_PER_CENT = 4;     // a longer way pays better
constexpr EventNoticeId CARAVAN_IS_BACK{281}, CARAVAN_WAS_RECALLED{282};
constexpr std::string_view TRADE = "trade";

// --- The board ---

struct Board
{
    std::int64_t day = 0;
    std::int64_t left = 0; // trades
    std::int64_t bought = 0;
    std::int64_t refreshes = 0;
    std::int64_t round = 0; // of routes, over all days
    ItemId wanted{};        // by the caravan that is on its way
    std::int64_t paid = 0;  // of those left: they outlast the day, and the free ones go first
};

Board boardOf(const Player& player)
{
    for (const DbRow& row : player.db().query(
             "SELECT day, trades, bought, refreshes, round, wanted, paid FROM trade WHERE player = ?",
             player.id()))
        return {row.integer(0), row.integer(1),         row.integer(2), row.integer(3),
                row.integer(4), ItemId(row.integer(5)), row.integer(6)};
    return {.left = std::int64_t(constant(player.config(), TRADES_A_DAY))};
}

void keep(const Player& player, const Board& board)
{
    player.db().run("INSERT OR REPLACE INTO trade VALUES (?, ?, ?, ?, ?, ?, ?, ?)", player.id(), board.day,
                    board.left, board.bought, board.refreshes, board.round, board.wanted.number(),
                    board.paid);
}

std::optional<March> caravanOf(const Player& player)
{
    for (const March& march : war::marchesOf(player))
        if (march.status == CITY_TRADING || march.status == CITY_TRADING_BACK)
            return march;
    return {};
}

// Only a look at the board begins a new day: a trade is made at the rates that the lord has seen.
Board todaysBoard(const Player& player)
{
    Board board = boardOf(player);
    if (board.day == dayOf(player.now()))
        return board;
    const bool hasNewRoutes = board.day != 0 && !caravanOf(player);
    board = {.day = dayOf(player.now()),
             .left = std::int64_t(constant(player.config(), TRADES_A_DAY)) + board.paid,
             .round = board.round + hasNewRoutes,
             .wanted = board.wanted,
             .paid = board.paid};
    keep(player, board);
    return board;
}

struct Route
{
    const UnionCityRow* state;
    ItemId source;
    ItemId target;
    int percent;

    [[nodiscard]] Tile tile() const { return {state->x, state->y}; }
};

// The nearest first. A lord's very first one turns food into gold, as his adviser says.
std::vector<Route> routesOf(const Player& player, const Board& board)
{
    std::vector<Route> routes;
    for (const UnionCityRow& state : player.config().all<UnionCityRow>())
        routes.push_back({&state, FOOD_GET, GOLD_GET, 0});
    const auto way = [home = homeOf(player)](const Route& route) { return getMarchDis(home, route.tile()); };
    std::ranges::stable_sort(routes, {}, way);
    routes.resize(std::min(routes.size(), ROUTES));
    for (Route& route : routes) {
        const std::uint64_t roll =
            player.world().dice(concat(TRADE, board.round), player.id(), route.state->id.number());
        route.percent = LOWEST_RATE + int(roll / 12 % RATES) + int(way(route)) / TILES_FOR_A_PER_CENT;
        if (board.round == 0 && &route == &routes.front())
            continue;
        route.source = RESOURCES[roll % 4].item;
        route.target = RESOURCES[(roll % 4 + 1 + roll / 4 % 3) % 4].item;
    }
    return routes;
}

JsonWriter describeTrades(const Player& player, const Board& board)
{
    return JsonWriter()
        .member("num", board.left)
        .member("cost", constantAt(player.config(), PRICES_OF_TRADES, board.bought));
}

void tellBoard(const Player& player, MsgCode code, const Board& board)
{
    std::vector<JsonWriter> list;
    for (const Route& route : routesOf(player, board))
        list.push_back(JsonWriter()
                           .member("defId", route.state->id)
                           .member("exchangeIndex", route.percent)
                           .member("source", route.source)
                           .member("target", route.target));
    player.send(code,
                describeTrades(player, board)
                    .member("flushGem", constantAt(player.config(), PRICES_OF_REFRESHES, board.refreshes))
                    .member("list", list));
}

void showBoard(Player& player, const Json&)
{
    tellBoard(player, MsgCode::MSG_UNION_CITY_TRADE_INIT, todaysBoard(player));
}

void buyTrade(Player& player, const Json&)
{
    Board board = boardOf(player);
    payDiamonds(player, constantAt(player.config(), PRICES_OF_TRADES, board.bought++));
    ++board.left;
    ++board.paid;
    keep(player, board);
    player.send(MsgCode::MSG_UNION_CITY_TRADE_NUM_ADD, describeTrades(player, board));
}

void refresh(Player& player, const Json&)
{
    if (caravanOf(player))
        throw Refusal{"TRADE_CARAVAN_OUT"};
    Board board = todaysBoard(player);
    payDiamonds(player, constantAt(player.config(), PRICES_OF_REFRESHES, board.refreshes++));
    ++board.round;
    keep(player, board);
    tellBoard(player, MsgCode::MSG_TRADE_REFALSH, board);
}

// --- The caravan. Its `amount` is what it will get, and 0 once it has. ---

const BuildingRow& marketOf(const Player& player)
{
    for (const Building& building : buildingsOf(player))
        if (building.row->type == BUILDING_TYPE_MARKET)
            return *building.row;
    throw Refusal{"TRADE_NO_MARKET"};
}

Route routeNamed(const Player& player, const Board& board, const Json& content)
{
    for (const Route& route : routesOf(player, board))
        if (route.state->id.number() == content["defId"].toInt() &&
            route.source.number() == content["selfType"].toInt() &&
            route.target.number() == content["targetType"].toInt())
            return route;
    throw Refusal{"TRADE_OFFER_GONE"};
}

void sendCaravan(Player& player, const Json& content)
{
    Board board = boardOf(player);
    const Route route = routeNamed(player, board, content);
    const std::int64_t amount = content["selfNum"].toInt();
    if (amount <= 0 || amount > tradeLoad(marketOf(player), route.source) || content["num"].toInt() != 1)
        throw Refusal{"TRADE_OFFER_GONE"};
    if (caravanOf(player))
        throw Refusal{"TRADE_CARAVAN_OUT"};
    if (board.left <= 0)
        throw Refusal{"TRADE_NONE_LEFT"};
    board.paid = std::min(board.paid, --board.left);
    board.wanted = route.target;
    keep(player, board);

    March caravan{.status = CITY_TRADING, .origin = homeOf(player), .target = route.tile()};
    caravan.speed = int(constant(player.config(), CARAVAN_SPEED));
    caravan.way = caravan.timeThere();
    caravan.load = {{route.source, amount}};
    caravan.amount = tradeYield(amount, route.source, route.target, route.percent);
    take(player, caravan.load, Process::Spent);
    did(player, TRADE);
    war::setOut(player, caravan);
    tellBoard(player, MsgCode::MSG_UNION_CITY_TRADE_INIT, board);
}

void exchange(Player& player, March& caravan)
{
    caravan.load = {{boardOf(player).wanted, std::exchange(caravan.amount, 0)}};
    war::turnHome(player.world(), caravan);
}

void recall(Player& player, const Json&)
{
    std::optional<March> caravan = caravanOf(player);
    if (!caravan || caravan->status != CITY_TRADING)
        throw Refusal{caravan ? "ARMY_RETURNING" : "NOT_FOUND_ARMY"};
    war::turnHome(player.world(), *caravan);
}

// --- At the market ---

ItemAmounts goodsOf(const Player& player)
{
    ItemAmounts goods;
    for (const DbRow& row :
         player.db().query("SELECT item, count FROM trade_goods WHERE player = ? ORDER BY item", player.id()))
        goods.emplace_back(ItemId(row.integer(0)), row.integer(1));
    return goods;
}

void tellGoods(Player& player)
{
    std::vector<std::int64_t> keys, vals;
    for (const auto& [item, count] : goodsOf(player)) {
        keys.push_back(item.number());
        vals.push_back(count);
    }
    if (!keys.empty())
        player.send(MsgCode::MSG_TRADING_FINISH, JsonWriter().member("keys", keys).member("vals", vals));
}

void unload(Player& player, March& caravan)
{
    const ItemAmounts load = std::exchange(caravan.load, {});
    const bool hasTraded = caravan.amount == 0;
    war::disband(player.world(), caravan);
    notify(player, hasTraded ? CARAVAN_IS_BACK : CARAVAN_WAS_RECALLED,
           {concat(caravan.target.x, ':', caravan.target.y), noticeOf(load)});
    if (!hasTraded)
        return give(player, load, Process::Refunded);
    for (const auto& [item, count] : load)
        player.db().run("INSERT INTO trade_goods VALUES (?, ?, ?)"
                        " ON CONFLICT DO UPDATE SET count = count + excluded.count",
                        player.id(), item.number(), count);
    tellGoods(player);
}

void collect(Player& player, const Json&)
{
    const ItemAmounts goods = goodsOf(player);
    player.db().run("DELETE FROM trade_goods WHERE player = ?", player.id());
    give(player, goods, Process::Traded);
    std::vector<JsonWriter> list;
    for (const auto& [item, count] : goods)
        list.push_back(JsonWriter().member("itemId", item).member("num", count));
    player.send(MsgCode::MSG_GET_TRADING_RES, JsonWriter().member("list", list));
}

void setUpCaravan(Player& player, Words&)
{
    const Route route = routesOf(player, todaysBoard(player)).front();
    sendCaravan(player, Json::parse(JsonWriter()
                                        .member("defId", route.state->id)
                                        .member("selfNum", tradeLoad(marketOf(player), route.source))
                                        .member("selfType", route.source)
                                        .member("targetType", route.target)
                                        .member("num", 1)
                                        .text())
                            .value());
}

const Feature feature({
    .name = "trade",
    .tables = {"CREATE TABLE trade (player INTEGER PRIMARY KEY, day INTEGER, trades INTEGER, bought INTEGER,"
               " refreshes INTEGER, round INTEGER, wanted INTEGER)",
               "CREATE TABLE trade_goods (player INTEGER, item INTEGER, count INTEGER,"
               " PRIMARY KEY (player, item)) WITHOUT ROWID",
               "ALTER TABLE trade ADD COLUMN paid INTEGER DEFAULT 0",
               "UPDATE trade SET paid = max(trades - 4, min(trades, bought))"},
    .requests = {{MsgCode::MSG_UNION_CITY_TRADE_INIT, showBoard},
                 {MsgCode::MSG_UNION_CITY_TRADE_NUM_ADD, buyTrade},
                 {MsgCode::MSG_TRADE_REFALSH, refresh},
                 {MsgCode::MSG_TRADING_EXCHANGE, sendCaravan},
                 {MsgCode::MSG_TRADING_BACK, recall},
                 {MsgCode::MSG_GET_TRADING_RES, collect}},
    .hooks = {MarchKind{.status = CITY_TRADING,
                        .arrive = exchange,
                        .hasSoldiers = false,
                        .takesSlot = false,
                        .homeward = CITY_TRADING_BACK},
              MarchKind{.status = CITY_TRADING_BACK,
                        .way = MarchKind::Home,
                        .arrive = unload,
                        .hasSoldiers = false,
                        .takesSlot = false},
              Setup{"caravan", "", "sends a load to the nearest city-state", setUpCaravan}},
    .tell = tellGoods,
});

} // namespace
} // namespace realm
