// The list of tasks: what can be claimed first, then group by group; beside it the chosen one.
#include "data/player/guide.hpp"
#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "display/display.hpp"
#include "display/unlock.hpp"
#include "game/actors/effects.hpp"
#include "game/open/tasks.hpp"
#include "kit/pieces.hpp"
#include "kit/pointer.hpp"
#include "kit/screen.hpp"
#include "net/msg/account.hpp"
#include "tasks/task_look.hpp"

#include <algorithm>

namespace tasks {
namespace {

using Progress = TaskData::Progress;

constexpr int NEW = 1, SEEN = 2;
constexpr std::int64_t WITHOUT_WAY = 489; // the task that has no button until it is done
constexpr int FIRST_TASK = 1;             // below the first heading
constexpr float HEADING_HEIGHT = 36, TASK_HEIGHT = 64;
// What can be claimed, and then one for each TaskType.
constexpr std::string_view HEADINGS[]{"PVEEXPLOREVIEW_TASKOVER"_key, "TASKVIEW_TIPS_P1"_key,
                                      "TASKVIEW_TIPS_P2"_key, "TASKVIEW_TIPS_P3"_key};

struct Line
{
    int group = 0;
    std::optional<TaskData> task{}; // none in a heading
};

std::vector<Line> linesOfTasks()
{
    const Config& config = session().config;
    std::vector<Line> lines;
    for (int group = 0; group < std::ssize(HEADINGS); ++group) {
        std::vector<TaskData> members;
        for (const auto& [id, task] : session().user.get<TasksPart>().taskList) {
            const bool isDone = task.progress >= Progress::completeAble;
            if (group == 0 ? isDone : !isDone && group == config[task.defid].type)
                members.push_back(task);
        }
        std::ranges::stable_sort(members, {}, [&](const TaskData& task) -> std::int64_t {
            return group == 0 ? task.ptime.count() : config[task.defid].sort;
        });
        if (!members.empty())
            lines.push_back({group});
        for (const TaskData& task : members)
            lines.push_back({group, task});
    }
    return lines;
}

std::optional<Colour> titleColour(const TaskRow& row)
{
    const std::vector<std::string_view> parts = split(row.titleColor, ':');
    if (parts.size() != 4)
        return {};
    const auto channel = [&parts](std::size_t i) { return std::uint8_t(parseInt(parts[i]).value_or(255)); };
    return Colour{channel(0), channel(1), channel(2), channel(3)};
}

void showHandAnim(Node& hand, bool shown)
{
    hand.setVisible(shown && !session().user.get<GuidePart>().isCurrentInGuideState);
    hand.stopActions();
    if (hand.visible())
        hand.run(act::forever(act::sequence(act::scaleTo(0.5s, 1.2f), act::scaleTo(0.5s, 1))));
}

class TaskView : public Screen
{
public:
    TaskView() : Screen("taskview", {.popIn = "bg_frame"}), table_(the<TableView>("tableview_node"))
    {
        onClick("Button_get_goods", [this] { send(msg::completedTask(chosen().id)); });
        onClick("Button_GoTo_task", [this] { go(); });
        table_.setLengths([this](int index) { return isTask(index) ? TASK_HEIGHT : HEADING_HEIGHT; });
        table_.onTap([this](int index) {
            if (!isTask(index))
                return;
            standsIn_ = false;
            select(index, true);
        });
        on(MsgCode::TASK_UPDATE, [this](const Content&) { setData(); });
        on(MsgCode::TASK_COMPLETE, [this](const Content&) { setData(); });
        on<FeaturePresented>([this](const FeaturePresented&) { close(); });
        setData();
    }

private:
    [[nodiscard]] bool isTask(int index) const
    {
        return index >= 0 && index < std::ssize(lines_) && lines_[std::size_t(index)].task;
    }
    [[nodiscard]] const TaskData& chosen() const { return *lines_[std::size_t(pPitchId_)].task; }

    void setData()
    {
        const std::int64_t before = isTask(pPitchId_) ? chosen().id : 0;
        lines_ = linesOfTasks();
        table_.show(int(lines_.size()), [this](Node& row, int index) { setTaskData(Form(row), index); });
        setShown("Panel_none", lines_.empty());
        for (const std::string_view part : {"Panel_tasks", "Node_left"})
            setShown(part, !lines_.empty());
        if (lines_.empty())
            return;
        // A task that is being read stays chosen when others move. Where one has just ended, the next comes
        // to its place a moment later.
        const auto same = std::ranges::find_if(
            lines_, [before](const Line& line) { return line.task && line.task->id == before; });
        if (same != lines_.end() && !standsIn_)
            return select(int(same - lines_.begin()), false);
        standsIn_ = before != 0 && same == lines_.end();
        select(isTask(pPitchId_) ? pPitchId_ : FIRST_TASK, true);
        table_.scrollToCell(pPitchId_, Seconds(0), 3);
    }

    void select(int index, bool points)
    {
        pPitchId_ = index;
        const TaskData& task = chosen();
        const TaskRow& row = session().config[task.defid];
        session().device.settings.set(keys::userNewTask, task.id, SEEN);
        table_.refresh();

        setPicture("Image_subject", pictureOf(row));
        setText("task_Title_label", row.name);
        setText("task_infor_concent", row.desc);
        setText("In_tilte_label", row.gole);
        showProgress(*this, task);
        showRewardStrip(the("Node_Goods"), task.awards);
        const bool done = task.progress == Progress::completeAble;
        setShown("Button_get_goods", done);
        setShown("Button_GoTo_task", !done && task.id != WITHOUT_WAY);
        if (points && row.taskMark != 0)
            pointAt(the<Node>(done ? "Button_get_goods" : "Button_GoTo_task"));
    }

    void setTaskData(const Form& cell, int index) const
    {
        const Line& line = lines_[std::size_t(index)];
        cell.setShown("Panel_split", !line.task);
        cell.setShown("Panel_taskCell", line.task.has_value());
        if (!line.task)
            return cell.setText("Text_splitText", tr(HEADINGS[line.group]));
        const TaskRow& row = session().config[line.task->defid];
        const bool selected = index == pPitchId_;
        const bool done = line.task->progress == Progress::completeAble;
        const bool isNew = session().device.settings.get(keys::userNewTask, line.task->id) == NEW;
        cell.setPicture("Image_icon", pictureOf(row));
        cell.setText("task_cell_conent", row.name);
        cell.the<Text>("task_cell_conent").setColour(titleColour(row).value_or(usualColour_));
        cell.setShown("Image_new", isNew && !done && !selected);
        cell.setShown("task_cell_complete", done);
        cell.setShown("task_cell_bg_pitch", selected);
        showHandAnim(cell.the<Node>("gongyong_tishi_shou"), row.taskMark != 0 && !selected);
    }

    void go()
    {
        const TaskId task = chosen().defid;
        close();
        taskJump(task);
    }

    TableView& table_;
    const Colour usualColour_ = table_.cellTemplate()->find<Text>("task_cell_conent")->style().colour;
    std::vector<Line> lines_;
    int pPitchId_ = -1;
    bool standsIn_ = false; // the chosen one, for one that has ended
};

const Provides taskView(openTaskView, [] { openOnce<TaskView>(); });

Hint taskHint()
{
    int claimable = 0, running = 0;
    for (const auto& [id, task] : session().user.get<TasksPart>().taskList) {
        claimable += task.progress == Progress::completeAble;
        running += task.progress < Progress::completeAble;
    }
    return claimable > 0 ? Hint::number(claimable) : Hint::quiet(running);
}

constexpr std::string_view GLOW = "ArmatureNode_task";
constexpr float GLOW_SCALE = 1.3f;
constexpr unsigned SCENES = EVERYWHERE & ~(ON_CROSS_MAP | ON_OCEAN);

bool rewardWaits()
{
    return taskHint().kind == Hint::Number;
}

void addGlow(Node& button)
{
    Node& glow = button.add(createAnimation("NewActivityBtn2", playButtonActivity));
    glow.setName(GLOW);
    glow.setZOrder(-1); // on the pale ring itself it would not be seen
    glow.setScale(GLOW_SCALE);
    glow.setPosition(button.bounds().centre());
    glow.setVisible(rewardWaits());
}

class TaskGlow : public DisplayPart
{
public:
    explicit TaskGlow(Display& display) : DisplayPart(display)
    {
        keepFresh([this] {
            if (Node* const glow = this->display().find(GLOW))
                glow->setVisible(rewardWaits());
        });
    }
};
const OnDisplay<TaskGlow> taskGlow(SCENES);

const DisplayButtons button({{.name = "taskBtn",
                              .place = DisplayPlace::Menu,
                              .order = 10,
                              .scenes = SCENES,
                              .icon = "quest",
                              .caption = "IMG_CITY_QUEST"_key,
                              .open = [] { openTaskView(); },
                              .made = addGlow}});
const DisplayHints badge({{"taskBtn", taskHint}});

} // namespace
} // namespace tasks
