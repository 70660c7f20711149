// Set-up commands for a city's buildings. They cost nothing, ask for nothing, and staff what they build.
#include "realm/city/builders.hpp"
#include "realm/city/work.hpp"
#include "realm/city/workers.hpp"
#include "realm/setups.hpp"
#include "rules/needs.hpp"

#include <algorithm>
#include <climits>

namespace realm {
namespace {

const BuildingRow& rowOf(const Player& player, std::string_view type, std::int64_t level)
{
    const BuildingRow* const row =
        findBuilding(player.config(), countryOf(player), type, int(std::min<std::int64_t>(level, INT_MAX)));
    if (!row)
        throw SetupMistake{concat("there is no building ", type, " of level ", level)};
    return *row;
}

// The first ones of a kind stand on the first plots of its ground.
void put(Player& player, const BuildingRow& row, std::int64_t number)
{
    const PlotId plot(row.iconWeight * std::int64_t(1000) + number);
    if (!isPlotFor(player, plot, row))
        throw SetupMistake{concat("no city has room for ", number, " of them")};
    finishWork(player, plot);
    raise(player, plot, row);
}

void build(Player& player, Words& words)
{
    const std::string_view type = words.word();
    const BuildingRow& row = rowOf(player, type, words.number());
    for (std::int64_t number = 1, count = words.numberOr(1); number <= count; ++number)
        put(player, row, number);
    sendIdleWorkers(player);
}

// The same building at that level, or at its highest.
const BuildingRow& grown(const Config& config, const BuildingRow& building, int level)
{
    const BuildingRow* row = &building;
    while (row->level < level && row->nextlvid)
        row = &config[row->nextlvid];
    return *row;
}

void finishAll(Player& player, Words&)
{
    for (const Work& work : workOf(player))
        finishWork(player, work.plot);
}

void growCity(Player& player, Words& words)
{
    const Config& config = player.config();
    const int level = rowOf(player, BUILDING_TYPE_CENTER, words.number()).level;
    finishAll(player, words);
    for (const Building& building : buildingsOf(player)) {
        if (building.row->type == BUILDING_TYPE_CENTER && building.row->level > level)
            throw SetupMistake{concat("the town centre has level ", building.row->level, " already")};
        if (building.row->level < level)
            raise(player, building.plot, grown(config, *building.row, level));
    }
    const CountryId country = countryOf(player);
    for (const BuildingShopRow& offer : config.all<BuildingShopRow>()) {
        const BuildingRow& row = config[offer.buildingId];
        if (offer.countryId != country || config[row.openLevel].level > level)
            continue;
        if (!bHaveLevelBuilding(rowsOf(buildingsOf(player)), row.type, 1))
            put(player, grown(config, row, level), 1);
    }
    sendIdleWorkers(player);
}

const Feature citySetups({
    .name = "city setups",
    .hooks = {Setup{"build", "TYPE LEVEL [COUNT]",
                    "so many buildings of that type (center, house, food …) have that level", build},
              Setup{"city", "LEVEL", "raises all buildings, and adds one of each type that is open by then",
                    growCity},
              Setup{"finish", "", "ends all work in the city's buildings, as if its time had come",
                    finishAll}},
});

} // namespace
} // namespace realm
