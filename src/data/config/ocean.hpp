// Ships, and the sea of the ocean war. Its places are points of the sea's floor, with y upwards.
#pragma once

#include "data/config.hpp"
#include "data/stock.hpp"

#include <map>

struct ShipRow
{
    static const Table<ShipRow> TABLE;

    Id<ShipRow> id;
    SoldierId soldierId; // its figures in a fight
    std::string name;
    std::string icon; // its figure is "bing_" + icon
    int hp = 0;
    int speed = 0;          // points of the sea a second
    int bingli = 0;         // the soldiers who find room
    double repairTime = 0;  // seconds for one point of health
    double repairRatio = 0; // the share of its cost that mending all of them takes
    Stock cost;             // columns food, wood, stone and gold

    void read(ConfigRow& in);
};
// Servers name a ship by either of its numbers. nullptr for none.
[[nodiscard]] const ShipRow* findShip(const Config& config, SoldierId id);

// A stronghold in the sea.
using ShipNpcId = Id<struct ShipNpcRow>;
struct ShipNpcRow
{
    static const Table<ShipNpcRow> TABLE;

    ShipNpcId id;
    std::string name;
    std::string desc;
    std::string icon; // its figure is "bing_" + icon
    std::int64_t power = 0;
    int rank = 0;  // 1 to 3: what taking it is worth
    int level = 0; // of its garrison, and how many they are
    int npc = 0;

    void read(ConfigRow& in);
};

using SeaAreaId = Id<struct OceanAreaRow>;
struct OceanAreaRow
{
    static const Table<OceanAreaRow> TABLE;

    SeaAreaId id;
    std::string name;
    int rank = 0;             // 1 on the sea's rim, 3 in its heart
    std::vector<Tile> points; // where fleets gather, then the other places for ships
    std::map<ShipNpcId, Tile> defenders;
    std::map<SeaAreaId, std::vector<SeaAreaId>> path; // by destination, the areas on the way there

    [[nodiscard]] Tile point() const { return points.empty() ? Tile() : points.front(); }
    void read(ConfigRow& in);
};

// The area that has its gathering point or a stronghold there; nullptr for none.
[[nodiscard]] const OceanAreaRow* seaAreaAt(const Config& config, Tile point);
// nullptr where none stands.
[[nodiscard]] const ShipNpcRow* seaStrongholdAt(const Config& config, Tile point);
