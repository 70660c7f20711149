// What the server tells of buildings, of the builders' queues and of the workers.
#include "data/player/army.hpp"
#include "engine/base/find.hpp"
#include "model/city.hpp"
#include "model/city_marks.hpp"
#include "net/codes.hpp"
#include "rules/wonders.hpp"

namespace {

using enum BuildingState;

// There is room for those who are there, and for those whom the second crew brings along.
void countRoomForWorkers(Session& session)
{
    WealthPart& wealth = session.user.wealth;
    const auto* const second = findIn(session.user.city.buildingQueue, BQ_BUILDING_QUEUE_SECOND);
    const bool isHired = second && second->hired(session.device.clock);
    wealth.maxfarmer = wealth.curfarmer + (isHired ? session.config[second->defid].initMinFamer : 0);
}

void storeQueue(Session& session, const Json& record)
{
    const BuildingQueue queue(record, session.device.clock);
    if (queue.defid)
        session.user.city.buildingQueue[queue.queueType] = queue;
    countRoomForWorkers(session);
}

void storeQueues(Session& session, const Json& list)
{
    if (!isList(list))
        return;
    session.user.city.buildingQueue.clear();
    for (const Json record : list)
        storeQueue(session, record);
}

void initBuilding(Session& session, const Content& c)
{
    for (const Json entry : c["list"]) {
        const BuildIngData building(entry);
        if (building.index && building.defid)
            session.user.city.building[building.index] = building;
    }
    flushNewBuildings(session);
}

// --- Jobs ---

// A job belongs to the queue that works at its plot. Without one there is no such job.
void storeJob(Session& session, const Json& record, BuildingState state, bool queueKnown)
{
    BuildIngStructData job(record, state, session.device.clock);
    const BuildingQueue* const queue = session.user.city.queueAt(job.index);
    if (!job.index || !job.defid || (queueKnown && !queue))
        return;
    job.line = queueKnown ? queue->queueType : 0;
    session.user.city.buildingDateLine[job.index] = job;
}

// A list of jobs doesn't tell their kinds.
BuildingState stateOf(const Session& session, const Json& job)
{
    const auto* const standing = findIn(session.user.city.building, PlotId(job["index"].toInt()));
    if (!standing)
        return BUILDINGSTATE_BUILD;
    const BuildingRow* const now = session.config.find(standing->defid);
    const BuildingRow* const target = session.config.find(BuildingId(job["defId"].toInt()));
    return now && target && isConversion(*now, *target) ? BUILDINGSTATE_CHANGE : BUILDINGSTATE_LEVEUP;
}

// All jobs there are. One that has ended while the link was lost isn't among them.
void initStructDateLine(Session& session, const Content& c)
{
    CityPart& city = session.user.city;
    storeQueues(session, c["lines"]);
    if (!isList(c["list"]))
        return;
    auto known = std::exchange(city.buildingDateLine, {});
    for (const Json entry : c["list"]) {
        storeJob(session, entry, stateOf(session, entry), true);
        // What no queue builds goes on as it began.
        city.buildingDateLine.insert(known.extract(PlotId(entry["index"].toInt())));
    }
    for (auto& [plot, job] : city.buildingDateLine)
        job.needWorker = true;
}

template<BuildingState STATE>
void startJob(Session& session, const Content& c)
{
    if (c["quick"].toBool())
        return; // the end follows at once
    storeQueue(session, c["line"]);
    storeJob(session, c, STATE, c.has("line"));
    if (STATE == BUILDINGSTATE_CHANGE)
        flushNewBuildings(session);
}

void finishJob(Session& session, const Content& c)
{
    const BuildIngData building(c);
    if (!building.index || !building.defid)
        return;
    session.user.city.buildingDateLine.erase(building.index);
    session.user.city.building[building.index] = building;
    flushNewBuildings(session);
}

void cancelBuildingWork(Session& session, const Content& c)
{
    const PlotId plot(c["bid"].toInt());
    session.user.city.buildingDateLine.erase(plot);
    session.user.get<ArmyPart>().produceSoldierData.erase(plot);
    session.user.get<ArmyPart>().revertingSoldiers.erase(plot);
}

// Work with too few workers stands still, and goes on when they are enough again.
void freshCityBuildingState(Session& session)
{
    for (const auto& [plot, building] : session.user.city.building)
        if (EndTime* const end = endOfWork(session, plot))
            isInStopState(plot) ? end->halt(session.device.clock) : end->resume(session.device.clock);
}

void retime(Session& session, PlotId plot, const Json& countdown)
{
    auto* const job = findIn(session.user.city.buildingDateLine, plot);
    if (job && countdown.exists())
        job->end = endInMillis(countdown, session.device.clock);
}

void assignBuilders(Session& session, const Content& c)
{
    storeQueue(session, c["line"]);
    retime(session, PlotId(c["index"].toInt()), c["countdown"]);
    freshCityBuildingState(session);
}

// --- Workers and what they yield ---

// A building's own work. Of training, `countdown` is what the present unit has behind it. Servers needn't
// tell the whole time of other work again.
void retimeWork(Session& session, PlotId plot, const Json& entry)
{
    EndTime* const end = endOfWork(session, plot);
    if (!end || session.user.city.buildingDateLine.contains(plot) || !entry["countdown"].exists())
        return;
    const Millis countdown = readTime(entry["countdown"]), time = readTime(entry["time"]);
    auto& orders = session.user.get<ArmyPart>().produceSoldierData;
    if (auto* const order = findIn(orders, plot))
        order->retime(readCount(entry["pnum"]), time, countdown, session.device.clock);
    else
        *end = EndTime(session.device.clock, countdown, time > 0ms ? time : end->whole());
}

void updateBuildingFarmer(Session& session, const Content& c)
{
    CityPart& city = session.user.city;
    for (const Json entry : c["list"]) {
        const PlotId plot(entry["index"].toInt());
        const bool builders = entry["build"].toInt(1) != 0;
        if (auto* const job = findIn(city.buildingDateLine, plot); builders && job) {
            take(entry["farmer"], job->builder);
            retime(session, plot, entry["countdown"]);
        }
        if (auto* const building = findIn(city.building, plot); !builders && building) {
            take(entry["farmer"], building->worker);
            retimeWork(session, plot, entry);
        }
    }
    freshCityBuildingState(session);
}

void updateCityInfo(Session& session, const Content& c)
{
    WealthPart& wealth = session.user.wealth;
    take(c["maxFood"], wealth.max.food);
    take(c["maxWood"], wealth.max.wood);
    take(c["maxStone"], wealth.max.stone);
    take(c["maxGold"], wealth.max.gold);
    take(c["workFarmer"], wealth.workfarmer);
    take(c["farmer"], wealth.curfarmer);
    countRoomForWorkers(session);
    freshCityBuildingState(session);
}

void updateHarvest(Session& session, const Content& c)
{
    if (auto* const building = findIn(session.user.city.building, PlotId(c["bindex"].toInt())))
        building->data = c["data"].toInt();
}

void updateRandResource(Session& session, const Content& c)
{
    auto& points = session.user.city.cityRandResource;
    if (!isList(c["list"]))
        return;
    points.clear();
    for (const Json entry : c["list"]) {
        const CityRandResource point(entry, session.config, session.device.clock);
        points[point.place] = point;
    }
}

const Handles buildings({
    {MsgCode::CITY_BUILDING_INIT, initBuilding},
    {MsgCode::COACH_BUILD, initBuilding},
    {MsgCode::CITY_BUILDING_DATE_LINE, initStructDateLine},
    {MsgCode::CITY_BUILDING_STRUCT, startJob<BUILDINGSTATE_BUILD>},
    {MsgCode::CITY_BUILDING_UPLEVEL, startJob<BUILDINGSTATE_LEVEUP>},
    {MsgCode::WONDER_CHANGE, startJob<BUILDINGSTATE_CHANGE>},
    {MsgCode::CITY_BUILDING_STRUCT_FINISH, finishJob},
    {MsgCode::CITY_BUILDING_UPLEVEL_FINISH, finishJob},
    {MsgCode::WONDER_CHANGE_FINISH, finishJob},
    {MsgCode::CITY_BUILDING_CANCEL, cancelBuildingWork},
    {MsgCode::UPDATE_BUILDING_QUEUE, [](Session& s, const Content& c) { storeQueues(s, c["list"]); }},
    {MsgCode::ACTIVE_SECOND_BUILDING_QUEUE, [](Session& s, const Content& c) { storeQueue(s, c); }},
    {MsgCode::BUILDING_QUEUE_ASSIGN_BUILDER, assignBuilders},
    {MsgCode::CITY_BUILDING_FARMERCHANGE, updateBuildingFarmer},
    {MsgCode::CITY_UPDATE, updateCityInfo},
    // All kinds of work have been told by then.
    {MsgCode::ROLE_INFO, [](Session& s, const Content&) { freshCityBuildingState(s); }},
    {MsgCode::ROLE_DATELINE_DATA, [](Session& s, const Content&) { freshCityBuildingState(s); }},
    {MsgCode::CITY_RESOURCE_INFO, updateHarvest},
    {MsgCode::CITY_RAND_RESOURCE_UPDATE, updateRandResource},
});

} // namespace
