/*
 * Reads the tables about buildings and answers what other code asks of them: how many of a kind a
 * town centre allows, which row fits a country, kind and level, and which rows are one building.
 * Two columns have a notation of their own; they are first taken as plain text and then parsed by
 * the helpers below, which report a malformed entry under its column's name.
 */
#include "data/config/buildings.hpp"

#include "data/config_row.hpp"

namespace {

// "1203:1105-2": a building of that row, and two of the other.
std::vector<BuildingNeed> readNeeds(std::string_view text, ConfigRow& in)
{
    std::vector<BuildingNeed> needs;
    for (const std::string_view entry : split(text, ':')) {
        const std::size_t dash = entry.find('-');
        BuildingNeed& need = needs.emplace_back();
        const bool counted = dash != entry.npos;
        // Without a dash, find gives npos, so substr takes the whole entry and the count keeps its
        // default: 1203 means one building, 1105-2 means two of row 1105.
        if (!unpack(entry.substr(0, dash), need.building) ||
            (counted && !unpack(entry.substr(dash + 1), need.count)))
            in.report("buildLevel", concat("can't be ", text));
    }
    return needs;
}

// "7:120|45,3:60|80": the animation and its place.
std::vector<BuildingDecoration> readDecorations(std::string_view text, ConfigRow& in)
{
    std::vector<BuildingDecoration> list;
    for (const std::string_view entry : split(text, ',')) {
        // Both positions are held to the entry's size, and the bar is sought only from the colon
        // on. A missing colon therefore also leaves the bar at the end, and the one test below
        // catches either fault before any substr could start past the end. In 7:120|45 the colon
        // is at 1 and the bar at 5, which gives 7, 120 and 45.
        const std::size_t colon = std::min(entry.find(':'), entry.size());
        const std::size_t bar = std::min(entry.find('|', colon), entry.size());
        BuildingDecoration& decoration = list.emplace_back();
        if (bar == entry.size() || !unpack(entry.substr(0, colon), decoration.id) ||
            !unpack(entry.substr(colon + 1, bar - colon - 1), decoration.x) ||
            !unpack(entry.substr(bar + 1), decoration.y))
            in.report("ani", concat("can't be ", text));
    }
    return list;
}

} // namespace

const Table<BuildingRow> BuildingRow::TABLE("building");

void BuildingRow::read(ConfigRow& in)
{
    std::string needs, decorations;
    in("id", id)("countryId", countryId)("type", type)("level", level)("nextlvid", nextlvid);
    in.text("name", name).text("desc", desc).text("nextlvdes", nextlvdes);
    in("icon", icon)("iconWeight", iconWeight)("button", button);
    in("infarmer", infarmer)("inmaxfarmer", inmaxfarmer)("farmer", farmer);
    in("food", cost.food)("wood", cost.wood)("stone", cost.stone)("gold", cost.gold);
    in("time", time)("time2", time2)("power", power)("info", info);
    in.optional("buildLevel", needs)
        .optional("openLevel", openLevel)
        .optional("out1", out1)
        .optional("out2", out2);
    in.optional("era", era).optional("show", show).optional("ani", decorations);
    buildLevel = readNeeds(needs, in);
    ani = readDecorations(decorations, in);

    // The form of ext depends on the kind, so type must have been read by now. A town centre has
    // to have its list of limits; elsewhere the column may be absent.
    if (type == BUILDING_TYPE_CENTER) {
        std::vector<std::pair<std::string, int>> limits;
        in("ext", limits);
        extValue = {limits.begin(), limits.end()};
    } else {
        std::pair<int, std::int64_t> store;
        in.optional("ext", store);
        // Only the second number of the pair is kept; without the column it is 0.
        capacity = store.second;
    }
}

int allowedBuildings(const BuildingRow& centre, std::string_view type)
{
    const auto limit = centre.extValue.find(type);
    // A kind that the centre doesn't list may stand once, so a ban needs an explicit 0 in the
    // table.
    return limit == centre.extValue.end() ? 1 : limit->second;
}

const BuildingRow* findBuilding(const Config& config, CountryId country, std::string_view type, int level)
{
    // Goes through the whole table and takes the first match; the numbers are compared before the
    // text because that is cheaper.
    for (const BuildingRow& row : config.all<BuildingRow>())
        if (row.countryId == country && row.level == level && row.type == type)
            return &row;
    return nullptr;
}

std::string buildingKey(const BuildingRow& row)
{
    // The last two digits of a wonder's id are dropped: rows 4501 and 4502 both give wonder45,
    // while 4601 gives wonder46.
    return row.type == BUILDING_TYPE_WONDER ? concat(row.type, row.id.number() / 100) : row.type;
}

const Table<BuildingShopRow> BuildingShopRow::TABLE("buildingShop");

void BuildingShopRow::read(ConfigRow& in)
{
    in("id", id)("countryId", countryId)("shopType", shopType)("buildingId", buildingId)("sort", sort);
}

const Table<BuildingQueueRow> BuildingQueueRow::TABLE("buildingQueue");

void BuildingQueueRow::read(ConfigRow& in)
{
    in("id", id)("initMinFamer", initMinFamer)("initMaxFamer", initMaxFamer);
}

const Table<CityResourceRow> CityResourceRow::TABLE("cityResource");

void CityResourceRow::read(ConfigRow& in)
{
    in("id", id)("type", type)("out", out)("time", time)("worker", worker);
}

const Table<BuildingTitleRow> BuildingTitleRow::TABLE("buildingTitle");

void BuildingTitleRow::read(ConfigRow& in)
{
    in("id", id)("type", type).text("title", title, ',');
}

const Table<BuildingTipRow> BuildingTipRow::TABLE("buildingTip");

void BuildingTipRow::read(ConfigRow& in)
{
    // This table is keyed by the kind of building, so its type column fills the id.
    in("type", id).text("tips", tips);
}
