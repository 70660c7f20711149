// The activities of the world map's bosses: the hunt ranks the damage done to any, the festival's beast comes
// to each lord's gates, with pumpkins full of gifts, and the night demon to all at once.
#include "data/map/footprints.hpp"
#include "net/codes.hpp"
#include "realm/activities/calendar.hpp"
#include "realm/activities/prize_tables.hpp"
#include "realm/goods.hpp"
#include "realm/lord.hpp"
#include "realm/map/homes.hpp"
#include "realm/map/view.hpp"
#include "realm/neighbours.hpp"
#include "realm/war/orders.hpp"

namespace realm {
namespace {

using namespace calendar;

constexpr int BEAST_WITHIN = 4, DEMON_WITHIN = 8; // tiles
constexpr MapEventId PUMPKIN{701};
constexpr int PUMPKINS = 3;
constexpr int HUNT_REWARDS = 10, DEMON_REWARDS = 11;
constexpr std::size_t RANKS_AT_THE_LAIR = 5;
constexpr std::string_view BEAST_CAME = "came", MARCHED = "marched";

// Open land, clear of all buildings.
bool isFitForLair(const World& world, Tile tile)
{
    if (!HOME_GRID.contains(tile.x, tile.y))
        return false;
    const Cell cell = cellAt(world, {tile});
    return cell.isBare() && cell.land->isTaken && !cell.land->wall &&
           std::ranges::all_of(cellsIn(world, {{tile}, 1}),
                               [](const Cell& near) { return near.type == POINT_NORMAL; });
}

// Farther away where all is crowded.
Tile lairNear(World& world, Tile middle, int reach)
{
    for (;; reach *= 2) {
        std::vector<Tile> tiles = tilesAround(middle, reach);
        std::ranges::rotate(tiles, tiles.begin() + world.random(int(tiles.size())));
        for (const Tile tile : tiles)
            if (isFitForLair(world, tile))
                return tile;
    }
}

void putBoss(World& world, Tile tile, BossId id, Millis ends)
{
    const BossRow& boss = world.config()[id];
    keepAndTell(world, {tile}, {.boss = &boss, .left = boss.hp, .ends = ends});
}

// `items` names each kind once.
void describeSpoils(const Player& player, const Run& run, const std::vector<ItemAmounts>& spoils,
                    JsonWriter& detail)
{
    std::vector<ItemId> items;
    for (const ItemAmounts& some : spoils)
        for (const auto& [item, count] : some)
            if (std::ranges::count(items, item) == 0)
                items.push_back(item);
    detail.member("open", int(run.state))
        .member("countDown", run.secondsLeft(player.now()))
        .member("items", items);
}

// --- The hunt ---

void describeHunt(const Player& player, const Run& run, JsonWriter& detail)
{
    std::vector<ItemAmounts> spoils;
    for (const ActivityPrizeRow* const prize : prizesOf(player.config(), run.id))
        spoils.push_back(prize->items);
    spoils.push_back(player.config()[ROAMING_LEGION].spoils);
    describeSpoils(player, run, spoils, detail);
}

// --- The festival: each day one beast and its pumpkins, as soon as the lord looks for them ---

void bringFestival(const Player& player)
{
    const Run run = runOf(player, ACTIVITY_ID_FESTIVAL);
    const std::int64_t day = dayOf(player.now());
    if (!run.isOpen() || noted(player, run, BEAST_CAME, day) != 0)
        return;
    note(player, run, BEAST_CAME, day, 1);
    World& world = player.world();
    const Millis ends = player.now() + untilTomorrow(player);
    putBoss(world, lairNear(world, homeOf(player), BEAST_WITHIN), BEAST_OF_THE_YEAR, ends);
    for (int i = 0; i < PUMPKINS; ++i)
        keepAndTell(world, {lairNear(world, homeOf(player), BEAST_WITHIN)},
                    {.row = &world.config()[PUMPKIN], .ends = ends});
}

void describeBeast(const Player& player, const Run& run, JsonWriter& detail)
{
    const BossRow& beast = player.config()[BEAST_OF_THE_YEAR];
    describeSpoils(player, run, {beast.drop, beast.spoils}, detail);
}

// --- The night demon ---

// Its gate is known as soon as a run is announced, and moves only where a building has come.
Tile gateOf(World& world, const Run& run)
{
    for (const DbRow& row : world.db().query("SELECT x, y FROM demon_gate WHERE run = ?", run.number))
        if (const Tile known{int(row.integer(0)), int(row.integer(1))};
            cellAt(world, {known}).type == POINT_NORMAL)
            return known;
    const Tile gate = lairNear(world, FIRST_HOME, DEMON_WITHIN);
    world.db().run("INSERT OR REPLACE INTO demon_gate VALUES (?, ?, ?)", run.number, gate.x, gate.y);
    return gate;
}

void openGate(World& world, const Run& run)
{
    putBoss(world, gateOf(world, run), NIGHT_DEMON, run.ends);
}

// 0 where it is slain, or hasn't come.
std::int64_t healthOfDemon(World& world, const Run& run)
{
    if (!run.isOpen())
        return 0;
    const std::optional<Event> event = cellAt(world, {gateOf(world, run)}).event;
    return event && event->boss && event->boss->id == NIGHT_DEMON ? event->left : 0;
}

void describeDemon(const Player& player, const Run& run, JsonWriter& detail)
{
    const bool isThere = healthOfDemon(player.world(), run) > 0;
    const Run shown = run.isOpen() && !isThere ? runNumbered(player, run.id, run.number + 1) : run;
    const Tile gate = gateOf(player.world(), shown);
    detail.member("state", int(isThere))
        .member("countdown", shown.left(player.now()).count())
        .member("bossId", NIGHT_DEMON)
        .member("mumbx", gate.x)
        .member("mumby", gate.y);
}

void showDemonRanks(Player& player, const Json&)
{
    const Run run = runOf(player, ACTIVITY_ID_MUMBO);
    std::vector<JsonWriter> list;
    for (const auto& [lord, damage] : standingsOf(player.world(), run))
        if (list.size() < RANKS_AT_THE_LAIR)
            list.push_back(JsonWriter().member("name", nameOf(lord)).member("hurt", damage));
    player.send(MsgCode::MSG_MUMBO_RANKINIT, JsonWriter()
                                                 .member("bossId", NIGHT_DEMON)
                                                 .member("curHp", healthOfDemon(player.world(), run))
                                                 .member("allHp", player.config()[NIGHT_DEMON].hp)
                                                 .member("list", list)
                                                 .member("countdown", run.left(player.now()).count()));
}

// Each neighbour once, so that most of it is left to the people.
void marchOnDemon(Player& neighbour)
{
    World& world = neighbour.world();
    const Run run = runOf(world, ACTIVITY_ID_MUMBO);
    if (healthOfDemon(world, run) == 0 || noted(neighbour, run, MARCHED) != 0)
        return;
    if (!war::order(neighbour, MUMBO_ATTACK, gateOf(world, run), war::detach(neighbour, 0.25, 500)))
        note(neighbour, run, MARCHED, 0, 1);
}

const Feature feature({
    .name = "boss activities",
    .tables = {"CREATE TABLE demon_gate (run INTEGER PRIMARY KEY, x INTEGER, y INTEGER)"},
    .requests = {{MsgCode::MSG_MUMBO_RANKINIT, showDemonRanks}},
    .hooks = {Activity{.id = ACTIVITY_ID_BOSS, .describe = describeHunt, .closes = payRace},
              Activity{.id = ACTIVITY_ID_FESTIVAL, .describe = describeBeast},
              Activity{
                  .id = ACTIVITY_ID_MUMBO, .describe = describeDemon, .opens = openGate, .closes = payRace},
              InView{[](const Player& viewer, Area) { bringFestival(viewer); }},
              Habit{.name = "demon", .turn = marchOnDemon},
              PrizeTable{HUNT_REWARDS, prizesFor<ACTIVITY_ID_BOSS>},
              PrizeTable{DEMON_REWARDS, prizesFor<ACTIVITY_ID_MUMBO>}},
});

} // namespace
} // namespace realm
