// The day's tasks, below the way of chests that doing them opens.
#include "data/item_amounts.hpp"
#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "display/glow.hpp"
#include "display/unasked.hpp"
#include "game/open/tasks.hpp"
#include "game/rewards.hpp"
#include "kit/milestone_bar.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "kit/tier_list.hpp"
#include "net/msg/account.hpp"
#include "tasks/task_look.hpp"

#include <algorithm>

namespace tasks {
namespace {

using Progress = TaskData::Progress;
using Chest = EveryDayTaskdata::Chest;

const EveryDayTaskdata& day()
{
    return session().user.get<TasksPart>().everyDayTaskdata;
}

std::int64_t completedCount()
{
    return std::ranges::count_if(
        day().list, [](const TaskData& task) { return task.progress >= Progress::completeAble; });
}

ClaimState stateOf(const Chest& chest)
{
    return claimState(completedCount(), chest.num, day().finishList.contains(chest.id));
}

class EveryDayTaskView : public Screen
{
public:
    explicit EveryDayTaskView(const Content&) : Screen("EveryDayTaskView", {.popIn = "fixLayBg"})
    {
        onClick("Panel_boxRewards", [this] { openRewardsPanel({}); });
        for (const MsgCode news : {MsgCode::TASK_LIST, MsgCode::TASK_UPDATE, MsgCode::TASK_COMPLETE})
            on(news, [this](const Content&) { showProgressOfDay(); });
        on(MsgCode::MSG_EVERYDAY_GETREWARDS, [this](const Content& c) {
            getItemAnim(readItemAmounts(c["awards"]));
            showProgressOfDay();
        });
        on(MsgCode::MSG_EVERYDAY_TASKINIT, [this](const Content&) { beginDay(); });
        onNewDay([this] { send(msg::msgeverydaytaskinit()); });
        beginDay();
    }

private:
    void beginDay()
    {
        order_.clear();
        for (std::size_t i = 0; i < day().list.size(); ++i)
            order_.insert(day().list[i].progress == Progress::completeAble ? order_.begin() : order_.end(),
                          i);
        shownChest_.reset();
        showProgressOfDay();
    }

    void showProgressOfDay()
    {
        initBottomTaskPanel();
        initTopTaskPanel();
        openRewardsPanel(shownChest_);
    }

    void initBottomTaskPanel()
    {
        the<ListView>("ListView_1").show(int(order_.size()), [this](Node& row, int index) {
            showTask(row, day().list.at(order_[std::size_t(index)]));
        });
    }

    void showTask(Node& node, const TaskData& task)
    {
        const TaskRow& row = session().config[task.defid];
        const ClaimState state = task.progress == Progress::completeAble ? ClaimState::Claimable
                                 : task.progress == Progress::completed  ? ClaimState::Claimed
                                                                         : ClaimState::BelowTarget;
        const Form cell(node);
        node.setName(concat("Task_", task.defid.number()));
        dynamic_cast<Panel&>(node).setLook(state == ClaimState::Claimable ? "row-gold" : "row");
        cell.setPicture("Image_icon", pictureOf(row));
        cell.setText("Text_23", row.gole);
        showProgress(cell, task);
        showRewardStrip(cell.the("Panel_items"), task.awards);
        showClaim(
            cell.the("Button_8"), state, [this, id = task.defid] { send(msg::completedTask(id.number())); },
            [this, id = task.defid] {
                close();
                taskJump(id);
            });
    }

    void initTopTaskPanel()
    {
        std::vector<Milestone> milestones;
        for (const Chest& chest : day().allList)
            milestones.push_back(
                {.need = chest.num, .rewards = chest.awards, .state = stateOf(chest), .claim = [] {}});
        showMilestones(the("Bar_totalPercent"), completedCount(), milestones);
        // Here every chest shows what is in it, and is claimed there.
        for (std::size_t i = 0; i < milestones.size(); ++i) {
            const Form stretch(the(numbered("Panel_box", int(i) + 1)));
            stretch.setText("Text_points", tr("FORTLAYER_NEWADDDESC13", milestones[i].need));
            stretch.onClick("Image_box", [this, i] { openRewardsPanel(i); });
        }
    }

    void openRewardsPanel(std::optional<std::size_t> index)
    {
        shownChest_ = index;
        setShown("Panel_boxRewards", index.has_value());
        if (!index)
            return;
        const Chest& chest = day().allList.at(*index);
        setText("Text_chest", tr("FORTLAYER_NEWADDDESC13", chest.num));
        showRewardStrip(the("Panel_itemList"), chest.awards);
        showClaim(the("Panel_claim"), stateOf(chest),
                  [this, id = chest.id] { send(msg::msgeverygetrewards(id)); });
        const Node& box = the<Node>(concat("Panel_box", *index + 1, "/Image_box"));
        Node& cursor = the<Node>("Image_boxSelCursor");
        cursor.setPosition({box.convertTo(*cursor.parent(), box.bounds().centre()).x, cursor.position().y});
    }

    std::vector<std::size_t> order_; // of the day's tasks; it stays while the screen is open
    std::optional<std::size_t> shownChest_;
};

void askForTheDay()
{
    if (!openScreen<EveryDayTaskView>())
        askThenOpen<EveryDayTaskView>(msg::msgeverydaytaskinit());
}

const DisplayButtons button({{.name = "EveryDayTask",
                              .place = DisplayPlace::Activities,
                              .order = 30,
                              .scenes = IN_CITY,
                              .icon = "event-task",
                              .caption = "DISPLAY_DAILY"_key,
                              .feature = OpenButtonID_EverydayTaskBtn,
                              .open = askForTheDay,
                              .made = addGlow}});

const OpensUnasked unasked(MsgCode::MSG_EVERYDAY_TASKINIT, IN_CITY,
                           [](const Content& day) { openOnce<EveryDayTaskView>(day); });

} // namespace
} // namespace tasks
