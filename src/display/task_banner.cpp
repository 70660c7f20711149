// A banner greets a task that has just been done.
#include "data/player/tasks.hpp"
#include "display/display.hpp"
#include "game/actors/effects.hpp"
#include "game/rewards.hpp"

#include <utility>

namespace {

constexpr Seconds DELAY(0.6);

class TaskBanner : public DisplayPart
{
public:
    explicit TaskBanner(Display& display) : DisplayPart(display)
    {
        for (const MsgCode code : {MsgCode::TASK_LIST, MsgCode::TASK_UPDATE, MsgCode::TASK_COMPLETE})
            on(code, [this](const Content& c) { TaskAnimation(c["list"]); });
    }

private:
    void TaskAnimation(const Json& tasks)
    {
        if (!std::exchange(toldOnce_, true)) // what was done before the lord came is no news
            return;
        for (const Json task : tasks)
            if (TaskData(task).progress == TaskData::Progress::completeAble) {
                after(DELAY, [] { showCommonAnimation(ALL_COMMON_TASK); });
                return;
            }
    }

    bool toldOnce_ = false;
};
const OnDisplay<TaskBanner> taskBanner(EVERYWHERE);

} // namespace
