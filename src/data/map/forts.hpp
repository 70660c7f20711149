// The forts of a map with the roads between them, and the player's strongholds.
#pragma once

#include "data/map/cells.hpp"

#include <utility>

inline constexpr int STEP_SEG = 50; // tiles from one point of the roads' grid to the next

enum FortWorldState : int // `oType`
{
    FORT_NORMAL = 0,
    FORT_OCCUPIED = 1,
    FORT_PROTECTED = 2,
    FORT_CONTESTED = 3
};

struct FortData
{
    struct Family
    {
        std::string name;
        bool mine = false;
    };

    FortId id;
    int occ = -1; // 1 held by the player's side, 0 can be taken, -1 can't
    FortWorldState oType = FORT_NORMAL;
    EndTime dtime{}; // of the protection, or until the defence is whole again

    std::optional<Family> famdata{}; // who holds it
    FlagId familyFlag{};
    int familyDegree = 0;                 // the player's rank there; 1 leads
    std::optional<EndTime> abandonTime{}; // while it is being given up
    std::string appointName{};            // the castellan

    bool fortState = false; // a god-generals' battle is open here
    std::int64_t armyNum = 0;
    std::optional<MarchStatus> godState{};
    EndTime ActTime{};

    std::int64_t defense = 1; // left, and in all
    std::int64_t srcDefense = 1;
    int npc = 1; // waves of defenders
    int srcNpc = 1;
    bool start = false;       // its trial is open
    bool firstOccupy = false; // somebody has taken it before

    // Where it may still begin a road.
    std::vector<Tile> dirGroups{};
    void resetDirGroups() { dirGroups = {{0, 1}, {0, -1}, {1, 0}, {-1, 0}}; }
    // A neighbour has come by this step: the way back to it is taken.
    void removeDirGroups(Tile step) { std::erase(dirGroups, Tile{-step.x, -step.y}); }
};

struct FortsPart
{
    std::map<FortId, FortData> fortDatas;
    // The record of a fort that the table has, before the server has told anything of it.
    FortData& add(FortId id);
};

// nullptr unless it is a tile of a known fort.
[[nodiscard]] const FortData* getFortData(const MapState& map, const MapCellData& cell);
// The fort on whose 3 x 3 tiles this lies, or none.
[[nodiscard]] FortId isPointInFortArea(const MapState& map, Tile tile);

// --- Lasting parts ---

struct SegmentData
{
    bool connected = false;
    double dis = 0; // tiles from the player's city to its middle
};

struct RoadsPart
{
    std::map<SegmentId, SegmentData> lineSegmentDatas;
};

enum BastionState : int
{
    BASTION_NORMAL = 1,
    BASTION_BUILDING = 2,
    BASTION_UPGRADING = 3
};

struct BastionData
{
    std::int64_t id = 0;
    BastionState state = BASTION_NORMAL;
    std::string name;
    Tile pos;
    int lv = 0;
    std::vector<std::pair<SoldierId, std::int64_t>> army; // as sent, without kinds of which there are none
    std::int64_t defense = 0;
    EndTime leftTime; // of building or upgrading

    BastionData() = default;
    BastionData(const Json& entry, const Clock& clock);
    [[nodiscard]] std::int64_t getArmyNum() const;
};

struct BastionsPart
{
    std::map<std::int64_t, BastionData> bastionData;
};
