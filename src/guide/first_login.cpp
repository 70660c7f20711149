// What every new lord is led through: four buildings, a worker, a harvest, and the town centre's second
// level.
#include "game/open/harvest.hpp"
#include "guide/steps.hpp"

namespace guide {
namespace {

Step taskReward(int number, TaskId task)
{
    // Until the task is done, the same button would lead to its goal.
    const auto strip = [done = isDone(task)](Node*) {
        return done() ? onScene("Button_mainTaskTips") : nullptr;
    };
    return {.name = numbered("GetTaskReward_", number),
            .target = strip,
            .passed = isPast(task),
            .untilClaimed = task,
            .saved = number > 1};
}

Step nextLesson(int number, int dialog, TaskId task)
{
    return saved(talk(numbered("Talk_", number), dialog, isDone(task)));
}

std::vector<Step> firstWorker()
{
    const Condition sent = isDone(WORKER_TASK);
    return {
        clickBuilding("ClickMill", BUILDING_TYPE_FOOD, sent),
        clickOption("ClickAllotOpt", BTN_INBUILDING, GuideEvent::WorkersOpened, sent),
        {.name = "ClickAddFamerButton", .target = handed, .until = GuideEvent::WorkerAdded, .passed = sent},
        {.name = "ClickConfirmAllot", .target = handed, .passed = sent, .savesAhead = true}};
}

Step firstHarvest()
{
    return {.name = "GainFood",
            .target = signOf(BUILDING_TYPE_FOOD, "gainBtn"),
            .enter = [] { gainAction(siteOf(BUILDING_TYPE_FOOD)); },
            .reveal = cameraTo(BUILDING_TYPE_FOOD),
            .passed = isDone(HARVEST_TASK),
            .savesAhead = true};
}

Chain firstLogin()
{
    return {.base = guideBeginning,
            .steps = joined({
                {talk("Talk_1", 1, isDone(HOUSE_TASK))},
                construction("OpenBuildingShop_1", "House", BUILDING_TYPE_HOUSE, HOUSE_TASK),
                {{.name = "Talk_2", .dialog = 2, .passed = isPast(HOUSE_TASK), .saved = true},
                 taskReward(1, HOUSE_TASK),
                 nextLesson(3, 3, MILL_TASK)},
                construction("OpenBuildingShop_2", "Mill", BUILDING_TYPE_FOOD, MILL_TASK),
                {taskReward(2, MILL_TASK), nextLesson(4, 4, WORKER_TASK)},
                firstWorker(),
                {taskReward(3, WORKER_TASK), nextLesson(5, 5, HARVEST_TASK)},
                {firstHarvest(), taskReward(4, HARVEST_TASK), nextLesson(6, 6, CENTRE_TASK)},
                centreUpgrade(CENTRE_TASK),
                {freeFinish("FreeCenter", BUILDING_TYPE_CENTER, CENTRE_TASK)},
                {taskReward(5, CENTRE_TASK), nextLesson(7, 24, SAWMILL_TASK)},
                construction("OpenBuildingShop_3", "Sawmill", BUILDING_TYPE_LUMBER, SAWMILL_TASK),
                {taskReward(6, SAWMILL_TASK), nextLesson(8, 25, QUARRY_TASK)},
                construction("OpenBuildingShop_4", "Mine", BUILDING_TYPE_STONE, QUARRY_TASK),
                {taskReward(7, QUARRY_TASK), saved(talk("Talk_9", 28))},
            })};
}

const Chains chain{firstLogin};

} // namespace
} // namespace guide
