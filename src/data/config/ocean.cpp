#include "data/config/ocean.hpp"

#include "data/config_row.hpp"

namespace {

using Numbers = std::vector<int>;

// "1,2|3,4": each item's numbers. An empty item ends the column.
std::vector<Numbers> readItems(ConfigRow& in, std::string_view column, std::size_t fewest)
{
    std::string text;
    in(column, text);
    std::ranges::replace(text, ':', ',');
    std::vector<Numbers> items;
    for (const std::string_view item : split(text, '|')) {
        if (item.empty())
            break;
        if (!unpack(item, items.emplace_back()) || items.back().size() < fewest) {
            in.report(column, concat("can't hold ", item));
            return {};
        }
    }
    return items;
}

} // namespace

const Table<ShipRow> ShipRow::TABLE("ship");
const Table<ShipNpcRow> ShipNpcRow::TABLE("shipNpc");
const Table<OceanAreaRow> OceanAreaRow::TABLE("oceanArea");

void ShipRow::read(ConfigRow& in)
{
    in("id", id)("soldierId", soldierId).text("name", name)("icon", icon);
    in("hp", hp)("speed", speed)("bingli", bingli)("repairTime", repairTime)("repairRatio", repairRatio);
    in("food", cost.food)("wood", cost.wood)("stone", cost.stone)("gold", cost.gold);
    if (hp <= 0 || speed <= 0 || repairTime <= 0)
        in.report("hp", "must be above 0, like speed and repairTime");
}

void ShipNpcRow::read(ConfigRow& in)
{
    in("id", id).text("name", name)("icon", icon).text("desc", desc);
    in("power", power)("rank", rank)("level", level)("npc", npc);
}

void OceanAreaRow::read(ConfigRow& in)
{
    Tile gathering;
    in("id", id).text("name", name)("pointX", gathering.x)("pointY", gathering.y)("rank", rank);
    points = {gathering};
    for (const Numbers& slot : readItems(in, "other_point", 2))
        points.push_back({slot[0], slot[1]});
    for (const Numbers& stronghold : readItems(in, "defenders", 3))
        defenders[ShipNpcId(stronghold[0])] = {stronghold[1], stronghold[2]};
    for (const Numbers& route : readItems(in, "path", 1)) {
        std::vector<SeaAreaId>& via = path[SeaAreaId(route[0])];
        for (std::size_t i = 1; i < route.size(); ++i)
            via.emplace_back(route[i]);
    }
}

const ShipRow* findShip(const Config& config, SoldierId id)
{
    for (const ShipRow& ship : config.all<ShipRow>())
        if (ship.soldierId == id || ship.id.number() == id.number())
            return &ship;
    return nullptr;
}

const OceanAreaRow* seaAreaAt(const Config& config, Tile point)
{
    const auto isThere = [point](const auto& stronghold) { return stronghold.second == point; };
    for (const OceanAreaRow& area : config.all<OceanAreaRow>())
        if (area.point() == point || std::ranges::any_of(area.defenders, isThere))
            return &area;
    return nullptr;
}

const ShipNpcRow* seaStrongholdAt(const Config& config, Tile point)
{
    if (const OceanAreaRow* const area = seaAreaAt(config, point))
        for (const auto& [id, place] : area->defenders)
            if (place == point)
                return config.find(id);
    return nullptr;
}
