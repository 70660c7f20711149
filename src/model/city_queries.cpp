#include "data/player/army.hpp"
#include "engine/base/find.hpp"
#include "model/buffs.hpp"
#include "model/city.hpp"
#include "rules/wonders.hpp"

#include <algorithm>

namespace {

using enum BuildingState;

struct Finder
{
    FindsWork::Find find;
    FindsWork::End end;
};

// Filled before main() by every FindsWork of the program.
std::vector<Finder>& finders()
{
    static std::vector<Finder> all;
    return all;
}

template<class Record>
EndTime* endIn(std::map<PlotId, Record>& records, PlotId plot)
{
    auto* const record = findIn(records, plot);
    return record ? &record->end : nullptr;
}

const CityPart& city()
{
    return session().user.city;
}

// Only what is left is known from the server; the whole length follows from the builders.
std::optional<BuildingWork> findConstruction(Session& session, PlotId plot)
{
    const auto* const job = findIn(session.user.city.buildingDateLine, plot);
    if (!job)
        return std::nullopt;
    BuildingWork work{.state = job->state, .end = job->end};
    if (const auto* const queue = findIn(session.user.city.buildingQueue, job->line)) {
        const BuildingRow& target = session.config[job->defid];
        const Millis whole = work.state == BuildingState::BUILDINGSTATE_CHANGE
                                 ? getBuildTime(asConversion(session.config, target), *queue)
                                 : getBuildTime(target, *queue);
        work.end = EndTime(session.device.clock, work.end.left(session.device.clock), whole);
    }
    if (job->end.halted())
        work.end.halt(session.device.clock);
    return work;
}
const FindsWork construction(findConstruction, [](Session& s, PlotId plot) {
    return endIn(s.user.city.buildingDateLine, plot);
});

std::optional<BuildingWork> findTraining(Session& session, PlotId plot)
{
    const auto* const order = findIn(session.user.get<ArmyPart>().produceSoldierData, plot);
    if (!order || order->num == 0)
        return std::nullopt;
    const bool traps = session.config[order->sid].bigType == SoldierKind::Trap;
    return BuildingWork{.state = traps ? BUILDINGSTATE_WORK_PRODUCE : BUILDINGSTATE_WORK_TRAIN,
                        .end = order->end,
                        .kind = traps ? WorkKind::Traps : WorkKind::Training};
}
const FindsWork training(findTraining, [](Session& s, PlotId plot) {
    return endIn(s.user.get<ArmyPart>().produceSoldierData, plot);
});

std::optional<BuildingWork> findHealing(Session& session, PlotId plot)
{
    const auto* const healed = findIn(session.user.get<ArmyPart>().revertingSoldiers, plot);
    if (!healed)
        return std::nullopt;
    return BuildingWork{.state = BUILDINGSTATE_WORK_TREAT, .end = healed->end, .kind = WorkKind::Healing};
}
const FindsWork healing(findHealing, [](Session& s, PlotId plot) {
    return endIn(s.user.get<ArmyPart>().revertingSoldiers, plot);
});

} // namespace

FindsWork::FindsWork(Find find, End end)
{
    finders().push_back({find, end});
}

EndTime* endOfWork(Session& session, PlotId plot)
{
    for (const Finder& finder : finders())
        if (finder.find(session, plot))
            return finder.end ? finder.end(session, plot) : nullptr;
    return nullptr;
}

BuildingWork workAt(PlotId plot)
{
    for (const Finder& finder : finders())
        if (const auto work = finder.find(session(), plot))
            return *work;
    return {};
}

std::optional<std::int64_t> getImmeCost(const BuildingWork& work)
{
    if (work.state == BUILDINGSTATE_NORMAL)
        return std::nullopt;
    const Session& now = session();
    return getImmeCost(now.config, work.kind, work.end.left(now.device.clock), now.user.lord.propertyValue);
}

bool canFree(const BuildingWork& work)
{
    return work.building() &&
           work.end.left(session().device.clock) <= freeTime(session().user.lord.propertyValue);
}

std::vector<const BuildingRow*> standingBuildings()
{
    std::vector<const BuildingRow*> rows;
    for (const auto& [plot, building] : city().building)
        rows.push_back(&session().config[building.defid]);
    return rows;
}

const BuildingRow* buildingAt(PlotId plot)
{
    const auto* const building = findIn(city().building, plot);
    return building ? session().config.find(building->defid) : nullptr;
}

const BuildingRow* buildingOrSiteAt(PlotId plot)
{
    if (const BuildingRow* const standing = buildingAt(plot))
        return standing;
    const auto* const job = findIn(city().buildingDateLine, plot);
    return job ? session().config.find(job->defid) : nullptr;
}

const BuildingRow* townCentre()
{
    const BuildIngData* const centre = city().centerBuild(session().config);
    return centre ? &session().config[centre->defid] : nullptr;
}

int townCentreLevel()
{
    return townCentre() ? townCentre()->level : 0;
}

PlotId getBuildingCanUpgrade()
{
    const Config& config = session().config;
    for (const auto& [plot, building] : city().building) {
        const BuildingRow* const next = config.find(config[building.defid].nextlvid);
        if (next && !next->buildLevel.empty() && workAt(plot).state == BUILDINGSTATE_NORMAL &&
            areNeedsMet(config, standingBuildings(), *next))
            return plot;
    }
    return {};
}

BuildingNum getBuildingNum(const BuildingRow& building)
{
    const Config& config = session().config;
    BuildingNum num{.count = city().buildingTypeNum(config, building.type),
                    .limit = townCentre() ? allowedBuildings(*townCentre(), building.type) : 1};
    for (const auto& [plot, job] : city().buildingDateLine)
        num.count += job.state == BUILDINGSTATE_BUILD && config[job.defid].type == building.type;
    num.count = std::min(num.count, num.limit);
    return num;
}

Staff workersAt(PlotId plot)
{
    const BuildingRow* const row = buildingAt(plot);
    return row ? staffOf(*row, city().building.at(plot).worker) : Staff{};
}

Staff buildersOf(const BuildingQueue& queue)
{
    return staffOf(session().config[queue.defid], queue.curFamer);
}

Staff staffAt(PlotId plot)
{
    if (!city().buildingDateLine.contains(plot))
        return workersAt(plot);
    const BuildingQueue* const queue = city().queueAt(plot);
    return queue ? buildersOf(*queue) : Staff{};
}

bool isInStopState(PlotId plot)
{
    return buildingAt(plot) && staffAt(plot).tooFew();
}

Yield yieldAt(PlotId plot, int workers)
{
    const BuildingRow* const row = buildingAt(plot);
    return row ? yieldOf(*row, workers, session().user.lord.propertyValue, boostsAt(plot)) : Yield{};
}

const BuildingQueue* getFreeBuildingQueue(int preferred)
{
    const BuildingQueue* found = nullptr;
    for (const auto& [number, queue] : city().buildingQueue)
        if (queue.free(session().device.clock) && (!found || number == preferred))
            found = &queue;
    return found;
}

const BuildingQueue* nextBuilders(int preferred)
{
    if (const BuildingQueue* const free = getFreeBuildingQueue(preferred))
        return free;
    return findIn(city().buildingQueue, BQ_BUILDING_QUEUE_FIRST);
}

bool isSecondBuildingQueueLocked()
{
    const auto* const second = findIn(city().buildingQueue, BQ_BUILDING_QUEUE_SECOND);
    return second && !second->hired(session().device.clock);
}

Millis getBuildTime(const BuildingRow& target, const BuildingQueue& queue)
{
    const Session& now = session();
    return std::chrono::duration_cast<Millis>(getCurFarmerBuildCostTime(
        target, now.config[queue.defid], queue.curFamer, now.user.lord.propertyValue));
}
