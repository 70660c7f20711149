#include "realm/map/cells.hpp"

#include "data/map/floor.hpp"
#include "data/map/footprints.hpp"
#include "net/codes.hpp"
#include "realm/alliance/captives.hpp"
#include "realm/cross/war.hpp"
#include "realm/map/view.hpp"
#include "realm/map/wilds.hpp"
#include "realm/properties.hpp"

#include <cstdlib>

namespace realm {
namespace {

constexpr int RIMS_OPEN_AT_FIRST = 2;

DbRows rowsIn(const World& world, Area area, std::string_view select)
{
    return world.db().query(concat(select, " WHERE map = ? AND x BETWEEN ? AND ? AND y BETWEEN ? AND ?"),
                            area.middle.map, area.first().x, area.last().x, area.first().y, area.last().y);
}

Tile tileIn(const DbRow& row, int column)
{
    return {int(row.integer(column)), int(row.integer(column + 1))};
}

// The cells of an area, as one source after the other adds to them.
class Survey
{
public:
    Survey(const World& world, Area area)
        : world_(world), area_(area),
          floor_(area.middle.map == CROSS_MAP ? MapFloor(crossTerrain())
                                              : MapFloor(homeTerrain(), openRims(world)))
    {}

    void addHeld()
    {
        for (const DbRow& row :
             rowsIn(world_, area_,
                    "SELECT x, y, type, centre_x, centre_y, lord, status, status_ends FROM cell")) {
            Cell& cell = at(tileIn(row, 0));
            cell.type = PointType(row.integer(2));
            cell.centre = tileIn(row, 3);
            cell.lord = row.integer(5);
            cell.statusEnds = Millis(row.integer(7));
            cell.status = LandStatus(row.integer(6));
            if (cell.status == LAND_PROTECTED && cell.statusEnds <= world_.now())
                cell.status = LAND_PLAIN;
        }
    }

    void addLandmarks()
    {
        const Config& config = world_.config();
        addBuilding(THRONE_POINT, POINT_THRONE, POINT_TBASE, getThroneNearCrood);
        for (const FortRow& fort : config.all<FortRow>())
            addBuilding({fort.x, fort.y}, POINT_FORT, POINT_FBASE, getNearCrood);
        for (const UnionCityRow& state : config.all<UnionCityRow>())
            addBuilding({state.x, state.y}, POINT_UNIONCITY, POINT_UNIONCITY_BASE, getUnionCityNearCrood);
    }

    void addCrossLandmarks()
    {
        for (const cross::ServerRow& server : world_.config().all<cross::ServerRow>())
            addBuilding(server.throne, POINT_THRONE, POINT_TBASE, getThroneNearCrood);
        for (const FortRow& fort : world_.config().all<CrossFortRow>())
            addBuilding({fort.x, fort.y}, POINT_FORT, POINT_FBASE, getNearCrood);
    }

    // The dice put none beside a building, whose picture reaches beyond its tiles.
    void addEvents(Area area)
    {
        for (const auto& [tile, event] : wildEventsIn(world_, area))
            if (std::ranges::none_of(getNearCrood(tile), [this](Tile near) { return isLargeBuilding(near); }))
                at(tile).event = event;
        for (const auto& [tile, event] : keptEventsIn(world_, area_))
            at(tile).event = event.row || event.boss ? std::optional(event) : std::nullopt;
    }

    Cell& at(Tile tile)
    {
        const auto [found, isNew] = cells_.try_emplace({tile.y, tile.x});
        if (isNew)
            found->second = {.place = {tile, area_.middle.map},
                             .land = &getMapConfigData(world_.config(), floor_, tile),
                             .centre = tile};
        if (found->second.type != POINT_NORMAL)
            found->second.event.reset();
        return found->second;
    }

    std::vector<Cell> notBare(Area area)
    {
        std::vector<Cell> cells;
        for (const auto& [key, found] : cells_)
            if (const Cell& cell = at(found.place.tile); !cell.isBare() && area.contains(cell.place.tile))
                cells.push_back(cell);
        return cells;
    }

private:
    [[nodiscard]] bool isLargeBuilding(Tile tile) const
    {
        const auto found = cells_.find({tile.y, tile.x});
        const PointType type = found == cells_.end() ? POINT_NORMAL : found->second.type;
        return type != POINT_NORMAL && type != POINT_STRONG_HOLD && type != POINT_POST;
    }

    void addBuilding(Tile centre, PointType type, PointType base, std::vector<Tile> (*around)(Tile))
    {
        constexpr int WIDEST = 2;
        if (!Area{area_.middle, area_.reach + WIDEST}.contains(centre))
            return;
        std::vector<Tile> tiles = around(centre);
        tiles.push_back(centre);
        for (const Tile tile : tiles)
            if (area_.contains(tile)) {
                Cell& cell = at(tile);
                cell.type = tile == centre ? type : base;
                cell.centre = centre;
            }
    }

    const World& world_;
    Area area_;
    MapFloor floor_;
    std::map<std::pair<int, int>, Cell> cells_;
};

Survey surveyAll(const World& world, Area area)
{
    Survey survey(world, {area.middle, area.reach + 1}); // with the buildings that border on it
    survey.addHeld();
    if (area.middle.map == HOME_MAP) {
        survey.addLandmarks();
        survey.addEvents(area);
    } else if (area.middle.map == CROSS_MAP) {
        survey.addCrossLandmarks();
    }
    return survey;
}

void changeLand(const Player& player, const Cell& cell)
{
    changeProperties(player.on(Link::Game), [&] { keepAndTell(player.world(), cell); });
    const int map = cell.place.map;
    player.on(Link(map)).send(MsgCode::ROLE_LANDSIZE_UPDATE,
                              JsonWriter().member("v", landsOf(player, map).size()));
}

void handOver(World& world, Place place, std::int64_t lord)
{
    const Cell before = cellAt(world, place);
    if (before.type != POINT_NORMAL || !before.land->isTaken || before.land->wall)
        throw Refusal{"NOT_VAILD_POINT"};
    if (before.lord != 0)
        changeLand({world, before.lord}, {.place = place, .centre = place.tile});
    if (lord != 0)
        changeLand({world, lord}, {.place = place, .centre = place.tile, .lord = lord});
}

// What land brings in an hour, and the shares that it adds to the output of the city.
void grantOutput(Player& player, Properties& properties)
{
    for (const int map : {HOME_MAP, CROSS_MAP})
        for (const MapFloor floor(map == CROSS_MAP ? crossTerrain() : homeTerrain());
             const Tile tile : landsOf(player, map))
            addTo(properties, getMapConfigData(player.config(), floor, tile).ext);
}

const Feature feature({
    .name = "cells",
    .tables = {"CREATE TABLE cell (map INTEGER, x INTEGER, y INTEGER, type INTEGER, centre_x INTEGER,"
               " centre_y INTEGER, lord INTEGER, status INTEGER, status_ends INTEGER,"
               " PRIMARY KEY (map, x, y)) WITHOUT ROWID",
               "CREATE INDEX cell_lord ON cell (lord)",
               // With neither event nor boss, a row hides what the dice have put there.
               "CREATE TABLE cell_event (map INTEGER, x INTEGER, y INTEGER, event INTEGER, boss INTEGER,"
               " remaining INTEGER, ends INTEGER, PRIMARY KEY (map, x, y)) WITHOUT ROWID"},
    .open =
        [](World& world) { world.db().run("DELETE FROM cell_event WHERE ends <= ?", world.now().count()); },
    .describe = [](Player& player, JsonWriter& record) { record.member("lansize", landsOf(player).size()); },
    .grant = grantOutput,
});

} // namespace

bool Area::contains(Tile tile) const
{
    return std::abs(tile.x - middle.tile.x) <= reach && std::abs(tile.y - middle.tile.y) <= reach;
}

Cell cellAt(const World& world, Place place)
{
    return surveyAll(world, {place}).at(place.tile);
}

std::vector<Cell> cellsIn(const World& world, Area area)
{
    return surveyAll(world, area).notBare(area);
}

std::vector<Cell> heldCellsIn(const World& world, Area area)
{
    Survey survey(world, area);
    survey.addHeld();
    return survey.notBare(area);
}

void keepAndTell(World& world, const Cell& cell)
{
    const auto [tile, map] = cell.place;
    if (cell.isFree())
        world.db().run("DELETE FROM cell WHERE map = ? AND x = ? AND y = ?", map, tile.x, tile.y);
    else
        world.db().run("INSERT OR REPLACE INTO cell VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)", map, tile.x, tile.y,
                       int(cell.type), cell.centre.x, cell.centre.y, cell.lord, int(cell.status),
                       cell.statusEnds.count());
    showCell(world, cell.place);
}

std::vector<std::pair<Tile, Event>> keptEventsIn(const World& world, Area area)
{
    std::vector<std::pair<Tile, Event>> events;
    for (const DbRow& row :
         rowsIn(world, area, "SELECT x, y, event, boss, remaining, ends FROM cell_event")) {
        const Event event{world.config().find(MapEventId(row.integer(2))),
                          world.config().find(BossId(row.integer(3))), row.integer(4),
                          Millis(row.integer(5))};
        if (event.ends > world.now())
            events.emplace_back(tileIn(row, 0), event);
    }
    return events;
}

void keepAndTell(World& world, Place place, const Event& event)
{
    world.db().run("INSERT OR REPLACE INTO cell_event VALUES (?, ?, ?, ?, ?, ?, ?)", place.map, place.tile.x,
                   place.tile.y, event.row ? event.row->id.number() : 0,
                   event.boss ? event.boss->id.number() : 0, event.left, event.ends.count());
    showCell(world, place);
}

void endEvent(World& world, Place place)
{
    const auto wild = wildEventsIn(world, {place});
    keepAndTell(world, place, {.ends = wild.empty() ? world.now() : wild.front().second.ends});
}

void holdLand(const Player& player, Place place)
{
    handOver(player.world(), place, player.id());
}

void releaseLand(World& world, Place place)
{
    handOver(world, place, 0);
}

std::vector<Tile> landsOf(const Player& player, int map)
{
    std::vector<Tile> lands;
    for (const DbRow& row : player.db().query("SELECT x, y FROM cell WHERE lord = ? AND map = ? AND type = ?",
                                              player.id(), map, int(POINT_NORMAL)))
        lands.push_back({int(row.integer(0)), int(row.integer(1))});
    return lands;
}

int openRims(const World& world)
{
    return int(
        std::min<std::int64_t>(LAST_RIM, RIMS_OPEN_AT_FIRST + (world.now() - world.foundedAt()) / 24h));
}

OccState relationOf(const Player& viewer, std::int64_t holder)
{
    if (holder == 0)
        return OCC_STATE_NONE;
    if (holder == viewer.id())
        return OCC_STATE_OWN;
    for (const Relation& relation : hooks<Relation>())
        if (const std::optional<OccState> state = relation.between(viewer, holder))
            return *state;
    return OCC_STATE_HOSTILE;
}

bool bordersOn(const Player& player, Place place)
{
    const bool isFree = !alliance::isCaptive(player);
    return std::ranges::any_of(heldCellsIn(player.world(), {place, 1}), [&](const Cell& near) {
        const OccState state = relationOf(player, near.lord);
        return near.place.tile != place.tile &&
               (state == OCC_STATE_OWN ||
                (isFree && (state == OCC_STATE_ALLIED || state == OCC_STATE_CAPTIVE)));
    });
}

} // namespace realm
