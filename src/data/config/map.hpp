// What lies on a world map: land, what comes and goes on it, and what stands there for good.
#pragma once

#include "data/config/items.hpp"
#include "data/map/cells.hpp"

#include <chrono>

class MapFloor;

using Bonuses = std::vector<std::pair<std::string, double>>; // by the keys of a lord's properties

using LandId = Id<struct LandRow>;
struct LandRow
{
    static const Table<LandRow> TABLE;

    LandId id;
    std::string name;
    int landlv = 0;
    bool isTaken = false;  // it can be held
    bool wall = false;     // but not while this stands on it
    bool highLand = false; // too rich for a city to stand on
    Bonuses ext;           // of its holder; the first names its resource
    int npclv = 0;         // of those who defend it against the first lord,
    std::int64_t npc = 0;  // and how many they are
    ItemId toolId;         // for digging here
    ItemAmounts kaoguItems;

    void read(ConfigRow& in);
};

// The row of a tile, by its soil, what lies on it and its ring.
[[nodiscard]] const LandRow& getMapConfigData(const Config& config, const MapFloor& floor, Tile tile);
// `huan`: from 1 at the coasts to LAST_RIM around the throne. A wall belongs to the ring that it guards.
[[nodiscard]] int ringOf(Tile tile);

// The `type` of an event, and what the search can look for.
enum MapEventType : int
{
    EVENTSKIPLAYER_NIANSHOU = -3,       // the beast of the year
    EVENTSKIPLAYER_CHENGBANG = -2,      // a city-state
    EVENTSKIPLAYER_LIULANGQUNTUAN = -1, // a roaming legion
    EVENTSKIPLAYER_LIANGSHI = 1,        // carriages of food,
    EVENTSKIPLAYER_MUCAI = 2,           // wood,
    EVENTSKIPLAYER_SHITOU = 3,          // stone
    EVENTSKIPLAYER_JINBI = 4,           // and gold
    EVENTSKIPLAYER_LIUKOU = 5,          // roving bandits
    EVENTSKIPLAYER_BAOPXIANG = 6,       // a chest
    EVENTSKIPLAYER_JIERIMACHE = 7       // the festival's carriage
};

struct MapEventRow
{
    static const Table<MapEventRow> TABLE;

    MapEventId id; // type × 100 + level
    MapEventType type = EVENTSKIPLAYER_LIANGSHI;
    int level = 0;
    std::string name;
    std::string desc;
    int color = -1;       // its grade; below 0 where nothing can be gathered
    std::int64_t npc = 0; // who defend it
    std::vector<ItemId> lootInfo;

    // Of a carriage.
    std::string mapOutType; // the key of the lands that send it out
    int carriageLv = 0;
    ItemId reward;
    std::pair<std::int64_t, std::int64_t> load; // least and most

    void read(ConfigRow& in);
    [[nodiscard]] bool isCarriage() const { return type < EVENTSKIPLAYER_LIUKOU; }
};
[[nodiscard]] const MapEventRow* getEventDataById(const Config& config, MapEventId id);
// The carriage that such land sends out; nullptr if none.
[[nodiscard]] const MapEventRow* carriageOf(const Config& config, const LandRow& land);

inline constexpr BossId ROAMING_LEGION{101}; // of level 1; the higher ones follow
inline constexpr BossId BEAST_OF_THE_YEAR{1001};
inline constexpr BossId NIGHT_DEMON{2001};

struct BossRow
{
    static const Table<BossRow> TABLE;

    BossId id;
    std::string name;
    std::string desc;
    std::string icon; // of its lair: "wolf" for map/lair-wolf
    int type = 0;     // 1 the beast of the year, 2 the night demon
    int level = 0;
    std::int64_t hp = 0;
    std::int64_t strength = 0; // it strikes like so many soldiers; 0: like as many as have its health
    ItemAmounts drop;          // for each attack that wounds it badly
    ItemAmounts spoils;        // for all who fell it

    void read(ConfigRow& in);
};

inline constexpr Tile THRONE_POINT{600, 600};

// Forts stand on some points of the roads' grid, as gates of the rings.
struct FortRow
{
    static const Table<FortRow> TABLE;

    struct Bonus // in words
    {
        int icon = 0;
        std::string label;
        std::string value;
    };

    FortId id;
    int x = 0;
    int y = 0;
    std::string name;
    int icon = 0;
    int huan = 0;     // its ring
    int herotype = 0; // of its god-general
    Bonuses ext;      // of the alliance that holds it
    std::vector<Bonus> desc;
    Id<struct BuffRow> castellanBuff; // of who governs it
    std::string nomasterDesc;
    ItemAmounts firstDrop;
    std::int64_t defense = 0;
    int npc = 0; // waves of defenders

    void read(ConfigRow& in);
};

// A city-state stands beside every other crossing.
using UnionCityId = Id<struct UnionCityRow>; // the id of its centre's tile
struct UnionCityRow
{
    static const Table<UnionCityRow> TABLE;

    UnionCityId id;
    int x = 0;
    int y = 0;
    std::string name;
    int icon = 0; // event_building_ICON; it also says what its people live by

    void read(ConfigRow& in);
};

// Where a hero's task leads.
using PveBuildId = Id<struct PveBuildRow>;
struct PveBuildRow
{
    static const Table<PveBuildRow> TABLE;

    PveBuildId id;
    std::string name;
    std::string desc;
    int model = 0; // event_building_MODEL
    std::vector<ItemId> lootInfo;

    void read(ConfigRow& in);
};

using BastionId = Id<struct BastionRow>; // its level
struct BastionRow
{
    static const Table<BastionRow> TABLE;

    BastionId id;
    std::int64_t food = 0;
    std::int64_t wood = 0;
    std::int64_t stone = 0;
    std::int64_t gold = 0;
    std::chrono::seconds time{0};
    std::int64_t defense = 0;
    std::int64_t num = 0; // soldiers that find room
    int speed = 0;        // percent, for soldiers who move into it or out of it

    void read(ConfigRow& in);
};

struct FlagRow
{
    static const Table<FlagRow> TABLE;

    FlagId id;        // heraldry/flag-ID
    std::string icon; // its colour: "teal" for map/flag-teal

    void read(ConfigRow& in);
};
