// Questions that many screens ask about the lord's city. All answers follow from the player's record and the
// tables; nothing of them is stored.
#pragma once

#include "model/session.hpp"
#include "rules/needs.hpp"
#include "rules/price.hpp"
#include "rules/work.hpp"

// --- What a building is busy with ---
struct BuildingWork
{
    BuildingState state = BuildingState::BUILDINGSTATE_NORMAL; // idle
    EndTime end{};
    WorkKind kind = WorkKind::Building;

    [[nodiscard]] bool building() const
    {
        return state != BuildingState::BUILDINGSTATE_NORMAL && state <= BuildingState::BUILDINGSTATE_CHANGE;
    }
};
[[nodiscard]] BuildingWork workAt(PlotId plot);

// Each kind of work knows where the player's record tells of it. Its feature says so once:
//
//     const FindsWork research([](Session& session, PlotId plot) -> std::optional<BuildingWork> { … },
//                              [](Session& session, PlotId plot) -> EndTime* { … });
//
// Through the second function, which is nullptr where it finds nothing, the record's own end is moved by
// workers and speed-ups, and halted while the workers are too few.
class FindsWork
{
public:
    using Find = std::optional<BuildingWork> (*)(Session&, PlotId);
    using End = EndTime* (*)(Session&, PlotId);
    explicit FindsWork(Find find, End end = nullptr);
};
// For the model: the end of the work there, as the record keeps it; nullptr for an idle building.
[[nodiscard]] EndTime* endOfWork(Session& session, PlotId plot);

// What finishing it now costs in diamonds; nothing for a building that is idle.
[[nodiscard]] std::optional<std::int64_t> getImmeCost(const BuildingWork& work);
// Building that is nearly over is finished without diamonds.
[[nodiscard]] bool canFree(const BuildingWork& work);

// --- Buildings ---
[[nodiscard]] std::vector<const BuildingRow*> standingBuildings();
// The present level; nullptr where nothing stands yet.
[[nodiscard]] const BuildingRow* buildingAt(PlotId plot);
// The same, or what is being built there for the first time.
[[nodiscard]] const BuildingRow* buildingOrSiteAt(PlotId plot);
[[nodiscard]] const BuildingRow* townCentre();
[[nodiscard]] int townCentreLevel(); // 0 where nothing stands yet
// An idle one whose next level only takes resources; none if there is no such.
[[nodiscard]] PlotId getBuildingCanUpgrade();

struct BuildingNum
{
    int count = 0; // with those under construction
    int limit = 1; // what the town centre allows
    [[nodiscard]] bool full() const { return count >= limit; }
};
[[nodiscard]] BuildingNum getBuildingNum(const BuildingRow& building);

// --- Workers ---
// A building's own; none where nothing stands.
[[nodiscard]] Staff workersAt(PlotId plot);
[[nodiscard]] Staff buildersOf(const BuildingQueue& queue);
// Those whom it depends on just now: the builders while they are at it, else its own.
[[nodiscard]] Staff staffAt(PlotId plot);
// It has too few of them. A building under construction never has.
[[nodiscard]] bool isInStopState(PlotId plot);
// What it would bring in with so many workers.
[[nodiscard]] Yield yieldAt(PlotId plot, int workers);

// --- The builders' queues ---
// nullptr if none is free. The preferred one comes first.
[[nodiscard]] const BuildingQueue* getFreeBuildingQueue(int preferred = BQ_BUILDING_QUEUE_FIRST);
// Those who would do the next work: a free queue, or the first one when all are busy. nullptr until the
// server has told the queues.
[[nodiscard]] const BuildingQueue* nextBuilders(int preferred = BQ_BUILDING_QUEUE_FIRST);
[[nodiscard]] bool isSecondBuildingQueueLocked();
// How long the queue would build that level.
[[nodiscard]] Millis getBuildTime(const BuildingRow& target, const BuildingQueue& queue);
