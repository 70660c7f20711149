// The land of a world map as its file has it: the soil of every tile, its rivers, and what lies or grows on
// it. The client draws it and the realm judges by it. tools/worldmap.py makes the file.
#pragma once

#include "data/map_state.hpp"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// In the order of painting: a later one lies over an earlier one.
enum class Soil : std::uint8_t
{
    Turf,
    Dark,
    Light,
    Meadow,
    Forest,
    Marsh,
    Dry,
    Sand,
    Dune,
    Rock,
    Snow,
    Ice,
    Sea,
    Deep
};

// The sides where a river leaves its tile; several are joined by |.
enum RiverSide : unsigned
{
    RIVER_UP_RIGHT = 1,
    RIVER_DOWN_RIGHT = 2,
    RIVER_DOWN_LEFT = 4,
    RIVER_UP_LEFT = 8
};

// What lies or grows on a tile.
enum FloorId : int
{
    FLOOR_NONE = 0,
    FLOOR_UNDER = 1, // covered by a great neighbour
    FLOOR_FIRST_WOOD = 2,
    FLOOR_REEDS = 6,
    FLOOR_FIELD = 7,
    FLOOR_FIRST_HILL = 8,
    FLOOR_FIRST_MOUNTAIN = 11,
    FLOOR_FIRST_MASSIF = 14, // covers 2 x 2 tiles, of which this is the front one
    FLOOR_LAST_MASSIF = 16,

    // Roads come in seven groups of five: with an arm to each side, along y, along x, and crossing.
    FLOOR_FIRST_ROAD = 41,
    TILED_ROAD_BOTTOM = 42,
    TILED_ROAD_TOP = 46,
    TILED_ROAD_LEFT = 53,
    TILED_ROAD_RIGHT = 56,
    TILED_RAOD_CROSS = 71,
    FLOOR_LAST_ROAD = 75,

    FLOOR_FIRST_PLOT = 81, // ten levels each of food, wood, stone and gold
    FLOOR_LAST_PLOT = 120,

    // The file has none of these: they come with the course of the game.
    FLOOR_WALL_ALONG_Y = 235,
    FLOOR_WALL_ALONG_X = 240,
    FLOOR_FIRST_CONNECTED_ROAD = 241
};

class Terrain
{
public:
    // Nothing if the bytes are no map of that size.
    [[nodiscard]] static std::optional<Terrain> unpack(std::string_view packed, MapGrid grid);
    // Plain turf all over.
    explicit Terrain(MapGrid grid);

    [[nodiscard]] MapGrid grid() const { return grid_; }
    // Around the world lies deep sea.
    [[nodiscard]] Soil soil(Tile at) const { return has(at) ? Soil(byte(at, 0) & 15) : Soil::Deep; }
    [[nodiscard]] bool isSea(Tile at) const { return soil(at) >= Soil::Sea; }
    [[nodiscard]] unsigned river(Tile at) const { return has(at) ? byte(at, 0) >> 4 : 0; } // of RiverSide
    [[nodiscard]] int floor(Tile at) const { return has(at) ? int(byte(at, 1)) : FLOOR_NONE; }

private:
    [[nodiscard]] bool has(Tile at) const { return grid_.contains(at.x, at.y); }
    [[nodiscard]] unsigned byte(Tile at, int layer) const
    {
        return std::uint8_t(bytes_[std::size_t(grid_.tile(at.x, at.y + layer * grid_.width()).number())]);
    }

    MapGrid grid_;
    std::string bytes_; // the soil of all tiles, then their floor
};

// Read when it is first asked for, once for all threads. A file that can't be read is logged, and gives turf.
[[nodiscard]] const Terrain& homeTerrain();
[[nodiscard]] const Terrain& crossTerrain(); // by tools/crossmap.py

// The rings of wall around the throne, counted from the outside.
inline constexpr int LAST_RIM = 6;
// The rim whose wall belongs on a tile of the home world, or 0. Forts are its gates.
[[nodiscard]] int wallRim(Tile at);
