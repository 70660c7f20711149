// The world maps of a session, and questions about their tiles. Each server's messages fill its own map; the
// tutorial fills the story's by hand, and raises DataChanged.
#pragma once

#include "data/map/cells.hpp"
#include "engine/base/scoped.hpp"
#include "net/content.hpp"

class Session;

enum class MapKind
{
    Home,
    Cross, // of the cross-server war
    Story  // of the tutorial
};

// What a list, a notice or a letter names.
struct MapPlace
{
    Tile tile;
    MapKind map;
};

// The map that a server's message speaks of.
[[nodiscard]] MapKind mapKindOf(const Content& message);
[[nodiscard]] MapState& mapOf(Session& session, const Content& message);
[[nodiscard]] MapState& mapOf(Session& session, MapKind kind);
// The map that is shown; in any other scene the home world.
[[nodiscard]] MapState& gameMap();
[[nodiscard]] MapKind gameMapKind();
// For the scenes: makes that map the shown one, until the handle ends.
[[nodiscard]] Scoped showGameMap(Session& session, MapKind kind);

// What the lord has in the world, besides his city.
struct WorldPart
{
    int fortRimState = 2;      // so many rings of wall are open
    std::optional<Tile> stage; // his relay post
    EndTime cityBurns;         // after a lost defence
    bool mFirstWorld = false;  // a block has been asked for since the city was last seen
};

// Makes the records of the home world's forts anew from their table.
void initFortData(Session& session);

// A city-state, with its base tiles; no message about these tiles changes them.
void initUnionCity(MapState& map, Tile centre);
// The centre of the city-state that covers a tile.
[[nodiscard]] std::optional<Tile> getUnionCityData(const MapState& map, Tile tile);
// The building of the hero's task. While one stands, another isn't placed.
void placeHeroTaskSet(MapState& map, Tile tile, std::int64_t building);
void removeHeroTaskSet(MapState& map);

// The lord himself, as the shown map knows him; nullptr until a block has brought him.
[[nodiscard]] const OverLordData* getUserLordData();
// His caravan on the home world; nullptr while none is away.
[[nodiscard]] const struct TroopLineData* ownCaravan();
// A neighbour of the tile is land that he may march on from.
[[nodiscard]] bool isBorder(const MapState& map, Tile tile, bool captive);
// His city may move there: its four tiles are plain land of his own, clear of roads and the map's edge.
[[nodiscard]] bool isGrid(const MapState& map, Tile tile);
