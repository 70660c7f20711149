// A lord's soldiers: at home, in training, wounded and being healed.
#pragma once

#include "data/config/troops.hpp"
#include "data/end_time.hpp"
#include "engine/base/json.hpp"

#include <map>

// A count as a server tells it, small enough to be summed and multiplied.
[[nodiscard]] int readCount(const Json& number);
[[nodiscard]] Millis readTime(const Json& millis);

// Units in training, one after the other. Without a soldier these are workers.
struct TrainData
{
    TrainData() = default;
    TrainData(const Json& c, const Clock& clock);
    // So many units are left, and the first has had `spent` of its time.
    void retime(int units, Millis ofOne, Millis spent, const Clock& clock);

    PlotId bindex;
    SoldierId sid;
    int num = 0;    // still to be trained, with the present one
    Millis time{0}; // for each
    EndTime end;    // of all

    // How far the present one is, from 0 to 1.
    [[nodiscard]] float unitShare(const Clock& clock) const;
};

// What a building can train.
struct TrainViewData
{
    TrainViewData() = default;
    explicit TrainViewData(const Json& c);

    PlotId bindex;
    int tnum = 0;                     // the most in one order
    int totalNum = 0;                 // and in the building
    std::map<SoldierId, Millis> list; // the time for one
};

struct RevertSoilderData // wounded of one kind
{
    std::int64_t num = 0;
    std::int64_t curNum = 0; // of them being healed
};

struct RevertingData
{
    RevertingData() = default;
    RevertingData(const Json& c, const Clock& clock);

    PlotId bid;
    EndTime end;
    std::map<SoldierId, std::int64_t> army;
};

// How the army is doing, as the server sums it up.
struct ArmySummary
{
    ArmySummary() = default;
    explicit ArmySummary(const Json& c);

    std::int64_t soliderNum = 0;
    std::int64_t atkTrap = 0;
    std::int64_t totalAtkTrap = 0;
    int toops = 0; // marches that can still set out, of all
    int totalToops = 0;
    std::int64_t desableSoliderNum = 0;
    std::int64_t totalDesableSoliderNum = 0;
};

struct ArmyPart
{
    std::map<SoldierId, std::int64_t> soldierData;
    std::map<PlotId, TrainData> produceSoldierData;
    std::map<PlotId, TrainViewData> produceSoldierLockData;
    std::map<SoldierId, RevertSoilderData> desableSoldiers;
    std::int64_t treatNumAdd = 0;  // how many wounded there is room for
    bool isDesableSolider = false; // some wait for healing; known without asking for the list
    std::map<PlotId, RevertingData> revertingSoldiers;
    ArmySummary armyData;
    double costFood = 0;     // a minute
    int maxTroopsNum = 1000; // soldiers in one march
    // Presets 1 to 3, and who goes on an expedition: what the device keeps for the lord.
    std::map<int, std::map<SoldierId, std::int64_t>> quickTroops;
    std::map<int, std::map<int, HeroId>> quickHeros; // by their place, 1 to 4
    std::map<SoldierId, int> expedlayerTroopsState;  // 1 marches, -1 stays

    [[nodiscard]] std::int64_t countOf(SoldierId kind) const; // at home
};
