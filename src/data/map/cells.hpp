// What the server has told of the tiles of a map, and of the lords who hold them. Bare terrain has no record.
//
//     if (const MapCellData* cell = getMapCellData(gameMap(), tile))
//         if (const OverLordData* lord = getOwnerData(gameMap(), *cell)) …
#pragma once

#include "data/end_time.hpp"
#include "data/map/point_types.hpp"
#include "data/map_state.hpp"
#include "data/player.hpp"
#include "net/march_status.hpp"

#include <map>
#include <string>

class Json;

using BossId = Id<struct BossRow>;
using FlagId = Id<struct FlagRow>;         // of an alliance
using MapEventId = Id<struct MapEventRow>; // carriages, bandits, chests

// A lord as the map knows him; also a throne, and a city of the cross-server map that waits for its lord.
struct OverLordData
{
    PlayerId uid;
    std::string name;
    BuildingId centerId; // his town centre, which says how the city looks
    std::string familyName;
    std::string shorName; // the alliance's tag
    FlagId familyFlag;
    ProtectedType protectedType = ProtectedType::PROTECTED_TYPE_NONE;
    EndTime protectedTime;
    std::int64_t cityDefense = 0;
    std::int64_t cityMaxDefense = 0; // 0: not told
    std::string cityMasterName;      // who holds the city captive
    bool origin = false;             // nobody has been placed here yet
    bool isInCross = false;          // away in the cross-server war

    // Takes what an entry of a message tells, and keeps the rest. An empty text clears a name.
    void update(const Json& entry, const Clock& clock);

    [[nodiscard]] bool isProtected() const
    {
        return protectedType >= ProtectedType::PROTECTED_TYPE_NEWPLAYER;
    }
    [[nodiscard]] bool isCaptived() const { return !cityMasterName.empty(); }
    [[nodiscard]] std::string taggedName() const; // "[OAK]Rowan"
};

struct BossData
{
    BossId bossId;
    EndTime bossTime; // when it leaves
    std::int64_t bossHp = 0;
    int bossType = 0; // 1: the beast of the year
    std::string bossun;
    bool newType = false; // the night demon
};

struct CellStronghold
{
    std::int64_t strongHoldId = 0;
    int strongHoldLv = 0;
    EndTime strongHoldtime; // of building or upgrading
    std::string strongHoldName;
    bool strongHoldNew = false; // still being built
    std::int64_t strongHoldDef = 0;
};

struct CellBuff // a god-general's skill that works for the owner
{
    std::int64_t id = 0;
    EndTime tm;
};

struct MapCellData
{
    Tile crood;
    PointType pointType = POINT_NORMAL;
    // A lord's uid; a throne's fort id; minus the tile's fort id for a city that waits for its lord.
    PlayerId ownerId{};
    OccState occState = OCC_STATE_NONE; // as sent: ask getOccState
    std::optional<Tile> centerPos{};    // on a base tile: where its building is
    std::optional<Tile> postPos{};      // the road tile that a relay post joins

    MapEventId eventId{};
    EndTime etime{};
    std::int64_t eventData = 0; // what is left to gather or loot
    std::optional<int> carriageState{};

    LandStatus pstatus = LAND_PLAIN;
    EndTime gtime{}; // of that status

    std::optional<BossData> boss{};
    std::optional<CellStronghold> stronghold{};
    std::vector<CellBuff> buffs{};
    // The row of a city-state (the tile id of its centre), of a hero task's building or of the story's town.
    std::int64_t buildingId = 0;

    bool origin = false;          // on the cross-server map: nobody has been placed here yet,
    std::string cityMasterName{}; // who has captured it,
    std::string masterCamp{};     // and from which server

    [[nodiscard]] bool bHaveEvent() const { return eventId.number() > 0; }
    [[nodiscard]] bool bHaveBoss() const { return boss.has_value(); }
    [[nodiscard]] bool bHaveDroping() const { return pstatus == LAND_GIVEN_UP; }
    [[nodiscard]] bool bHaveProtect(const Clock& clock) const
    {
        return pstatus == LAND_PROTECTED && !gtime.over(clock);
    }
    // None unless it is a tile of a fort.
    [[nodiscard]] FortId getFortId() const;
};

// A march that has arrived and stays, as far as its tile shows it.
struct StayingMarch
{
    MarchId id;
    MarchStatus status = EXPED_STATE_STATIONED;
    int occ = 0;            // 1 own, 0 of an ally, below that hostile
    EndTime end{};          // of its stay
    Millis archBookTime{0}; // of one dig
    bool isLight = false;   // it gathers with a glow
};

struct CellsPart
{
    std::map<TileId, MapCellData> mapCellDatas;
    std::map<PlayerId, OverLordData> overLordDatas;
    std::map<FortId, OverLordData> throneDatas;
    std::multimap<TileId, StayingMarch> stays; // whoever keeps the marches keeps these too
};

// Each gives nullptr where there is none.
[[nodiscard]] const MapCellData* getMapCellData(const MapState& map, Tile tile);
[[nodiscard]] const OverLordData* getOwnerData(const MapState& map, const MapCellData& cell);
[[nodiscard]] const OverLordData* getCrossThroneData(const MapState& map, const MapCellData& cell);
[[nodiscard]] const StayingMarch* bHaveArch(const MapState& map, Tile tile);
[[nodiscard]] const StayingMarch* bHaveStation(const MapState& map, Tile tile);
[[nodiscard]] const StayingMarch* bHaveCollecting(const MapState& map, Tile tile);

// The alliance that holds a fort decides over what was sent with its tiles.
[[nodiscard]] OccState getOccState(const MapState& map, const MapCellData& cell);
// From a base tile to the tile of its building; any other tile stays.
[[nodiscard]] Tile buildingTileOf(const MapState& map, Tile tile);

// In place of the tile's record. A fort, a throne and a city-state get their base tiles too.
void storeCell(MapState& map, MapCellData cell);
