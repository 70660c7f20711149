// Buildings, the shop that offers them, the queues that build them, and what lies about in the city.
#pragma once

#include "data/config.hpp"
#include "data/stock.hpp"

#include <chrono>
#include <map>
#include <utility>

// The kinds of buildings, as `BuildingRow::type` holds them.
inline constexpr std::string_view BUILDING_TYPE_CENTER = "center";
inline constexpr std::string_view BUILDING_TYPE_HOUSE = "house";
inline constexpr std::string_view BUILDING_TYPE_DOOR = "door"; // the gate
inline constexpr std::string_view BUILDING_TYPE_TOWER = "tower";
inline constexpr std::string_view BUILDING_TYPE_BARRACK = "barrack";
inline constexpr std::string_view BUILDING_TYPE_RANGE = "range";
inline constexpr std::string_view BUILDING_TYPE_HORSE = "horse"; // the stable
inline constexpr std::string_view BUILDING_TYPE_BLACKSMITH = "blacksmith";
inline constexpr std::string_view BUILDING_TYPE_SIEGE = "siege";
inline constexpr std::string_view BUILDING_TYPE_ABBEY = "abbey"; // the hospital
inline constexpr std::string_view BUILDING_TYPE_CASTLE = "castle";
inline constexpr std::string_view BUILDING_TYPE_COLLEGE = "college";
inline constexpr std::string_view BUILDING_TYPE_FOOD = "food";
inline constexpr std::string_view BUILDING_TYPE_LUMBER = "lumber";
inline constexpr std::string_view BUILDING_TYPE_MARKET = "market";
inline constexpr std::string_view BUILDING_TYPE_WONDER = "wonder";
inline constexpr std::string_view BUILDING_TYPE_STONE = "stone";
inline constexpr std::string_view BUILDING_TYPE_COACH = "mapCarriage";
inline constexpr std::string_view BUILDING_TYPE_DOCK = "dock";

// Which kind of office heroes hold in a building: column `militaryOrInter`.
enum MilitaryOrInter : int
{
    MILITARY = 1,
    INTER = 2
};

// So many buildings of the kind and level of that row must stand.
struct BuildingNeed
{
    BuildingId building;
    int count = 1;
};

// A small animation on a building's picture, in the picture's own units.
struct BuildingDecoration
{
    int id = 0;
    int x = 0;
    int y = 0;
};

struct BuildingRow
{
    static const Table<BuildingRow> TABLE;

    BuildingId id;
    CountryId countryId;
    std::string type;
    int level = 0;
    BuildingId nextlvid; // none at the highest level
    std::string name;
    std::string desc;
    std::string nextlvdes; // what the level brings
    std::string icon;
    int iconWeight = 0; // the code of the ground that it stands on
    std::vector<BuildingDecoration> ani;
    std::vector<std::string> button; // its options

    int infarmer = 0; // fewest and most workers
    int inmaxfarmer = 0;
    int farmer = 0;                // builders that the shop shows
    Stock cost;                    // columns food, wood, stone and gold
    std::chrono::seconds time{0};  // with the queue's fewest builders
    std::chrono::seconds time2{0}; // what the price in diamonds counts
    std::vector<BuildingNeed> buildLevel;
    BuildingId openLevel; // which building opens the kind; none if it is open from the start

    // Column `ext`. The town centre: how many of each kind it allows, and of strongholds under "city".
    std::map<std::string, int, std::less<>> extValue;
    std::int64_t capacity = 0; // Resource buildings: what they hold until somebody collects it.
    int out1 = 0;              // hourly output with the fewest and with the most workers
    int out2 = 0;
    int era = 0;                                 // the town centre: 1 feudal, 2 castle, 3 imperial
    std::vector<std::string> info;               // the level's line in the building's table
    std::vector<std::pair<SoldierId, int>> show; // soldiers it trains, and from which level on
    int power = 0;                               // what this level adds to the lord's power

    void read(ConfigRow& in);
};

// How many buildings of a kind a town centre allows.
[[nodiscard]] int allowedBuildings(const BuildingRow& centre, std::string_view type);
// nullptr if the country has no such building.
[[nodiscard]] const BuildingRow* findBuilding(const Config& config, CountryId country, std::string_view type,
                                              int level);
// Wonders share a kind, but each has levels of its own: rows with the same key are one building.
[[nodiscard]] std::string buildingKey(const BuildingRow& row);

using BuildingShopId = Id<struct BuildingShopRow>;

struct BuildingShopRow
{
    static const Table<BuildingShopRow> TABLE;

    BuildingShopId id;
    CountryId countryId;
    int shopType = 0; // its page: 1 economy, 2 military, 3 technology, 4 wonders
    BuildingId buildingId;
    int sort = 0;

    void read(ConfigRow& in);
};

using BuildingQueueId = Id<struct BuildingQueueRow>;

// The builders' queues.
struct BuildingQueueRow
{
    static const Table<BuildingQueueRow> TABLE;

    BuildingQueueId id;
    int initMinFamer = 0; // fewest and most builders
    int initMaxFamer = 0;

    void read(ConfigRow& in);
};

using CityResourceId = Id<struct CityResourceRow>;

// Groves and mines that come and go in the city.
struct CityResourceRow
{
    static const Table<CityResourceRow> TABLE;

    CityResourceId id;
    int type = 0;                 // 1 food, 2 gold
    int out = 0;                  // all that it holds
    std::chrono::seconds time{0}; // until all is gathered
    int worker = 0;

    [[nodiscard]] bool isFood() const { return type == 1; }
    void read(ConfigRow& in);
};

// The headings of a building's table of levels; their values are in `BuildingRow::info`.
struct BuildingTitleRow
{
    static const Table<BuildingTitleRow> TABLE;

    int id = 0;
    std::string type;
    std::vector<std::string> title;

    void read(ConfigRow& in);
};

// What workers do in a kind of building, for the screen that assigns them.
struct BuildingTipRow
{
    static const Table<BuildingTipRow> TABLE;

    std::string id; // column `type`
    std::string tips;

    void read(ConfigRow& in);
};
