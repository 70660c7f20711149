#include "realm/map/view.hpp"

#include "data/map/terrain.hpp"
#include "net/codes.hpp"
#include "realm/buttons.hpp"
#include "realm/cross/war.hpp"
#include "realm/entry.hpp"
#include "realm/lord.hpp"
#include "realm/save.hpp"

namespace realm {
namespace {

using std::chrono::seconds;

constexpr int MINI_REACH = 30;
constexpr int MOST_CELLS = 600; // a client that has more drops the far ones
constexpr std::string_view EVENTS_MOVE = "views", WALL_FALLS = "walls";

void writeLord(const Player& viewer, std::int64_t lord, JsonWriter& entry)
{
    const Player holder(viewer.world(), lord, viewer.link());
    entry.member("uid", lord).member("name", nameOf(holder));
    for (const LordOnMap& feature : hooks<LordOnMap>())
        feature.tell(holder, entry);
}

void writeEvent(const Event& event, Millis now, JsonWriter& entry)
{
    const std::int64_t time = (event.ends - now).count();
    if (event.row)
        entry.member("eventId", event.row->id).member("etime", time).member("data", event.left);
    else
        entry.member("bossId", event.boss->id)
            .member("bossTime", time)
            .member("bossHp", event.left)
            .member("bossType", event.boss->type)
            .member("isMagicGod", event.boss->id == NIGHT_DEMON);
}

JsonWriter describe(const Player& viewer, const Cell& cell)
{
    JsonWriter entry = entryAt(cell.place.tile);
    const Site* const site = hookFor<Site>(cell);
    entry.member("state",
                 int(site && site->stateFor ? site->stateFor(viewer, cell) : relationOf(viewer, cell.lord)));
    if (cell.type != POINT_FORT) // whose `type` is its state of war
        entry.member("type", int(cell.type));
    if (cell.status != LAND_PLAIN)
        entry.member("pstatus", int(cell.status))
            .member("time", std::chrono::ceil<seconds>(cell.statusEnds - viewer.now()).count());
    if (cell.event)
        writeEvent(*cell.event, viewer.now(), entry);
    if (site)
        site->tell(viewer, cell, entry);
    return entry;
}

// A client makes the others itself: from a fort, the throne, or the list of city-states.
bool isTold(const Cell& cell)
{
    return !cell.isBare() && cell.type != POINT_FBASE && cell.type != POINT_TBASE &&
           cell.type != POINT_UNIONCITY && cell.type != POINT_UNIONCITY_BASE;
}

void noteSent(const Player& viewer, const Cell& cell)
{
    viewer.db().run("INSERT OR REPLACE INTO map_sent VALUES (?, ?, ?, ?, ?)", viewer.id(), mapOf(viewer),
                    cell.place.tile.x, cell.place.tile.y, cell.lord);
}

// Forgets them too.
std::vector<Tile> takeSent(const Player& viewer, Area area)
{
    std::vector<Tile> tiles;
    for (const DbRow& row : viewer.db().query(
             "DELETE FROM map_sent WHERE viewer = ? AND map = ? AND x BETWEEN ? AND ?"
             " AND y BETWEEN ? AND ? RETURNING x, y",
             viewer.id(), mapOf(viewer), area.first().x, area.last().x, area.first().y, area.last().y))
        tiles.push_back({int(row.integer(0)), int(row.integer(1))});
    return tiles;
}

bool knowsLord(const Player& viewer, std::int64_t lord)
{
    return viewer.db().has("SELECT 1 FROM map_sent WHERE viewer = ? AND map = ? AND lord = ?", viewer.id(),
                           mapOf(viewer), lord);
}

MiniMapTag tagOf(OccState state)
{
    switch (state) {
    case OCC_STATE_OWN:
        return MINE_TAG;
    case OCC_STATE_ALLIED:
        return FAMILY_TAG;
    case OCC_STATE_CAPTIVE:
    case OCC_STATE_CAPTIVE_ALLYED:
        return CAPTIVE_TAG;
    default:
        return ENEMY_TAG;
    }
}

// Cities, forts and the throne, and of all land only the lord's own.
std::vector<std::vector<int>> miniMap(const Player& viewer, Area area)
{
    std::vector<std::vector<int>> dots;
    for (const Cell& cell : heldCellsIn(viewer.world(), area))
        if (cell.type == POINT_CITY || (cell.lord == viewer.id() && cell.type != POINT_CBASE))
            dots.push_back({cell.place.tile.x, cell.place.tile.y, tagOf(relationOf(viewer, cell.lord))});
    const auto add = [&dots, area](Tile tile, MiniMapTag tag) {
        if (area.contains(tile))
            dots.push_back({tile.x, tile.y, tag});
    };
    if (area.middle.map == CROSS_MAP) {
        for (const FortRow& fort : viewer.config().all<CrossFortRow>())
            add({fort.x, fort.y}, FORTRESS_TAG);
        for (const cross::ServerRow& server : viewer.config().all<cross::ServerRow>())
            add(server.throne, THRONE_TAG);
        return dots;
    }
    for (const FortRow& fort : viewer.config().all<FortRow>())
        add({fort.x, fort.y}, FORTRESS_TAG);
    add(THRONE_POINT, THRONE_TAG);
    return dots;
}

void tellCityStates(const Player& viewer, Area area)
{
    std::vector<JsonWriter> states;
    for (const UnionCityRow& state : viewer.config().all<UnionCityRow>())
        if (area.contains({state.x, state.y}))
            states.push_back(entryAt({state.x, state.y}));
    if (!states.empty())
        viewer.send(MsgCode::SERVANT_PVE_GET_UNIONCITY_LIST, JsonWriter().member("list", states));
}

// The cells by their holders; forts go into a list of their own.
void writeCells(const Player& viewer, const std::vector<Cell>& cells, JsonWriter& block)
{
    std::map<std::int64_t, std::vector<JsonWriter>> byLord;
    std::vector<JsonWriter> groups;
    std::vector<JsonWriter> forts;
    for (const Cell& cell : cells) {
        if (cell.type == POINT_FORT)
            forts.push_back(describe(viewer, cell));
        else if (cell.type == POINT_THRONE) // it has to be the first of a group
            groups.push_back(JsonWriter().member("list", std::vector{describe(viewer, cell)}));
        else
            byLord[cell.lord].push_back(describe(viewer, cell));
    }
    for (const auto& [lord, entries] : byLord) {
        JsonWriter& group = groups.emplace_back();
        if (lord != 0)
            writeLord(viewer, lord, group);
        group.member("list", entries);
    }
    block.member("list", groups).member("flist", forts);
}

// One timer serves all who watch. What came and went while the device slept, nobody has to see.
void awaitNextView(World& world)
{
    for (const DbRow& row : world.db().query("SELECT moves FROM map_view WHERE moves IS NOT NULL"
                                             " ORDER BY moves LIMIT 1"))
        world.setTimer(EVENTS_MOVE, 0, std::max(Millis(row.integer(0)), world.present()));
}

// Who only watches sees events come and go too.
void awaitNextEvent(const Player& viewer, const std::vector<Cell>& cells)
{
    std::optional<std::int64_t> next;
    for (const Cell& cell : cells)
        if (cell.event)
            next = std::min(next.value_or(INT64_MAX), cell.event->ends.count());
    viewer.db().run("UPDATE map_view SET moves = ? WHERE viewer = ? AND map = ?", next, viewer.id(),
                    mapOf(viewer));
    awaitNextView(viewer.world());
}

void showArea(const Player& viewer, Area view)
{
    std::vector<Cell> cells = cellsIn(viewer.world(), view);
    std::erase_if(cells, [](const Cell& cell) { return !isTold(cell); });
    for (const Tile tile : takeSent(viewer, view))
        if (std::ranges::none_of(cells, [tile](const Cell& cell) { return cell.place.tile == tile; }))
            viewer.send(MsgCode::MSG_WORLD_REMOVE, entryAt(tile));
    for (const Cell& cell : cells)
        noteSent(viewer, cell);

    const Area wide{view.middle, MINI_REACH};
    JsonWriter block = entryAt(view.middle.tile);
    block.member("max_cell_nums", MOST_CELLS).member("mini", miniMap(viewer, wide));
    writeCells(viewer, cells, block);
    if (view.middle.map == HOME_MAP)
        tellCityStates(viewer, wide);
    viewer.send(MsgCode::WORLD_MAP_VIEW, block);
    for (const InView& feature : hooks<InView>())
        feature.tell(viewer, view);
    awaitNextEvent(viewer, cells);
}

void look(Player& player, const Json& content)
{
    const auto within = [](const Json& at) {
        return int(std::clamp<std::int64_t>(at.toInt(), 0, HOME_GRID.width() - 1));
    };
    player.db().run("INSERT OR REPLACE INTO map_view VALUES (?, ?, ?, ?, NULL)", player.id(), mapOf(player),
                    within(content["x"]), within(content["y"]));
    showView(player);
}

// A client that signs in or loads the map knows no cell.
void forgetView(Player& player)
{
    player.db().run("DELETE FROM map_view WHERE viewer = ? AND map = ?", player.id(), mapOf(player));
    player.db().run("DELETE FROM map_sent WHERE viewer = ? AND map = ?", player.id(), mapOf(player));
}

void tellMap(Player& player)
{
    player.send(MsgCode::FORT_RIM_STATE, JsonWriter().member("step", openRims(player.world())));
    showView(player);
}

void beginAnew(Player& player)
{
    forgetView(player);
    tellMap(player);
}

void moveEvents(World& world, std::int64_t)
{
    std::vector<std::pair<std::int64_t, Link>> due;
    for (const DbRow& row : world.db().query(
             "UPDATE map_view SET moves = NULL WHERE moves <= ? RETURNING viewer, map", world.now().count()))
        due.emplace_back(row.integer(0), Link(row.integer(1)));
    for (const auto& [viewer, link] : due)
        if (std::ranges::count(world.signedIn(link), viewer) > 0)
            showView({world, viewer, link});
    awaitNextView(world);
}

// Another one falls each day, before the eyes of whoever has the map open. The last one opens the throne.
void showWalls(World& world)
{
    world.sendToAll(world.signedIn(), MsgCode::FORT_RIM_STATE, JsonWriter().member("step", openRims(world)));
    showCell(world, {THRONE_POINT});
    if (openRims(world) < LAST_RIM)
        world.setTimer(WALL_FALLS, 0, world.now() + 24h - (world.now() - world.foundedAt()) % 24h);
}

const Feature feature({
    .name = "map views",
    .tables = {"CREATE TABLE map_view (viewer INTEGER, map INTEGER, x INTEGER, y INTEGER,"
               " PRIMARY KEY (viewer, map)) WITHOUT ROWID",
               "CREATE TABLE map_sent (viewer INTEGER, map INTEGER, x INTEGER, y INTEGER, lord INTEGER,"
               " PRIMARY KEY (viewer, map, x, y)) WITHOUT ROWID",
               "DROP TABLE map_view", "DROP TABLE map_sent", "DELETE FROM timer WHERE name = 'view'"},
    .requests = {{MsgCode::WORLD_MAP_VIEW, look},
                 {MsgCode::ALLIANCE_SENDMOVECITY, [](Player& player, const Json&) { beginAnew(player); }}},
    .realmTimers = {{EVENTS_MOVE, moveEvents},
                    {WALL_FALLS, [](World& world, std::int64_t) { showWalls(world); }}},
    .hooks = {Opens{OpenButtonID_Battle, [](const Player&) { return true; }}, Enters{forgetView},
              cross::Tells{beginAnew},
              PassingTable{"map_view (viewer INTEGER, map INTEGER, x INTEGER, y INTEGER, moves INTEGER,"
                           " PRIMARY KEY (viewer, map)) WITHOUT ROWID"},
              PassingTable{"map_sent (viewer INTEGER, map INTEGER, x INTEGER, y INTEGER, lord INTEGER,"
                           " PRIMARY KEY (viewer, map, x, y)) WITHOUT ROWID"}},
    .open = showWalls,
    .tell = tellMap,
});

} // namespace

std::optional<Area> viewOf(const Player& player)
{
    for (const DbRow& row : player.db().query("SELECT x, y FROM map_view WHERE viewer = ? AND map = ?",
                                              player.id(), mapOf(player)))
        return Area{{{int(row.integer(0)), int(row.integer(1))}, mapOf(player)}, VIEW_REACH};
    return {};
}

std::vector<Player> watchersOf(World& world, Place place)
{
    const Link link = Link(place.map);
    const std::vector<std::int64_t> present = world.signedIn(link);
    std::vector<Player> watchers;
    for (const DbRow& row :
         world.db().query("SELECT viewer FROM map_view WHERE map = ? AND max(abs(x - ?), abs(y - ?)) <= ?",
                          place.map, place.tile.x, place.tile.y, VIEW_REACH))
        if (std::ranges::count(present, row.integer(0)) > 0)
            watchers.emplace_back(world, row.integer(0), link);
    return watchers;
}

void showCell(World& world, Place place)
{
    const std::vector<Player> watchers = watchersOf(world, place);
    if (watchers.empty())
        return;
    const Cell cell = cellAt(world, place);
    for (const Player& viewer : watchers) {
        if (!isTold(cell)) {
            if (!takeSent(viewer, {place}).empty())
                viewer.send(MsgCode::MSG_WORLD_REMOVE, entryAt(place.tile));
        } else if (cell.type == POINT_FORT || (cell.lord != 0 && !knowsLord(viewer, cell.lord))) {
            showView(viewer); // only a block brings these
        } else {
            JsonWriter entry = describe(viewer, cell);
            if (cell.lord != 0)
                writeLord(viewer, cell.lord, entry);
            noteSent(viewer, cell);
            viewer.send(MsgCode::WORLD_POINT, entry);
        }
    }
}

void showView(const Player& player)
{
    if (const std::optional<Area> view = viewOf(player))
        showArea(player, *view);
}

} // namespace realm
