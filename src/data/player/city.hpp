// What stands, grows and works in a lord's city. The records are made from the server's messages.
#pragma once

#include "data/config/buildings.hpp"
#include "data/end_time.hpp"
#include "engine/base/json.hpp"

#include <map>
#include <optional>

// What a building does. Speed-up items carry the same numbers as their use.
enum class BuildingState
{
    BUILDINGSTATE_NORMAL = 1,
    BUILDINGSTATE_BUILD = 2,
    BUILDINGSTATE_LEVEUP = 3,
    BUILDINGSTATE_CHANGE = 4, // a wonder becomes another one
    BUILDINGSTATE_WORK_STUDY = 113,
    BUILDINGSTATE_WORK_TRAIN = 114,
    BUILDINGSTATE_WORK_TREAT = 115,
    BUILDINGSTATE_WORK_PRODUCE = 116
};

// A finished building. What it does follows from the work under way: see model/city.hpp.
struct BuildIngData
{
    BuildIngData() = default;
    explicit BuildIngData(const Json& c);

    PlotId index;
    BuildingId defid;
    std::int64_t data = 0; // what waits to be harvested, as far as the server has told
    int worker = 0;
};

// A building that is under construction, being upgraded or converted.
struct BuildIngStructData
{
    BuildIngStructData() = default;
    BuildIngStructData(const Json& c, BuildingState theState, const Clock& clock);

    PlotId index;
    BuildingId defid; // what it will be
    BuildingState state = BuildingState::BUILDINGSTATE_BUILD;
    EndTime end;
    int line = 0;            // the queue that builds it; 0 if the server named none
    bool needWorker = false; // was under way when the lord came: its builders are at the site already
    int builder = 0;
};

inline constexpr int BQ_BUILDING_QUEUE_FIRST = 1;  // the lord's own for ever
inline constexpr int BQ_BUILDING_QUEUE_SECOND = 2; // hired for a time

struct BuildingQueue
{
    BuildingQueue() = default;
    BuildingQueue(const Json& c, const Clock& clock);

    [[nodiscard]] bool hired(const Clock& clock) const
    {
        return queueType == BQ_BUILDING_QUEUE_FIRST || !hireEnd.over(clock);
    }
    [[nodiscard]] bool free(const Clock& clock) const { return !buildId && hired(clock); }

    std::int64_t id = 0; // what the server calls it
    BuildingQueueId defid;
    int queueType = BQ_BUILDING_QUEUE_FIRST;
    int curFamer = 0; // its builders
    EndTime hireEnd;  // of the second one
    PlotId buildId;   // where it works; none when idle
};
// The item that hires a queue, nullptr for a queue that needs none; and what it costs in diamonds.
[[nodiscard]] const struct ItemRow* getItemDef(const Config& config, int queueType);
[[nodiscard]] std::chrono::seconds getDuration(const Config& config, int queueType);
[[nodiscard]] int getCost(const Config& config, int queueType);

// A grove or mine in the city.
struct CityRandResource
{
    enum class Work
    {
        Idle = 1,
        Gathering = 2,
        Exhausted = 3
    };
    CityRandResource() = default;
    CityRandResource(const Json& c, const Config& config, const Clock& clock);

    CityResourceId defid;
    PlotId place;
    std::int64_t value = 0; // gathered so far
    Work work = Work::Idle;
    std::int64_t outValue = 0; // ready to be collected
    EndTime end;               // when all will be gathered
};

// The gift that the market hands out a few times a day.
struct PackageData
{
    enum class Status
    {
        Closed = 0,
        Cooling = 1,
        Claimable = 2,
        Done = 3 // for today
    };
    PackageData() = default;
    PackageData(const Json& c, const Clock& clock);

    std::int64_t id = 0;
    Status status = Status::Closed;
    std::vector<std::pair<ItemId, std::int64_t>> award;
    EndTime next;
};

struct CityPart
{
    std::map<PlotId, BuildIngData> building;
    std::map<PlotId, BuildIngStructData> buildingDateLine;
    std::map<int, BuildingQueue> buildingQueue; // by `BQ_…`
    std::map<PlotId, CityRandResource> cityRandResource;
    std::optional<PackageData> packageData;

    // nullptr until the server has told of it.
    [[nodiscard]] const BuildIngData* centerBuild(const Config& config) const;
    // Finished buildings of a kind.
    [[nodiscard]] int buildingTypeNum(const Config& config, std::string_view type) const;
    // The queue that works there, or nullptr.
    [[nodiscard]] const BuildingQueue* queueAt(PlotId plot) const;
};
