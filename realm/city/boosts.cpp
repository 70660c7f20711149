#include "realm/city/boosts.hpp"

#include "net/codes.hpp"
#include "realm/buff_list.hpp"
#include "realm/goods.hpp"
#include "realm/setups.hpp"

namespace realm {
namespace {

constexpr std::string_view TIMER = "boost";

struct Boost
{
    PlotId plot;
    const BuffSaleRow* sale = nullptr;
    Millis ends{0};
};

std::vector<Boost> boostsOf(const Player& player)
{
    std::vector<Boost> list;
    for (const DbRow& row :
         player.db().query("SELECT plot, sale, ends FROM boost WHERE player = ?", player.id()))
        list.push_back(
            {PlotId(row.integer(0)), &player.config()[BuffSaleId(row.integer(1))], Millis(row.integer(2))});
    return list;
}

std::vector<JsonWriter> describeEffects(const Config& config, const BuffSaleRow& sale)
{
    std::vector<JsonWriter> list;
    for (const auto& [property, value] : config[sale.bufId].effect)
        list.push_back(JsonWriter().member("type", property).member("value", value));
    return list;
}

JsonWriter describe(const Config& config, const BuffSaleRow& sale)
{
    JsonWriter prices;
    for (std::size_t level = 1; level <= sale.useGem.size(); ++level)
        prices.member(concat(level), sale.useGem[level - 1]);
    return JsonWriter()
        .member("id", sale.id)
        .member("useGem", prices)
        .member("time", Millis(sale.time).count())
        .member("bufId", sale.bufId)
        .member("itemId", sale.itemId)
        .member("list", describeEffects(config, sale));
}

std::vector<JsonWriter> describe(const Player& player, const Boost& boost)
{
    return {JsonWriter()
                .member("id", boost.sale->bufId)
                .member("countDown", (boost.ends - player.now()).count())};
}

void tellBoosts(Player& player)
{
    std::vector<JsonWriter> sales, list;
    for (const BuffSaleRow& sale : player.config().all<BuffSaleRow>())
        sales.push_back(describe(player.config(), sale));
    for (const Boost& boost : boostsOf(player))
        list.push_back(JsonWriter().member("index", boost.plot).member("buff", describe(player, boost)));
    player.send(MsgCode::RES_BUILD_BUFF_DATAINIT, JsonWriter().member("sale", sales).member("list", list));
}

// One more adds its time to what is left.
void begin(const Player& player, PlotId plot, const BuffSaleRow& sale)
{
    const Boost boost{plot, &sale, player.now() + boostLeftAt(player, plot).value_or(0ms) + sale.time};
    changeProperties(player, [&] {
        player.db().run("INSERT OR REPLACE INTO boost VALUES (?, ?, ?, ?)", player.id(), plot.number(),
                        sale.id.number(), boost.ends.count());
    });
    player.setTimer(TIMER, plot.number(), boost.ends);
    player.send(MsgCode::RES_BUILD_BUFF_BUY,
                JsonWriter().member("index", plot).member("list", describe(player, boost)));
    tellCity(player);
}

void buyBoost(Player& player, const Json& content)
{
    const Building building = buildingAt(player, PlotId(content["index"].toInt()));
    const BuffSaleRow& sale = player.config()[BuffSaleId(content["saleId"].toInt())];
    if (sale.building != building.row->type)
        throw Refusal{"BUILDING_NO_TMATCHING"};
    if (owned(player, sale.itemId) > 0)
        take(player, {{sale.itemId, 1}}, Process::ItemUsed);
    else
        payDiamonds(player, priceOfBoost(player, sale, building));
    begin(player, building.plot, sale);
    refreshBuffList(player, content);
}

void runOut(Player& player, std::int64_t plot)
{
    changeProperties(player, [&] {
        player.db().run("DELETE FROM boost WHERE player = ? AND plot = ?", player.id(), plot);
    });
    player.send(MsgCode::RES_BUILD_BUFF_END,
                JsonWriter().member("list", std::vector{JsonWriter().member("index", plot)}));
    tellCity(player);
}

void grantGathering(Player& player, Properties& properties)
{
    for (const Boost& boost : boostsOf(player))
        if (boost.sale->building == BUILDING_TYPE_COACH)
            addTo(properties, player.config()[boost.sale->bufId].effect);
}

void setUpBoost(Player& player, Words& words)
{
    const std::string_view type = words.word();
    for (const BuffSaleRow& sale : player.config().all<BuffSaleRow>())
        for (const Building& building : buildingsOf(player))
            if (sale.building == type && building.row->type == type)
                return begin(player, building.plot, sale);
    throw SetupMistake{concat("the city has no ", type, " that could be boosted")};
}

const Feature feature({
    .name = "boosts",
    .tables = {"CREATE TABLE boost (player INTEGER, plot INTEGER, sale INTEGER, ends INTEGER,"
               " PRIMARY KEY (player, plot)) WITHOUT ROWID"},
    .requests = {{MsgCode::RES_BUILD_BUFF_BUY, buyBoost}},
    .timers = {{TIMER, runOut}},
    .hooks = {Setup{"boost", "TYPE", "boosts the first building of that type", setUpBoost}},
    .tell = tellBoosts,
    .grant = grantGathering,
});

} // namespace

std::vector<OutputBoost> boostsAt(const Player& player, PlotId plot)
{
    std::vector<OutputBoost> effects;
    for (const Boost& boost : boostsOf(player))
        if (boost.plot == plot)
            for (const auto& [property, value] : player.config()[boost.sale->bufId].effect)
                effects.push_back({property, value});
    return effects;
}

std::optional<Millis> boostLeftAt(const Player& player, PlotId plot)
{
    for (const Boost& boost : boostsOf(player))
        if (boost.plot == plot)
            return boost.ends - player.now();
    return std::nullopt;
}

std::int64_t priceOfBoost(const Player& player, const BuffSaleRow& sale, const Building& building)
{
    const int level = sale.building == BUILDING_TYPE_COACH ? centreLevel(player) : building.row->level;
    return sale.useGem.at(std::size_t(level - 1));
}

} // namespace realm
