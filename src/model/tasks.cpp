// The lord's tasks, and the feature buttons that they unlock.
#include "data/player/tasks.hpp"
#include "data/item_amounts.hpp"
#include "data/settings_keys.hpp"
#include "model/feature_buttons.hpp"
#include "model/session.hpp"
#include "model/tip_states.hpp"
#include "net/codes.hpp"

#include <algorithm>

namespace {

constexpr int NEW = 1; // the mark of a task that the player hasn't looked at

void store(Session& session, const Json& record)
{
    TaskData task(record);
    task.ptime = session.device.clock.elapsed();
    if (task.id == 0)
        return;
    TasksPart& tasks = session.user.get<TasksPart>();
    tasks.taskList[task.id] = task;
    const auto daily = std::ranges::find(tasks.everyDayTaskdata.list, task.defid, &TaskData::defid);
    if (daily != tasks.everyDayTaskdata.list.end())
        *daily = task;
}

void openNewButtonByTask(Session& session, TaskId id, TaskData::Progress progress)
{
    const TaskRow* const row = session.config.find(id);
    if (!row)
        return;
    const int feature = progress == TaskData::Progress::completed    ? row->exchange
                        : progress == TaskData::Progress::acceptAble ? row->acceptOpen
                                                                     : 0;
    if (feature > 0 && !session.user.get<TasksPart>().newBtnIDs.contains(feature))
        session.signals.raise(FeatureEarned{OpenButtonID(feature)});
}

void initListTask(Session& session, const Content& c)
{
    if (!isList(c["list"]))
        return;
    session.user.get<TasksPart>().taskList.clear();
    for (const Json record : c["list"])
        store(session, record);
}

void updateTask(Session& session, const Content& c)
{
    Settings& settings = session.device.settings;
    for (const Json record : c["list"]) {
        store(session, record);
        const std::int64_t id = record["id"].toInt();
        if (id != 0 && settings.get(keys::userNewTask, id) == 0)
            settings.set(keys::userNewTask, id, NEW);
        openNewButtonByTask(session, TaskId(id), TaskData::Progress(record["progress"].toInt()));
    }
}

void completeTask(Session& session, const Content& c)
{
    openNewButtonByTask(session, TaskId(c["id"].toInt()), TaskData::Progress::completed);
    session.user.get<TasksPart>().taskList.erase(c["id"].toInt());
    for (TaskData& daily : session.user.get<TasksPart>().everyDayTaskdata.list)
        if (daily.defid == TaskId(c["id"].toInt()))
            daily.progress = TaskData::Progress::completed;
}

void initButtonStatus(Session& session, const Content& c)
{
    if (!isList(c["buttonId"]))
        return;
    session.user.get<TasksPart>().newBtnIDs.clear();
    for (const Json id : c["buttonId"])
        session.user.get<TasksPart>().newBtnIDs.insert(int(id.toInt()));
}

void initEveryDayTasks(Session& session, const Content& c)
{
    EveryDayTaskdata& day = session.user.get<TasksPart>().everyDayTaskdata = {};
    for (const Json chest : c["allList"])
        day.allList.push_back(
            {int(chest["id"].toInt()), chest["num"].toInt(), readItemAmounts(chest["awards"])});
    for (const Json id : c["finishList"])
        day.finishList.insert(int(id.toInt()));
    for (const Json task : c["newList"]["list"])
        day.list.emplace_back(task);
}

void claimChest(Session& session, const Content& c)
{
    session.user.get<TasksPart>().everyDayTaskdata.finishList.insert(int(c["id"].toInt()));
}

void noteAchievement(Session& session, const Content&)
{
    session.user.get<TipsStateDatas>().achievementState = true;
}

void noteClaim(Session& session, const Content& c)
{
    take(c["achievementState"], session.user.get<TipsStateDatas>().achievementState);
}

const Handles tasks({
    {MsgCode::TASK_LIST, initListTask},
    {MsgCode::TASK_UPDATE, updateTask},
    {MsgCode::TASK_COMPLETE, completeTask},
    {MsgCode::TASK_BUTTON_STATUS, initButtonStatus},
    {MsgCode::MSG_EVERYDAY_TASKINIT, initEveryDayTasks},
    {MsgCode::MSG_EVERYDAY_GETREWARDS, claimChest},
    {MsgCode::ACHIEVEMENT_SHOWTIPS, noteAchievement},
    {MsgCode::ACHIEVEVIEW_GETRWARDS, noteClaim},
});

} // namespace

bool isFeatureOpen(OpenButtonID feature)
{
    return session().user.get<TasksPart>().newBtnIDs.contains(feature);
}

void noteFeatureOpen(OpenButtonID feature)
{
    session().user.get<TasksPart>().newBtnIDs.insert(feature);
}
