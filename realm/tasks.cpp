// The tasks that lead a lord: lines of them, each with a goal, a reward and a next one.
#include "data/config/tasks.hpp"
#include "realm/buttons.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/guide.hpp"
#include "realm/setups.hpp"

#include <algorithm>

namespace realm {
namespace {

enum TaskState
{
    RUNNING = 1,
    ACCEPT_ABLE = 2,
    COMPLETE_ABLE = 3
};

struct Task
{
    const TaskRow* row = nullptr;
    std::int64_t value = 0; // as the client last heard it
};

// Goals that the state shows are measured; the others are counted as they happen, from the task's beginning.
Progress progressOf(const Player& player, const Task& task)
{
    Progress progress =
        measure(player, Goal(task.row->comConType)).value_or(Progress{task.value, task.row->count});
    progress.value = std::min(progress.value, progress.needed);
    return progress;
}

std::vector<Task> tasksOf(const Player& player)
{
    std::vector<Task> tasks;
    for (const DbRow& row :
         player.db().query("SELECT def, value FROM task WHERE player = ? ORDER BY def", player.id()))
        if (const TaskRow* task = player.config().find(TaskId(row.integer(0))))
            tasks.push_back({.row = task, .value = row.integer(1)});
    return tasks;
}

void keep(const Player& player, const Task& task)
{
    player.db().run("INSERT OR REPLACE INTO task VALUES (?, ?, ?)", player.id(), task.row->id.number(),
                    task.value);
}

JsonWriter describe(const Player& player, const Task& task)
{
    const Progress progress = progressOf(player, task);
    const TaskState open = awaitsLesson(player, task.row->id) ? ACCEPT_ABLE : RUNNING;
    return JsonWriter()
        .member("id", task.row->id.number())
        .member("defId", task.row->id.number())
        .member("progress", int(progress.isReached() ? COMPLETE_ABLE : open))
        .member("value", progress.value)
        .member("count", progress.needed)
        .member("awards", asPairs(task.row->awards));
}

void tellTasks(Player& player)
{
    std::vector<JsonWriter> list;
    for (const Task& task : tasksOf(player))
        list.push_back(describe(player, task));
    player.send(MsgCode::TASK_LIST, JsonWriter().member("list", list));
}

// A client presents the feature that a task opens when it sees the task offered. Nobody has to accept one
// here.
void offer(const Player& player, const TaskRow& row)
{
    const JsonWriter offered =
        JsonWriter().member("id", row.id).member("defId", row.id).member("progress", int(ACCEPT_ABLE));
    player.send(MsgCode::TASK_UPDATE, JsonWriter().member("list", std::vector{offered}));
    openButton(player, OpenButtonID(row.acceptOpen));
}

void begin(const Player& player, TaskId id)
{
    const TaskRow* row = player.config().find(id);
    if (!row)
        return; // the end of the line
    if (row->acceptOpen != 0)
        offer(player, *row);
    prepareLesson(player, id);
    Task task{.row = row};
    task.value = progressOf(player, task).value;
    keep(player, task);
    player.send(MsgCode::TASK_UPDATE, JsonWriter().member("list", std::vector{describe(player, task)}));
}

// Every line begins with the task that follows no other.
void beginLines(Player& player)
{
    const auto& tasks = player.config().all<TaskRow>();
    for (const TaskRow& row : tasks)
        if (std::none_of(tasks.begin(), tasks.end(),
                         [&](const TaskRow& other) { return other.next == row.id; }))
            begin(player, row.id);
}

void tellProgress(Player& player)
{
    std::vector<JsonWriter> changed;
    for (Task task : tasksOf(player)) {
        const std::int64_t value = progressOf(player, task).value;
        if (value == task.value)
            continue;
        task.value = value;
        keep(player, task);
        changed.push_back(describe(player, task));
    }
    if (!changed.empty())
        player.send(MsgCode::TASK_UPDATE, JsonWriter().member("list", changed));
}

void count(const Player& player, const Deed& deed)
{
    for (Task task : tasksOf(player))
        if (Goal(task.row->comConType).kind == deed.kind && task.value < task.row->count) {
            task.value = std::min<std::int64_t>(task.value + deed.count, task.row->count);
            keep(player, task);
            player.send(MsgCode::TASK_UPDATE,
                        JsonWriter().member("list", std::vector{describe(player, task)}));
        }
}

void claim(Player& player, const Json& content)
{
    const TaskId id(content["taskDefId"].toInt());
    const std::vector<Task> tasks = tasksOf(player);
    const auto task =
        std::find_if(tasks.begin(), tasks.end(), [&](const Task& t) { return t.row->id == id; });
    if (task == tasks.end() || !progressOf(player, *task).isReached())
        throw Refusal{"TASK_NOT_FINISH"};
    player.db().run("DELETE FROM task WHERE player = ? AND def = ?", player.id(), id.number());
    player.send(MsgCode::TASK_COMPLETE, JsonWriter().member("id", id.number()));
    player.send(MsgCode::TASKVIEW_ALLREWARDS, JsonWriter().member("awards", asPairs(task->row->awards)));
    give(player, task->row->awards, Process::Reward);
    if (task->row->exchange != 0)
        openButton(player, OpenButtonID(task->row->exchange));
    begin(player, task->row->next);
}

void setUpTask(Player& player, Words& words)
{
    const TaskRow& row = words.row<TaskRow>(player.config());
    for (const Task& task : tasksOf(player))
        if (task.row->type == row.type)
            player.db().run("DELETE FROM task WHERE player = ? AND def = ?", player.id(),
                            task.row->id.number());
    begin(player, row.id);
    tellTasks(player);
}

const Feature tasks({
    .name = "tasks",
    .tables = {"CREATE TABLE IF NOT EXISTS task (player INTEGER, def INTEGER, value INTEGER,"
               " PRIMARY KEY (player, def)) WITHOUT ROWID",
               // These numbers went to the tutorial's tasks.
               "UPDATE task SET def = CASE def WHEN 1012 THEN 1010 ELSE def + 14 END"
               " WHERE def IN (1012, 1017, 1018, 1019)",
               "UPDATE task SET def = 1012 WHERE def = 1026"},
    .requests = {{MsgCode::TASK_COMPLETE, claim}},
    .hooks = {Hears{count},
              Setup{"task", "ID", "begins that task, in place of those of its type", setUpTask}},
    .found = beginLines,
    .tell = tellTasks,
    .settle = tellProgress,
});

} // namespace
} // namespace realm
