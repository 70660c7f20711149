// The tasks that lead a lord: lines of them, each with a goal, a reward and a next one.
#include "realm/tasks/tasks.hpp"

#include "data/player/tasks.hpp"
#include "net/codes.hpp"
#include "realm/buttons.hpp"
#include "realm/goods.hpp"
#include "realm/guide.hpp"
#include "realm/lord.hpp"
#include "realm/setups.hpp"

#include <algorithm>

namespace realm::tasks {
namespace {

using State = TaskData::Progress;

struct Task
{
    const TaskRow* row = nullptr;
    std::int64_t value = 0; // as the client last heard it
};

// What a deed must be done to or with, if the goal cares.
std::optional<std::int64_t> subjectOf(const Player& player, const Goal& goal)
{
    std::int64_t subject = goal.number(0, 0);
    if (goal.kind == "tradeArmy")
        subject = goal.soldierFor(countryOf(player)).number();
    else if (goal.kind == "carriageCollect")
        subject = goal.carriageKind() == 0 ? 0 : FOOD_GET.number() + goal.carriageKind() - 1;
    else if (goal.kind == "capLand") // its level only says where to look: better land is as good
        subject = 0;
    return subject > 0 ? std::optional(subject) : ANY_SUBJECT;
}

// A daily task counts the deeds of today. Of the others, goals that the state shows are measured, and the
// rest are counted as they happen.
Progress progressOf(const Player& player, const Task& task)
{
    const Goal goal(task.row->comConType);
    Progress progress = task.row->type == TASK_DAILY
                            ? Progress{doneFor(player, goal, today(player)), task.row->count}
                            : measure(player, goal).value_or(Progress{task.value, task.row->count});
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

std::optional<Task> findTask(const Player& player, TaskId id)
{
    const std::vector<Task> tasks = tasksOf(player);
    const auto task = std::ranges::find(tasks, id, [](const Task& one) { return one.row->id; });
    return task == tasks.end() ? std::nullopt : std::optional(*task);
}

JsonWriter describe(const TaskRow& row, State state, Progress progress)
{
    const std::vector<std::vector<std::int64_t>> conditions{{0, progress.value, progress.needed}};
    return JsonWriter()
        .member("id", row.id)
        .member("defId", row.id)
        .member("progress", int(state))
        .member("item", conditions)
        .member("value", progress.value)
        .member("count", progress.needed)
        .member("awards", asPairs(row.awards));
}

JsonWriter describe(const Player& player, const Task& task)
{
    const Progress progress = progressOf(player, task);
    const State open = awaitsLesson(player, task.row->id) ? State::acceptAble : State::running;
    return describe(*task.row, progress.isReached() ? State::completeAble : open, progress);
}

void tellChanged(const Player& player, const std::vector<JsonWriter>& tasks)
{
    if (!tasks.empty())
        player.send(MsgCode::TASK_UPDATE, JsonWriter().member("list", tasks));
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
    tellChanged(player, {describe(row, State::acceptAble, {0, row.count})});
    openButton(player, OpenButtonID(row.acceptOpen));
}

// Every line begins with the task that follows no other.
void beginLines(Player& player)
{
    const auto& tasks = player.config().all<TaskRow>();
    for (const TaskRow& row : tasks)
        if (row.type != TASK_DAILY && std::none_of(tasks.begin(), tasks.end(), [&](const TaskRow& other) {
                return other.next == row.id;
            }))
            begin(player, row);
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
    tellChanged(player, changed);
}

void count(const Player& player, const Deed& deed)
{
    for (Task task : tasksOf(player)) {
        const Goal goal(task.row->comConType);
        if (goal.kind != deed.kind || task.row->type == TASK_DAILY || task.value >= task.row->count ||
            subjectOf(player, goal).value_or(deed.subject) != deed.subject)
            continue;
        task.value = std::min<std::int64_t>(task.value + deed.count, task.row->count);
        keep(player, task);
        tellChanged(player, {describe(player, task)});
    }
}

void claim(Player& player, const Json& content)
{
    const TaskId id(content["taskDefId"].toInt());
    const std::optional<Task> task = findTask(player, id);
    if (!task || !progressOf(player, *task).isReached())
        throw Refusal{"TASK_NOT_FINISH"};
    player.db().run("DELETE FROM task WHERE player = ? AND def = ?", player.id(), id.number());
    player.send(MsgCode::TASK_COMPLETE, JsonWriter().member("id", id.number()));
    player.send(MsgCode::TASKVIEW_ALLREWARDS, JsonWriter().member("awards", asPairs(task->row->awards)));
    give(player, task->row->awards, Process::Reward);
    if (task->row->exchange != 0)
        openButton(player, OpenButtonID(task->row->exchange));
    if (const TaskRow* const next = player.config().find(task->row->next))
        begin(player, *next);
}

void setUpTask(Player& player, Words& words)
{
    const TaskRow& row = words.row<TaskRow>(player.config());
    for (const Task& task : tasksOf(player))
        if (task.row->type == row.type)
            player.db().run("DELETE FROM task WHERE player = ? AND def = ?", player.id(),
                            task.row->id.number());
    begin(player, row);
    tellTasks(player);
}

const Feature feature({
    .name = "tasks",
    .tables = {"CREATE TABLE IF NOT EXISTS task (player INTEGER, def INTEGER, value INTEGER,"
               " PRIMARY KEY (player, def)) WITHOUT ROWID",
               // These numbers went to the tutorial's tasks.
               "UPDATE task SET def = CASE def WHEN 1012 THEN 1010 ELSE def + 14 END"
               " WHERE def IN (1012, 1017, 1018, 1019)",
               "UPDATE task SET def = 1012 WHERE def = 1026",
               // The main line ended at 1027.
               "INSERT INTO task SELECT player, 1040, 0 FROM task GROUP BY player HAVING min(def) > 3000"},
    .requests = {{MsgCode::TASK_COMPLETE, claim}},
    .hooks = {Hears{count},
              Setup{"task", "ID", "begins that task, in place of those of its type", setUpTask}},
    .found = beginLines,
    .tell = tellTasks,
    .settle = tellProgress,
});

} // namespace

std::int64_t doneFor(const Player& player, const Goal& goal, Days days)
{
    return tally(player, goal.kind, subjectOf(player, goal), days);
}

Progress progressOf(const Player& player, const TaskRow& row)
{
    return progressOf(player, findTask(player, row.id).value_or(Task{.row = &row}));
}

bool hasTask(const Player& player, const TaskRow& row)
{
    return findTask(player, row.id).has_value();
}

JsonWriter describe(const Player& player, const TaskRow& row)
{
    const std::optional<Task> task = findTask(player, row.id);
    return task ? describe(player, *task) : describe(row, State::completed, {row.count, row.count});
}

void begin(const Player& player, const TaskRow& row)
{
    if (row.acceptOpen != 0)
        offer(player, row);
    prepareLesson(player, row.id);
    Task task{.row = &row, .value = row.ever != 0 ? doneFor(player, Goal(row.comConType)) : 0};
    task.value = progressOf(player, task).value;
    keep(player, task);
    tellChanged(player, {describe(player, task)});
}

} // namespace realm::tasks
