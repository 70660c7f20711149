#include "realm/tasks.hpp"

#include "data/config/tasks.hpp"
#include "realm/city/buildings.hpp"
#include "realm/items.hpp"

#include <algorithm>

namespace realm {
namespace {

enum Progress
{
    RUNNING = 1,
    COMPLETE_ABLE = 3
};

// What a task asks for: its kind, and the parts of its parameter.
struct Goal
{
    explicit Goal(const TaskRow& task)
    {
        const std::vector<std::string_view> halves = split(task.comConType, ':');
        kind = halves.empty() ? "" : halves[0];
        if (halves.size() > 1)
            parts = split(halves[1], '|');
    }
    [[nodiscard]] std::int64_t number(std::size_t part, std::int64_t otherwise) const
    {
        return part < parts.size() ? parseInt(parts[part]).value_or(otherwise) : otherwise;
    }

    std::string_view kind;
    std::vector<std::string_view> parts;
};

struct Task
{
    const TaskRow* row = nullptr;
    std::int64_t value = 0; // as the client last heard it
    std::int64_t needed = 1;
};

std::int64_t neededFor(const Config& config, const TaskRow& row)
{
    const Goal goal(row);
    if (goal.kind == "creOrUpBuilding")
        return config[BuildingId(goal.number(0, 0))].level;
    return goal.kind == "creBuilding" || goal.kind == "upBuilding" ? goal.number(1, row.count) : row.count;
}

std::vector<Task> tasksOf(const Player& player)
{
    std::vector<Task> tasks;
    for (const DbRow& row :
         player.db().query("SELECT def, value FROM task WHERE player = ? ORDER BY def", player.id()))
        if (const TaskRow* task = player.config().find(TaskId(row.integer(0))))
            tasks.push_back(
                {.row = task, .value = row.integer(1), .needed = neededFor(player.config(), *task)});
    return tasks;
}

void keep(const Player& player, const Task& task)
{
    player.db().run("INSERT OR REPLACE INTO task VALUES (?, ?, ?)", player.id(), task.row->id.number(),
                    task.value);
}

// Goals that the city itself shows are read from it; the others are counted as they happen.
std::int64_t valueOf(const Player& player, const Task& task)
{
    const Goal goal(*task.row);
    const bool isLevel = goal.kind == "upBuilding" || goal.kind == "creOrUpBuilding";
    if (!isLevel && goal.kind != "creBuilding")
        return task.value;
    const std::string_view type = goal.kind == "creOrUpBuilding"
                                      ? player.config()[BuildingId(goal.number(0, 0))].type
                                      : (goal.parts.empty() ? std::string_view() : goal.parts[0]);
    std::int64_t count = 0, highest = 0;
    for (const Building& building : buildingsOf(player))
        if (building.row->type == type) {
            ++count;
            highest = std::max<std::int64_t>(highest, building.row->level);
        }
    return std::min(isLevel ? highest : count, task.needed);
}

JsonWriter describe(const Task& task)
{
    return JsonWriter()
        .member("id", task.row->id.number())
        .member("defId", task.row->id.number())
        .member("progress", int(task.value >= task.needed ? COMPLETE_ABLE : RUNNING))
        .member("value", task.value)
        .member("count", task.needed)
        .member("awards", asPairs(task.row->awards));
}

void tellButtons(const Player& player)
{
    std::vector<std::int64_t> buttons;
    for (const DbRow& row : player.db().query("SELECT id FROM feature_button WHERE player = ?", player.id()))
        buttons.push_back(row.integer(0));
    player.send(MsgCode::TASK_BUTTON_STATUS, JsonWriter().member("buttonId", buttons));
}

void tellTasks(Player& player)
{
    std::vector<JsonWriter> list;
    for (const Task& task : tasksOf(player))
        list.push_back(describe(task));
    player.send(MsgCode::TASK_LIST, JsonWriter().member("list", list));
    tellButtons(player);
}

void begin(const Player& player, TaskId id)
{
    const TaskRow* row = player.config().find(id);
    if (!row)
        return; // the end of the line
    Task task{.row = row, .needed = neededFor(player.config(), *row)};
    task.value = valueOf(player, task);
    keep(player, task);
    player.send(MsgCode::TASK_UPDATE, JsonWriter().member("list", std::vector{describe(task)}));
    if (row->acceptOpen != 0) {
        player.db().run("INSERT OR IGNORE INTO feature_button VALUES (?, ?)", player.id(), row->acceptOpen);
        tellButtons(player);
    }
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
        const std::int64_t value = valueOf(player, task);
        if (value == task.value)
            continue;
        task.value = value;
        keep(player, task);
        changed.push_back(describe(task));
    }
    if (!changed.empty())
        player.send(MsgCode::TASK_UPDATE, JsonWriter().member("list", changed));
}

void claim(Player& player, const Json& content)
{
    const TaskId id(content["taskDefId"].toInt());
    const std::vector<Task> tasks = tasksOf(player);
    const auto task =
        std::find_if(tasks.begin(), tasks.end(), [&](const Task& t) { return t.row->id == id; });
    if (task == tasks.end() || task->value < task->needed)
        throw Refusal{"TASK_NOT_FINISH"};
    player.db().run("DELETE FROM task WHERE player = ? AND def = ?", player.id(), id.number());
    player.send(MsgCode::TASK_COMPLETE, JsonWriter().member("id", id.number()));
    player.send(MsgCode::TASKVIEW_ALLREWARDS, JsonWriter().member("awards", asPairs(task->row->awards)));
    give(player, task->row->awards, Process::Reward);
    begin(player, task->row->next);
}

const Feature tasks({
    .name = "tasks",
    .tables = {"CREATE TABLE IF NOT EXISTS task (player INTEGER, def INTEGER, value INTEGER,"
               " PRIMARY KEY (player, def)) WITHOUT ROWID",
               "CREATE TABLE IF NOT EXISTS feature_button (player INTEGER, id INTEGER,"
               " PRIMARY KEY (player, id)) WITHOUT ROWID"},
    .requests = {{MsgCode::TASK_COMPLETE, claim}},
    .found = beginLines,
    .tell = tellTasks,
    .settle = tellProgress,
});

} // namespace

void countForTasks(const Player& player, std::string_view kind)
{
    for (Task task : tasksOf(player))
        if (Goal(*task.row).kind == kind && task.value < task.needed) {
            ++task.value;
            keep(player, task);
            player.send(MsgCode::TASK_UPDATE, JsonWriter().member("list", std::vector{describe(task)}));
        }
}

} // namespace realm
