// The ocean war as its server has told of it. Every entry brings a new store, and all later messages are in
// it before a screen hears of them: views only follow it.
//
//     keepFresh([this] { if (const OceanLineData* fleet = oceanManger().fleet()) show(*fleet); });
#pragma once

#include "data/end_time.hpp"
#include "net/ids.hpp"
#include "rules/ocean.hpp"

#include <deque>
#include <variant>

using ForceId = Id<struct OceanForce>;

// The player's fleet, or soldiers of his who reinforce a stronghold.
struct OceanLineData
{
    MarchId id;
    PlayerId uid;
    OceanWarId ncId;
    SeaAreaId seaAreaId;    // where it lies or has set out; none on its way from the city
    SeaAreaId tagSeaAreaId; // where it sails
    SoldierId shipId;       // see findShip
    FleetState status = SHIP_STATE_STANDING;
    Tile ori;
    Tile tag;
    EndTime end;
    double pro = 0; // the bonus on its speed, as a share

    [[nodiscard]] bool isStopped() const
    {
        return status == SHIP_STATE_STANDING || status == SHIP_STATE_REINFORCED;
    }
    [[nodiscard]] std::string_view icon() const;
    // From `ori` to `tag`, through the areas between them.
    [[nodiscard]] std::vector<Tile> route(const Config& config) const;
};

struct OceanForce
{
    ForceId groupId;
    std::string groupName;
    int color = 0; // see areaColor
    std::int64_t score = 0;
    double occupy = 0; // only from setInfoMsg: its share of that area
};
// The name of a colour of the styles: 1 to 4 are the forces', all else is nobody's.
[[nodiscard]] std::string_view areaColor(int color);

struct OceanMember
{
    PlayerId uid;
    std::string name;
    SeaAreaId seaAreaId; // none while he isn't at sea
    SoldierId shipId;
};

struct SeaStronghold
{
    double hp = 0; // of 100
    ForceId group; // none: nobody holds it
    EndTime protection;
};

struct OceanBattleResult
{
    PlayerId uid;
    std::string name;
    ForceId groupId;
    ShipNpcId strongholdId;
    bool isWin = false;
};
using OceanRecord = std::variant<OceanBattleResult, OceanLineData>;

struct OceanManger
{
    static constexpr std::size_t MOST_RECORDS = 200;

    OceanWarId ncId; // none while the player is in no war
    ForceId groupId; // his force
    std::int64_t curHp = 0;
    std::int64_t hp = 0;
    double speed = 0;
    double extSpeedPct = 0; // what comes on top of it
    bool entered = false;   // for the first time
    EndTime countdown;      // until the next points
    SeaAreaId curOceanId;   // where his fleet lies

    std::map<ForceId, OceanForce> forceData;
    std::map<SeaAreaId, std::map<ForceId, double>> areaOccupyData; // shares from 0 to 1; a missing one is 0
    std::map<PlayerId, OceanMember> groupData;                     // his force, with him
    std::vector<OceanLineData> oceanLineData;                      // his fleet, then his reinforcements
    std::map<ShipNpcId, SeaStronghold> pointOccupyData;            // those of curOceanId
    std::deque<OceanRecord> resultData;                            // the newest last

    [[nodiscard]] double totalSpeed() const { return speed + extSpeedPct; }
    // nullptr while it is at home.
    [[nodiscard]] const OceanLineData* fleet() const;
    [[nodiscard]] const OceanLineData* findLine(MarchId id) const;
    // All forces with their shares of that area, the greatest first.
    [[nodiscard]] std::vector<OceanForce> setInfoMsg(SeaAreaId area) const;
    // None where no force holds enough of it.
    [[nodiscard]] ForceId rulerOf(SeaAreaId area) const;
    // A record's words; empty where it has none.
    [[nodiscard]] std::string setResultMsg(const Config& config, const OceanRecord& record) const;
    void clearData() { *this = {}; }
};
[[nodiscard]] OceanManger& oceanManger();

// Raised when a battle has given the player's force the rule over an area, or taken it away.
struct DominionChanged
{
    SeaAreaId area;
    bool isGained = false;
};
