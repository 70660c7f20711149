// A banner greets a task that has just been done. It waits until nothing lies over the scene, and makes room
// for what comes then: it would cover a window, or what the tutorial says.
#include "data/player/guide.hpp"
#include "data/player/tasks.hpp"
#include "display/display.hpp"
#include "display/unlock.hpp"
#include "engine/scene/stage.hpp"
#include "game/actors/effects.hpp"
#include "game/rewards.hpp"
#include "kit/screen.hpp"
#include "net/codes.hpp"

#include <set>
#include <utility>

namespace {

constexpr Seconds DELAY(0.6);

class TaskBanner : public DisplayPart
{
public:
    explicit TaskBanner(Display& display) : DisplayPart(display)
    {
        for (const MsgCode code : {MsgCode::TASK_LIST, MsgCode::TASK_UPDATE, MsgCode::TASK_COMPLETE})
            on(code, [this](const Content&) { TaskAnimation(); });
    }

private:
    // What was done before the lord signed in is no news.
    void TaskAnimation()
    {
        const std::set<std::int64_t> done = doneTasks();
        if (!std::exchange(isTold_, true))
            greeted_ = done;
        std::erase_if(greeted_, [&done](std::int64_t id) { return !done.contains(id); });
        if (greeted_ != done)
            waiting_ = every(DELAY, [this] { showOverScene(); });
    }

    void showOverScene()
    {
        if (isSceneCovered())
            return;
        waiting_.stop();
        const std::set<std::int64_t> done = doneTasks();
        if (std::exchange(greeted_, done) == done) // the player has claimed it in the window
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
        return !openScreens().empty() || isFeaturePresented() || isBattleResultShown() ||
               session().user.get<GuidePart>().isCurrentInGuideState;
    }

    [[nodiscard]] static std::set<std::int64_t> doneTasks()
    {
        std::set<std::int64_t> done;
        for (const auto& [id, task] : session().user.get<TasksPart>().taskList)
            if (task.progress == TaskData::Progress::completeAble)
                done.insert(id);
        return done;
    }

    bool isTold_ = !session().user.get<TasksPart>().taskList.empty();
    std::set<std::int64_t> greeted_ = doneTasks(); // of those that are done
    Started waiting_;
    Started shown_;
};
const OnDisplay<TaskBanner> taskBanner(EVERYWHERE);

} // namespace
