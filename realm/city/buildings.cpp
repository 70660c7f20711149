#include "realm/city/buildings.hpp"

#include "data/resources.hpp"
#include "net/codes.hpp"
#include "realm/city/builders.hpp"
#include "realm/city/harvest.hpp"
#include "realm/city/workers.hpp"
#include "realm/properties.hpp"
#include "rules/land.hpp"

#include <algorithm>

namespace realm {
namespace {

// What the build shop doesn't sell stands from the beginning.
void foundCity(Player& player)
{
    const CountryId country = countryOf(player);
    const auto& offers = player.config().all<BuildingShopRow>();
    for (const BuildingRow& row : player.config().all<BuildingRow>()) {
        const bool sold = std::ranges::count(offers, row.id, &BuildingShopRow::buildingId) > 0;
        if (row.countryId == country && row.level == 1 && !sold && !row.openLevel)
            keep(player, {.plot = PlotId(row.iconWeight * 1000 + 1), .row = &row, .workers = row.infarmer});
    }
}

void tellBuildings(Player& player)
{
    std::vector<JsonWriter> list;
    for (const Building& building : buildingsOf(player))
        list.push_back(JsonWriter()
                           .member("index", building.plot.number())
                           .member("defId", building.row->id.number())
                           .member("data", harvestOf(player, building))
                           .member("farmer", building.workers));
    JsonWriter content = JsonWriter().member("list", list);
    for (const WithBuildings& feature : hooks<WithBuildings>())
        feature.tell(player, content);
    player.send(MsgCode::CITY_BUILDING_INIT, content);
    tellJobs(player); // they refer to the buildings
    tellCity(player);
}

// Each level adds its own to those below.
std::int64_t powerOfBuildings(const Player& player)
{
    std::int64_t power = 0;
    for (const Building& building : buildingsOf(player)) {
        const BuildingRow& top = *building.row;
        const BuildingRow* level = findBuilding(player.config(), top.countryId, top.type, 1);
        for (; level && level->level <= top.level; level = player.config().find(level->nextlvid))
            power += level->power;
    }
    return power;
}

const Feature feature({
    .name = "buildings",
    .tables =
        {"CREATE TABLE IF NOT EXISTS building (player INTEGER, plot INTEGER, def INTEGER, workers INTEGER,"
         " PRIMARY KEY (player, plot)) WITHOUT ROWID"},
    .found = foundCity,
    .tell = tellBuildings,
    .power = powerOfBuildings,
    .comesFirst = 10,
});

Building fromRow(const Player& player, const DbRow& row)
{
    return {.plot = PlotId(row.integer(0)),
            .row = &player.config()[BuildingId(row.integer(1))],
            .workers = int(row.integer(2))};
}

// A coach yard brings what the lord's lands yield.
Stock withCoaches(const Player& player, Stock hourly)
{
    if (highestOf(player, BUILDING_TYPE_COACH).level > 0)
        for (const auto& [item, amount] : hourlyYield(propertiesOf(player)))
            if (const Resource* const resource = findResource(&Resource::item, item))
                hourly.*resource->amount += std::int64_t(amount);
    return hourly;
}

} // namespace

std::vector<Building> buildingsOf(const Player& player)
{
    std::vector<Building> list;
    for (const DbRow& row : player.db().query(
             "SELECT plot, def, workers FROM building WHERE player = ? ORDER BY plot", player.id()))
        list.push_back(fromRow(player, row));
    return list;
}

std::optional<Building> findBuildingAt(const Player& player, PlotId plot)
{
    DbRows rows = player.db().query("SELECT plot, def, workers FROM building WHERE player = ? AND plot = ?",
                                    player.id(), plot.number());
    return rows.first() ? std::optional(fromRow(player, *rows.first())) : std::nullopt;
}

Building buildingAt(const Player& player, PlotId plot)
{
    const auto building = findBuildingAt(player, plot);
    if (!building)
        throw Refusal{"BUILD_NOT_FOUND"};
    return *building;
}

void keep(const Player& player, const Building& building)
{
    player.db().run("INSERT OR REPLACE INTO building VALUES (?, ?, ?, ?)", player.id(),
                    building.plot.number(), building.row->id.number(), building.workers);
    player.changed();
}

const BuildingRow& highestOf(const Player& player, std::string_view type)
{
    static const BuildingRow NONE;
    const BuildingRow* highest = &NONE;
    for (const Building& building : buildingsOf(player))
        if (building.row->type == type && building.row->level > highest->level)
            highest = building.row;
    return *highest;
}

const BuildingRow& centreOf(const Player& player)
{
    return highestOf(player, BUILDING_TYPE_CENTER);
}

int centreLevel(const Player& player)
{
    return centreOf(player).level;
}

std::vector<const BuildingRow*> rowsOf(const std::vector<Building>& buildings)
{
    std::vector<const BuildingRow*> rows;
    for (const Building& building : buildings)
        rows.push_back(building.row);
    return rows;
}

void tellCity(const Player& player)
{
    recallSurplus(player);
    const Workers workers = workersOf(player);
    const Production production = productionOf(player);
    const Stock hourly = withCoaches(player, production.hourly);
    player.send(MsgCode::CITY_UPDATE, JsonWriter()
                                          .member("farmer", workers.owned)
                                          .member("workFarmer", workers.busy)
                                          .member("maxFood", production.capacity.food)
                                          .member("maxWood", production.capacity.wood)
                                          .member("maxStone", production.capacity.stone)
                                          .member("maxGold", production.capacity.gold));
    player.send(MsgCode::ROLE_OUT_INFO, JsonWriter()
                                            .member("food", hourly.food)
                                            .member("wood", hourly.wood)
                                            .member("stone", hourly.stone)
                                            .member("gold", hourly.gold));
}

} // namespace realm
