#include "realm/city/harvest.hpp"

#include "net/codes.hpp"
#include "realm/city/boosts.hpp"
#include "realm/city/coach.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/pace.hpp"
#include "rules/work.hpp"

#include <algorithm>

namespace realm {
namespace {

std::int64_t Stock::*resourceOf(const BuildingRow& building)
{
    if (building.type == BUILDING_TYPE_FOOD)
        return &Stock::food;
    if (building.type == BUILDING_TYPE_LUMBER)
        return &Stock::wood;
    return building.type == BUILDING_TYPE_STONE ? &Stock::stone : nullptr;
}

Yield growthOf(const Player& player, const Building& building, const Properties& properties)
{
    return yieldOf(*building.row, building.workers, properties, boostsAt(player, building.plot));
}

double amountOf(const Player& player, const Building& building, const Properties& properties)
{
    DbRows rows = player.db().query("SELECT amount, since FROM harvest WHERE player = ? AND plot = ?",
                                    player.id(), building.plot.number());
    const DbRow* row = rows.first();
    if (!row)
        return 0;
    const Yield growth = growthOf(player, building, properties);
    const double held = row->number(0);
    const Seconds grown = player.now() - Millis(row->integer(1));
    // A smaller capacity takes away nothing that lies there already.
    return std::max(held, std::min(held + growth.hourly * (grown / 1h), growth.capacity));
}

double amountOf(const Player& player, const Building& building)
{
    return amountOf(player, building, propertiesOf(player));
}

void keepAmount(const Player& player, PlotId plot, double amount)
{
    player.db().run("INSERT OR REPLACE INTO harvest VALUES (?, ?, ?, ?)", player.id(), plot.number(), amount,
                    player.now().count());
}

void collect(Player& player, const Json& content)
{
    const Building building = buildingAt(player, PlotId(content["index"].toInt()));
    const auto resource = resourceOf(*building.row);
    if (!resource)
        throw Refusal{"BUILDING_NOT_MATCH"};
    const double held = amountOf(player, building);
    const auto collected = std::int64_t(held);
    if (collected == 0)
        return;
    keepAmount(player, building.plot, held - double(collected));
    Stock amount;
    amount.*resource = collected;
    did(player, "gather");
    if (takeTurn(player, concat("harvest ", building.plot.number()), 1h))
        did(player, "hourlyHarvest"); // what contests count: there each sack would be one
    give(player, asItems(amount), Process::Harvested);
}

void tellHarvest(Player& player, const Json& content)
{
    const Building building = buildingAt(player, PlotId(content["bindex"].toInt()));
    JsonWriter info =
        JsonWriter().member("bindex", building.plot.number()).member("data", harvestOf(player, building));
    if (building.row->type == BUILDING_TYPE_COACH)
        info.member("list", describeCoachYield(player));
    player.send(MsgCode::CITY_RESOURCE_INFO, info);
}

void bankAll(const Player& player)
{
    const Properties properties = propertiesOf(player);
    for (const Building& building : buildingsOf(player))
        if (resourceOf(*building.row))
            keepAmount(player, building.plot, amountOf(player, building, properties));
}

const Feature harvest({
    .name = "harvest",
    .tables = {"CREATE TABLE IF NOT EXISTS harvest (player INTEGER, plot INTEGER, amount REAL, since INTEGER,"
               " PRIMARY KEY (player, plot)) WITHOUT ROWID"},
    .requests = {{MsgCode::CITY_GET_RESOURCE, collect}, {MsgCode::CITY_RESOURCE_INFO, tellHarvest}},
    .hooks = {GrowsByProperties{.bank = bankAll, .tell = tellCity}},
});

} // namespace

std::int64_t harvestOf(const Player& player, const Building& building)
{
    return std::int64_t(amountOf(player, building));
}

void bankHarvest(const Player& player, const Building& building)
{
    if (resourceOf(*building.row))
        keepAmount(player, building.plot, amountOf(player, building));
}

void addHarvest(const Player& player, const Building& building, double amount)
{
    keepAmount(player, building.plot, amountOf(player, building) + amount);
}

Production productionOf(const Player& player)
{
    Production sum;
    const Properties properties = propertiesOf(player);
    for (const Building& building : buildingsOf(player))
        if (const auto resource = resourceOf(*building.row)) {
            const Yield growth = growthOf(player, building, properties);
            sum.hourly.*resource += std::int64_t(growth.hourly);
            sum.capacity.*resource += std::int64_t(growth.capacity);
        }
    return sum;
}

} // namespace realm
