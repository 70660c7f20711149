/*
 * Picks the task to do next and keeps it on a strip of the display. curTaskData() ranks the
 * player's list, and the strip asks it on each refresh and again on a tap, so that a tap acts on
 * the task as it stands then. A finished task is claimed from the server; any other leads the
 * player to where it is done.
 */
#include "display/task_strip.hpp"

#include "display/display.hpp"
#include "game/open/tasks.hpp"
#include "net/msg/account.hpp"

#include <tuple>
#include <utility>

using Progress = TaskData::Progress;

const TaskData* curTaskData()
{
    const Config& config = session().config;
    // Tuples compare from the left. Finished tasks go by ptime; unfinished ones all share
    // Millis::max() there, so they fall behind and are told apart by type, then by sort.
    const auto rank = [&](const TaskData& task) {
        const TaskRow& row = config[task.defid];
        const bool done = task.progress == Progress::completeAble;
        return std::tuple(done ? task.ptime : Millis::max(), row.type, row.sort);
    };
    const TaskData* first = nullptr;
    for (const auto& [id, task] : session().user.get<TasksPart>().taskList) {
        const int type = config[task.defid].type;
        // A finished task counts whatever its type; an unfinished one must be of the main or side
        // type.
        const bool known = type == TASK_MAIN || type == TASK_SIDE || task.progress == Progress::completeAble;
        if (known && task.progress != Progress::completed && (!first || rank(task) < rank(*first)))
            first = &task;
    }
    return first;
}

namespace {

class TaskStrip : public DisplayPart
{
public:
    explicit TaskStrip(Display& display) : DisplayPart(display), strip_(the<Button>("Button_mainTaskTips"))
    {
        Display::onTap(strip_, [this] { tap(); });
        keepFresh([this] { updateMainTaskTips(); });
    }

private:
    // Tasks lead to places at home.
    void updateMainTaskTips()
    {
        const TaskData* const task =
            (display().scene() & (ON_CROSS_MAP | ON_OCEAN)) != 0 ? nullptr : curTaskData();
        strip_.setVisible(task != nullptr);
        if (!task)
            return;
        setText("Text_mainTaskTitle", session().config[task->defid].name);
        setText("Text_mainTaskGoal", session().config[task->defid].gole);
        const bool done = task->progress == Progress::completeAble;
        setShown("Image_mainTaskFinishedMark", done);
        // The pulse is touched only when done changes, or each refresh would begin it anew.
        // Stopping can leave the scale anywhere between 1 and 1.04, hence the reset.
        if (std::exchange(rewardWaits_, done) == done)
            return;
        strip_.stopActions();
        strip_.setScale(1);
        if (done)
            strip_.run(act::forever(act::sequence(act::scaleTo(0.5s, 1.04f), act::scaleTo(0.5s, 1))));
    }

    void tap()
    {
        const TaskData* const task = curTaskData();
        if (!task)
            return;
        if (task->progress == Progress::completeAble)
            keep(session().send(msg::completedTask(task->id), {.lock = strip_.lock()}));
        else
            taskJump(task->defid);
    }

    Button& strip_;
    bool rewardWaits_ = false;
};
const OnDisplay<TaskStrip> taskStrip(EVERYWHERE);

} // namespace
