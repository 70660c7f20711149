// A banner greets a task that has just been done. It waits until nothing lies over the scene, and makes room
// for what comes then: it would cover a window, or what the tutorial says.
#include "data/player/guide.hpp"
#include "data/player/tasks.hpp"
#include "display/display.hpp"
#include "engine/scene/stage.hpp"
#include "game/actors/effects.hpp"
#include "game/rewards.hpp"
#include "kit/screen.hpp"
#include "net/codes.hpp"

#include <ranges>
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
            if (isDone(TaskData(task)))
                waiting_ = every(DELAY, [this] { showOverScene(); });
    }

    void showOverScene()
    {
        if (isSceneCovered())
            return;
        waiting_.stop();
        // The player may have claimed it in the window.
        if (std::ranges::none_of(session().user.get<TasksPart>().taskList | std::views::values, isDone))
            return;
        showCommonAnimation(ALL_COMMON_TASK);
        shown_ = every(0s, [this] { makeRoom(); });
    }

    void makeRoom()
    {
        Node* const banner = session().device.stage.scene().find(ALL_COMMON_TASK);
        if (banner && !isSceneCovered())
            return;
        shown_.stop();
        if (banner)
            banner->remove();
    }

    [[nodiscard]] static bool isSceneCovered()
    {
        return !openScreens().empty() || isBattleResultShown() ||
               session().user.get<GuidePart>().isCurrentInGuideState;
    }

    [[nodiscard]] static bool isDone(const TaskData& task)
    {
        return task.progress == TaskData::Progress::completeAble;
    }

    bool toldOnce_ = false;
    Started waiting_;
    Started shown_;
};
const OnDisplay<TaskBanner> taskBanner(EVERYWHERE);

} // namespace
