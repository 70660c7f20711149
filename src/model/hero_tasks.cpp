// The hero troop's task. The city-state that has given it is put on the map and marked.
#include "data/player/hero_tasks.hpp"

#include "data/config/hero_tasks.hpp"
#include "model/map.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"

namespace {

HeroTasksPart& tasksOf(Session& session)
{
    return session.user.get<HeroTasksPart>();
}

void markCityState(Session& session, Tile centre)
{
    MapState& map = mapOf(session, MapKind::Home);
    if (!map.grid.contains(centre.x, centre.y))
        return;
    if (!getUnionCityData(map, centre))
        initUnionCity(map, centre);
    tasksOf(session).unionCitysMark.insert(map.grid.tile(getUnionCityData(map, centre).value_or(centre)));
}

void takeOffer(Session& session, const Content& c)
{
    tasksOf(session).pveTaskList = c;
}

void takeTask(Session& session, const Content& c)
{
    PveTaskData task;
    take(c["id"], task.id);
    take(c["x"], task.place.x);
    take(c["y"], task.place.y);
    take(c["cx"], task.cityState.x);
    take(c["cy"], task.cityState.y);
    take(c["state"], task.state);
    take(c["curNum"], task.curNum);
    const HeroTaskRow* const row = session.config.find(task.id);
    const Millis whole = row ? Millis(row->time) : 0ms;
    task.end = EndTime(session.device.clock, Millis(c["countDown"].toInt(whole.count())), whole);
    task.list = c["list"];
    tasksOf(session).curPveTaskData = task;
    markCityState(session, task.cityState);
}

void endTask(Session& session, const Content&)
{
    tasksOf(session).curPveTaskData.reset();
}

void updateTask(Session& session, const Content& c)
{
    c["countDown"].toInt() > 0 ? takeTask(session, c) : endTask(session, c);
}

const Handles heroTasks({
    {MsgCode::SERVANT_TASK_LIST, takeOffer},
    {MsgCode::SERVANT_REFLASH_TASK, takeOffer},
    {MsgCode::SERVANT_GIVEUP_TASK, takeOffer},
    {MsgCode::SERVANT_GETREWARDS_TASK, takeOffer},
    {MsgCode::SERVANT_GET_TASK, takeTask},
    {MsgCode::SERVANT_UPDATE_TASK, updateTask},
    {MsgCode::SERVANT_GIVEUP_TASK, endTask},
    {MsgCode::SERVANT_GETREWARDS_TASK, endTask},
});

} // namespace
