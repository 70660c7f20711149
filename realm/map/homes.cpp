#include "realm/map/homes.hpp"

#include "data/map/floor.hpp"
#include "data/map/footprints.hpp"
#include "realm/city/buildings.hpp"
#include "realm/map/view.hpp"
#include "realm/setups.hpp"
#include "rules/march_time.hpp"

#include <cmath>
#include <numbers>

namespace realm {
namespace {

constexpr double SPREAD = 1.0; // tiles from it to the first place that is tried
constexpr int ELBOW_ROOM = 5;  // no other city is as near
constexpr int LAST_HOME_RING = 2;

// Places lie as the seeds of a sunflower do: evenly, and in no rows.
Tile placeNumbered(std::int64_t number)
{
    const double angle = double(number) * 2 * std::numbers::pi * (2 - std::numbers::phi);
    const double out = SPREAD * std::sqrt(double(number));
    return {FIRST_HOME.x + int(std::lround(out * std::cos(angle))),
            FIRST_HOME.y + int(std::lround(out * std::sin(angle)))};
}

bool hasRoomForCity(const World& world, Tile front)
{
    const MapFloor floor(homeTerrain(), 0);
    const auto isOpen = [&floor](Tile tile) {
        return floor.at(tile) == FLOOR_NONE && floor.terrain().river(tile) == 0 &&
               !floor.terrain().isSea(tile);
    };
    const auto canBeHeld = [&](Tile tile) { return getMapConfigData(world.config(), floor, tile).isTaken; };
    if (ringOf(front) > LAST_HOME_RING || !std::ranges::all_of(tilesOfCity(front), isOpen) ||
        !std::ranges::all_of(tilesAround(front, 2), canBeHeld) || !isWallState(MapFloor(), front))
        return false;
    return std::ranges::none_of(cellsIn(world, {{front}, ELBOW_ROOM}), [front](const Cell& cell) {
        return cell.type == POINT_CITY || (!cell.isFree() && Area{{front}, 1}.contains(cell.place.tile));
    });
}

void foundHome(Player& player)
{
    constexpr std::int64_t PLACES = 6'000'000; // they reach all of the map
    std::int64_t number = player.db().integer("SELECT max(place) FROM home");
    while (!hasRoomForCity(player.world(), placeNumbered(number)))
        if (++number > PLACES)
            throw Refusal{"SYSTEM_BUSY"};
    player.db().run("INSERT INTO home VALUES (?, ?, ?)", player.id(), number, centreOf(player).id.number());
    putCity(player, placeNumbered(number));
}

void tellCity(const Player& lord, JsonWriter& entry)
{
    entry.member("centerId", centreOf(lord).id);
}

void showGrownCity(Player& player)
{
    const std::int64_t centre = centreOf(player).id.number();
    if (!player.db().has("SELECT 1 FROM home WHERE lord = ? AND centre != ?", player.id(), centre))
        return;
    player.db().run("UPDATE home SET centre = ? WHERE lord = ?", centre, player.id());
    showCell(player.world(), {homeOf(player)});
}

void describeHome(Player& player, JsonWriter& record)
{
    const Tile home = homeOf(player);
    record.member("x", home.x).member("y", home.y);
}

void setUpLands(Player& player, Words& words)
{
    for (const std::int64_t count = words.number(); std::ssize(landsOf(player)) < count;) {
        const std::vector<Tile> free = freeLandBeside(player);
        if (free.empty())
            return;
        holdLand(player, {free.front()});
    }
}

// Beside the city, as many tiles to its right as the command says.
Place placeBesideCity(Player& player, Words& words)
{
    const int out = int(std::min<std::int64_t>(words.numberOr(1), VIEW_REACH));
    const Tile home = homeOf(player);
    return {{home.x + out, home.y - 1}};
}

void setUpEvent(Player& player, Words& words)
{
    const MapEventRow& row = words.row<MapEventRow>(player.config());
    keepAndTell(player.world(), placeBesideCity(player, words),
                {.row = &row, .left = row.load.second, .ends = player.now() + 1h});
}

void setUpBoss(Player& player, Words& words)
{
    const BossRow& boss = words.row<BossRow>(player.config());
    keepAndTell(player.world(), placeBesideCity(player, words),
                {.boss = &boss, .left = boss.hp, .ends = player.now() + 1h});
}

void setUpCalm(Player& player, Words&)
{
    constexpr int AROUND = 10; // tiles
    for (const Cell& cell : cellsIn(player.world(), {{homeOf(player)}, AROUND}))
        if (cell.event)
            endEvent(player.world(), cell.place);
}

const Feature feature({
    .name = "homes",
    .tables = {"CREATE TABLE home (lord INTEGER PRIMARY KEY, place INTEGER, centre INTEGER)"},
    .hooks = {LordOnMap{tellCity},
              Setup{"lands", "COUNT", "the lord holds so many tiles around the city, as far as some are free",
                    setUpLands},
              Setup{"event", "ID [TILES]",
                    "puts a carriage, bandits or a chest at x + TILES, y - 1 of the city", setUpEvent},
              Setup{"calm", "", "ends all events near the city", setUpCalm},
              Setup{"boss", "ID [TILES]", "puts a boss there", setUpBoss}},
    .found = foundHome,
    .describe = describeHome,
    .settle = showGrownCity,
    .comesFirst = -1, // after the buildings
});

} // namespace

std::vector<Tile> tilesOfCity(Tile front)
{
    std::vector<Tile> tiles = getUnionCityNearCrood(front);
    tiles.push_back(front);
    return tiles;
}

void putCity(const Player& player, Tile front)
{
    for (const Tile tile : tilesOfCity(front))
        keepAndTell(player.world(), {.place = {tile, mapOf(player)},
                                     .type = tile == front ? POINT_CITY : POINT_CBASE,
                                     .centre = front,
                                     .lord = player.id()});
}

Tile drawRoomForCity(World& world)
{
    constexpr int DRAWS = 1000;
    const auto along = [&world] { return ELBOW_ROOM + world.random(HOME_GRID.width() - 2 * ELBOW_ROOM); };
    for (int draw = 0; draw < DRAWS; ++draw) {
        const Tile front{along(), along()};
        if (hasRoomForCity(world, front))
            return front;
    }
    throw Refusal{"SYSTEM_BUSY"};
}

Tile homeOf(const Player& player)
{
    return cityOf(player.on(Link::Game));
}

Tile cityOf(const Player& player)
{
    if (const std::optional<Tile> city = findCity(player))
        return *city;
    throw Refusal{"NOT_FOUND_PLAYER"};
}

std::optional<Tile> findCity(const Player& player)
{
    for (const DbRow& row : player.db().query("SELECT x, y FROM cell WHERE lord = ? AND map = ? AND type = ?",
                                              player.id(), mapOf(player), int(POINT_CITY)))
        return Tile{int(row.integer(0)), int(row.integer(1))};
    return std::nullopt;
}

std::vector<Tile> freeLandBeside(const Player& player)
{
    const Tile home = cityOf(player);
    std::vector<Tile> held = landsOf(player, mapOf(player));
    std::ranges::copy(tilesOfCity(home), std::back_inserter(held));
    std::vector<Tile> seen = held;
    std::vector<Tile> free;
    for (const Tile own : held)
        for (const Tile tile : getNearCrood(own)) {
            if (std::ranges::count(seen, tile) > 0)
                continue;
            seen.push_back(tile);
            if (const Cell cell = cellAt(player.world(), {tile, mapOf(player)});
                cell.isFree() && cell.land->isTaken && !cell.land->wall)
                free.push_back(tile);
        }
    std::ranges::stable_sort(free, {}, [home](Tile tile) { return getMarchDis(home, tile); });
    return free;
}

} // namespace realm
