// A lord's tasks, and the feature buttons that they have unlocked.
#pragma once

#include "data/config/items.hpp"
#include "data/config/tasks.hpp"
#include "engine/base/clock.hpp"
#include "engine/base/json.hpp"

#include <map>
#include <set>

struct TaskData
{
    enum class Progress
    {
        Hidden = -1,
        Shown = 0,
        running = 1,
        acceptAble = 2,
        completeAble = 3,
        completed = 4
    };
    struct Condition
    {
        ItemId item; // names it, where a task has several
        std::int64_t current = 0;
        std::int64_t required = 0;
    };

    TaskData() = default;
    explicit TaskData(const Json& c);

    std::int64_t id = 0;
    TaskId defid;
    Progress progress = Progress::Hidden;
    std::int64_t value = 0; // done, of `count`
    std::int64_t count = 0;
    std::vector<Condition> item;
    ItemAmounts awards;
    Millis ptime{0}; // when the server told of it, in the device's elapsed time
};

struct EveryDayTaskdata
{
    struct Chest
    {
        int id = 0;
        std::int64_t num = 0; // of the day's tasks that must be done
        ItemAmounts awards;
    };

    std::vector<Chest> allList;
    std::set<int> finishList; // the chests that were claimed
    std::vector<TaskData> list;
};

struct TasksPart
{
    std::map<std::int64_t, TaskData> taskList;
    EveryDayTaskdata everyDayTaskdata;
    std::set<int> newBtnIDs; // `OpenButtonID_…`
};
