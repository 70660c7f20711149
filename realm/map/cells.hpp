// What is on the tiles of a map. Only what differs from the wild is kept: cities, held land, touched events.
// `cellAt` joins that with the terrain, the tables and the dice, and nobody reads around it:
//
//     const Cell cell = cellAt(world, {target});
//     if (cell.land->isTaken && cell.isFree())
//         holdLand(player, {target});
//
// Every change here is told to those who see the tile.
#pragma once

#include "data/config/map.hpp"
#include "realm/player.hpp"

namespace realm {

inline constexpr int HOME_MAP = 0, CROSS_MAP = 1;

// That of the connection on which the lord asks.
[[nodiscard]] inline int mapOf(const Player& player)
{
    return int(player.link());
}

struct Place
{
    Tile tile;
    int map = HOME_MAP;
};

// Its x and y, with which a message's entry begins.
[[nodiscard]] inline JsonWriter entryAt(Tile tile)
{
    return JsonWriter().member("x", tile.x).member("y", tile.y);
}

// The square that reaches so far from its middle.
struct Area
{
    Place middle;
    int reach = 0;

    [[nodiscard]] Tile first() const { return {middle.tile.x - reach, middle.tile.y - reach}; }
    [[nodiscard]] Tile last() const { return {middle.tile.x + reach, middle.tile.y + reach}; }
    [[nodiscard]] bool contains(Tile tile) const;
};

// What comes and goes: a carriage, bandits or a chest, or else a boss.
struct Event
{
    const MapEventRow* row = nullptr;
    const BossRow* boss = nullptr;
    std::int64_t left = 0; // of a carriage's load, or a boss's health
    Millis ends{0};
};

struct Cell
{
    Place place;
    const LandRow* land = nullptr; // never null
    PointType type = POINT_NORMAL;
    Tile centre{};         // of the building that covers it; else the tile itself
    std::int64_t lord = 0; // who holds it
    LandStatus status = LAND_PLAIN;
    Millis statusEnds{0};
    std::optional<Event> event{}; // only on POINT_NORMAL

    [[nodiscard]] bool isFree() const { return type == POINT_NORMAL && lord == 0; }
    [[nodiscard]] bool isBare() const { return isFree() && !event; }
};

// For the hooks that go by a kind of point: one of the home map also serves where another map has none.
[[nodiscard]] constexpr int keyOf(PointType type, int map)
{
    return map * 10000 + type;
}
template<class Kind>
[[nodiscard]] const Kind* hookFor(const Cell& cell)
{
    const Kind* const own = findHook<Kind>(keyOf(cell.type, cell.place.map));
    return own ? own : findHook<Kind>(keyOf(cell.type, HOME_MAP));
}

[[nodiscard]] Cell cellAt(const World& world, Place place);
// All that aren't bare.
[[nodiscard]] std::vector<Cell> cellsIn(const World& world, Area area);
// Only those that lords hold, and without their events: cheap, even for a wide area.
[[nodiscard]] std::vector<Cell> heldCellsIn(const World& world, Area area);

// Keeps type, centre, lord and status; a free cell needs no row.
void keepAndTell(World& world, const Cell& cell);
// What is left of an event, or one that the dice know nothing of. It stays on its tile until it `ends`.
void keepAndTell(World& world, Place place, const Event& event);
void endEvent(World& world, Place place);
// All of those. One with neither row nor boss hides what the dice have put there.
[[nodiscard]] std::vector<std::pair<Tile, Event>> keptEventsIn(const World& world, Area area);

// Plain land, whoever held it before. Both tell its lords how much they have, and what it adds.
void holdLand(const Player& player, Place place);
void releaseLand(World& world, Place place);
[[nodiscard]] std::vector<Tile> landsOf(const Player& player, int map = HOME_MAP);

// So many rings of wall have fallen; another one does each day.
[[nodiscard]] int openRims(const World& world);

// How a lord sees what another holds.
[[nodiscard]] OccState relationOf(const Player& viewer, std::int64_t holder);
// A hook for what binds lords: nothing where it has no say. The first that has holds.
struct Relation
{
    std::optional<OccState> (*between)(const Player& viewer, std::int64_t holder);
};
// A neighbouring tile is his own, his allies' or his captives'.
[[nodiscard]] bool bordersOn(const Player& player, Place place);

} // namespace realm
