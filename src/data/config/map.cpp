#include "data/config/map.hpp"

#include "data/config_row.hpp"
#include "data/map/floor.hpp"

#include <cstdlib>

namespace {

// The hundreds of a land's id; the rest is its level.
enum LandKind
{
    FIRST_PLOT = 1, // food, wood, stone, gold
    GRASSLAND = 5,
    WOODLAND,
    HILLS,
    DESERT,
    SNOWFIELD,
    MARSH,
    RIVERSIDE,
    WAYSIDE,
    WALL,
    MOUNTAIN,
    SEA
};
constexpr int PLOT_LEVELS = 10;
constexpr int FIRST_RICH_RING = 4;

LandId landId(int kind, int level)
{
    return LandId(kind * 100 + level);
}

LandKind wildKind(const Terrain& terrain, int floor, Tile tile)
{
    const Soil soil = terrain.soil(tile);
    if (isRoad(floor))
        return WAYSIDE;
    if (terrain.river(tile) != 0)
        return RIVERSIDE;
    if (floor >= FLOOR_FIRST_WOOD && floor < FLOOR_REEDS)
        return WOODLAND;
    if (floor >= FLOOR_FIRST_HILL || soil == Soil::Rock)
        return HILLS;
    if (soil == Soil::Marsh)
        return MARSH;
    if (soil == Soil::Snow || soil == Soil::Ice)
        return SNOWFIELD;
    return soil == Soil::Sand || soil == Soil::Dune ? DESERT : GRASSLAND;
}

// Two levels lie mixed, without a pattern that the eye could follow.
int wildLevel(Tile tile)
{
    const unsigned mixed = (unsigned(tile.x) * 73856093U ^ unsigned(tile.y) * 19349663U) * 2654435761U;
    return 1 + int(mixed >> 31) + int(ringOf(tile) >= FIRST_RICH_RING);
}

LandId getMapDataById(const MapFloor& map, Tile tile)
{
    const int floor = map.at(tile);
    if (map.terrain().isSea(tile))
        return landId(SEA, 0);
    if (floor == FLOOR_UNDER || (floor >= FLOOR_FIRST_MOUNTAIN && floor <= FLOOR_LAST_MASSIF))
        return landId(MOUNTAIN, 0);
    if (floor == FLOOR_WALL_ALONG_X || floor == FLOOR_WALL_ALONG_Y)
        return landId(WALL, 0);
    if (floor >= FLOOR_FIRST_PLOT && floor <= FLOOR_LAST_PLOT) {
        const int plot = floor - FLOOR_FIRST_PLOT;
        return landId(FIRST_PLOT + plot / PLOT_LEVELS, 1 + plot % PLOT_LEVELS);
    }
    return landId(wildKind(map.terrain(), floor, tile), wildLevel(tile));
}

} // namespace

const Table<LandRow> LandRow::TABLE("land");

void LandRow::read(ConfigRow& in)
{
    in("id", id).text("name", name)("landlv", landlv)("isTaken", isTaken);
    in.optional("wall", wall).optional("highLand", highLand).optional("ext", ext);
    in.optional("npclv", npclv).optional("npc", npc);
    in.optional("toolId", toolId).optional("kaoguItems", kaoguItems);
}

const LandRow& getMapConfigData(const Config& config, const MapFloor& floor, Tile tile)
{
    return config[getMapDataById(floor, tile)];
}

int ringOf(Tile tile)
{
    constexpr int WIDTH = 100;
    const int out = std::max(std::abs(tile.x - THRONE_POINT.x), std::abs(tile.y - THRONE_POINT.y));
    return std::max(1, LAST_RIM - (out + WIDTH / 2 - 1) / WIDTH);
}

const Table<MapEventRow> MapEventRow::TABLE("mapEvent");

void MapEventRow::read(ConfigRow& in)
{
    in("id", id)("type", type)("level", level).text("name", name).text("desc", desc);
    in.optional("color", color).optional("npc", npc).optional("lootInfo", lootInfo);
    if (isCarriage())
        in("mapOutType", mapOutType)("carriageLv", carriageLv)("reward", reward)("load", load);
}

const MapEventRow* getEventDataById(const Config& config, MapEventId id)
{
    return config.find(id);
}

const MapEventRow* carriageOf(const Config& config, const LandRow& land)
{
    if (!land.ext.empty())
        for (const MapEventRow& row : config.all<MapEventRow>())
            if (row.level == land.landlv && row.mapOutType == land.ext.front().first)
                return &row;
    return nullptr;
}

const Table<BossRow> BossRow::TABLE("boss");

void BossRow::read(ConfigRow& in)
{
    in("id", id).text("name", name).text("desc", desc)("icon", icon)("type", type)("level", level)("hp", hp);
    in.optional("strength", strength).optional("drop", drop)("spoils", spoils);
}

const Table<FortRow> FortRow::TABLE("fort");

void FortRow::read(ConfigRow& in)
{
    std::string bonuses;
    in("id", id)("x", x)("y", y).text("name", name)("icon", icon)("huan", huan)("herotype", herotype);
    in("ext", ext).text("desc", bonuses, '|').text("nomasterDesc", nomasterDesc);
    in("firstDrop", firstDrop)("defense", defense)("npc", npc);
    if (id != fortAt(x, y))
        in.report("id", "isn't x × 10000 + y");
    for (const std::string_view bonus : split(bonuses, '|')) {
        const std::vector<std::string_view> fields = split(bonus, ':');
        if (int number = 0; fields.size() == 3 && unpack(fields[0], number))
            desc.push_back({number, std::string(fields[1]), std::string(fields[2])});
        else
            in.report("desc", "is no list of icon:label:value");
    }
    in.optional("castellanBuff", castellanBuff);
}

const Table<UnionCityRow> UnionCityRow::TABLE("unionCity");

void UnionCityRow::read(ConfigRow& in)
{
    in("id", id)("x", x)("y", y).text("name", name)("icon", icon);
}

const Table<PveBuildRow> PveBuildRow::TABLE("pveBuild");

void PveBuildRow::read(ConfigRow& in)
{
    in("id", id).text("name", name).text("desc", desc)("model", model)("lootInfo", lootInfo);
}

const Table<BastionRow> BastionRow::TABLE("bastion");

void BastionRow::read(ConfigRow& in)
{
    in("id", id)("food", food)("wood", wood)("stone", stone)("gold", gold)("time", time);
    in("defense", defense)("num", num)("speed", speed);
}

const Table<FlagRow> FlagRow::TABLE("flag");

void FlagRow::read(ConfigRow& in)
{
    in("id", id)("icon", icon);
}
