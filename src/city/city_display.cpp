#include "city/city_display.hpp"

#include "data/config/lord.hpp"
#include "data/texts.hpp"
#include "game/open/tasks.hpp"
#include "kit/number_text.hpp"
#include "model/city.hpp"
#include "net/msg/account.hpp"

#include <algorithm>
#include <tuple>
#include <utility>

namespace {

using Progress = TaskData::Progress;

// From 0 to 100, on the way to the next level; at the highest one, of what that itself has taken.
float experience(const LordPart& lord, const Config& config)
{
    const auto& levels = config.all<LevelRow>();
    const LevelRow* const next = levels.find(lord.lv + 1);
    const LevelRow* const goal = next ? next : levels.find(lord.lv);
    return goal && goal->exp > 0 ? 100 * float(lord.exp) / float(goal->exp) : 0;
}

} // namespace

const TaskData* curTaskData(const Player& user, const Config& config)
{
    const auto rank = [&](const TaskData& task) {
        const TaskRow& row = config[task.defid];
        return std::tuple(task.progress != Progress::completeAble, row.type, row.sort);
    };
    const TaskData* first = nullptr;
    for (const auto& [id, task] : user.get<TasksPart>().taskList) {
        const int type = config[task.defid].type;
        const bool known = type == 1 || type == 2 || task.progress == Progress::completeAble;
        if (known && task.progress != Progress::completed && (!first || rank(task) < rank(*first)))
            first = &task;
    }
    return first;
}

CityDisplay::CityDisplay(Size window)
    : Node("display"), Form(static_cast<Node&>(*this)), layout_(add(loadLayout("cityScene")))
{
    setSize(window);
    addButtons(DisplayPlace::World, "Node_world", "Template_world");
    setShown("Node_world", !displayButtons(DisplayPlace::World).empty());
    addButtons(DisplayPlace::Menu, "Node_menu", "Template_button");
    addButtons(DisplayPlace::Events, "Node_buttons", "Template_button");
    bindLayout();
    the<Text>("Text_chat").setMaxLines(1);
    onClick("Button_mainTaskTips", [this] { tapTask(); });
    on(MsgCode::WORLD_CHAT_INFO, [this](const Content& c) { addChatLine("CHATVIEW_WORLD_CHAT"_key, c); });
    on(MsgCode::FAMLIY_CHAT_INFO, [this](const Content& c) { addChatLine("USE_ALLIANCE"_key, c); });
    keepFresh([this] { refresh(); });
}

void CityDisplay::refresh()
{
    showLord();
    showWealth();
    showQueue("Button_buildingQueueFirst", BQ_BUILDING_QUEUE_FIRST);
    showQueue("Button_buildingQueueSecond", BQ_BUILDING_QUEUE_SECOND);
    showTask();
    showButtons();
}

// --- The lord and what he has ---

void CityDisplay::showLord()
{
    const Player& user = session().user;
    setText("uname", user.lord.name);
    setText("ulevel", concat(user.lord.lv));
    setText("grade", numberText(user.lord.grade));
    the<Bar>("LoadingBar_experience").setPercent(experience(user.lord, session().config));
    setText("vip", concat(user.vip.vip));
    the<Image>("icon_vip").setGrey(user.vip.vipTime.over(session().device.clock));
    const BuildIngData* const center = user.city.centerBuild(session().config);
    const int era = center ? session().config[center->defid].era : 0;
    setPicture("age_icon", numbered("lingzhu_icon_", era + 1));
}

void CityDisplay::showWealth()
{
    const WealthPart& wealth = session().user.wealth;
    setText("food", shortNumber(wealth.stock.food));
    setText("lumber", shortNumber(wealth.stock.wood));
    setText("stone", shortNumber(wealth.stock.stone));
    setText("gold", shortNumber(wealth.stock.gold));
    setText("diamond", numberText(wealth.diamond));
    setText("farmer", concat(wealth.idlefarmer(), '/', wealth.maxfarmer));
    the<Text>("farmer").setColourName(wealth.idlefarmer() > 0 ? "cream" : "bad");
}

void CityDisplay::ResUIAction(std::string_view resource)
{
    the<Node>(concat("icon_", resource)).run(act::sequence(act::scaleTo(1s, 1.5f), act::scaleTo(1s, 1)), 1);
}

void CityDisplay::showBottom(bool shown)
{
    setShown("Panel_20", shown);
}

// --- What is under way ---

void CityDisplay::showQueue(std::string_view name, int number)
{
    const CityPart& city = session().user.city;
    const Clock& clock = session().device.clock;
    const auto queue = city.buildingQueue.find(number);
    const bool hired = queue != city.buildingQueue.end() && queue->second.hired(clock);
    setPicture(concat(name, "/Image_icon"), hired ? "icon/build" : "icon/lock");

    const BuildingWork work = hired && queue->second.buildId ? workAt(queue->second.buildId) : BuildingWork();
    for (const std::string_view part : {"Text_Time", "Node_Progress"}) {
        const std::string time = concat(name, '/', part);
        setShown(time, work.building());
        if (work.building())
            countDown(time, work.end);
    }
    setText(concat(name, "/Text_free"), tr(hired ? "BUILD_NARMOL"_key : "ARCHDEBRIS_TEXT_LOCKED"_key));
    setShown(concat(name, "/Text_free"), !work.building());
}

void CityDisplay::showTask()
{
    const Config& config = session().config;
    const TaskData* const task = curTaskData(session().user, config);
    setShown("Button_mainTaskTips", task != nullptr);
    if (!task)
        return;
    setText("Text_mainTaskTitle", config[task->defid].name);
    setText("Text_mainTaskGoal", config[task->defid].gole);
    const bool done = task->progress == Progress::completeAble;
    setShown("Image_mainTaskFinishedMark", done);
    if (std::exchange(rewardWaits_, done) == done)
        return;
    auto& strip = the<Button>("Button_mainTaskTips");
    strip.stopActions();
    strip.setScale(1);
    if (done)
        strip.run(act::forever(act::sequence(act::scaleTo(0.5s, 1.05f), act::scaleTo(0.5s, 1))));
}

void CityDisplay::tapTask()
{
    const TaskData* const task = curTaskData(session().user, session().config);
    if (!task)
        return;
    if (task->progress == Progress::completeAble)
        keep(session().send(msg::completedTask(int(task->id)),
                            {.lock = widget("Button_mainTaskTips").lock()}));
    else
        taskJump(task->defid);
}

void CityDisplay::addChatLine(std::string_view channel, const Content& message)
{
    if (message.has("noticeId")) // announcements have words of their own
        return;
    setShown("Panel_chatBoard", true);
    the<Text>("Text_chat")
        .setText(concat('[', tr(channel), "] ", message["name"].textView(), ": ", message["c"].textView()));
}

// --- Buttons ---

void CityDisplay::addButtons(DisplayPlace place, std::string_view holder, std::string_view pattern)
{
    for (const DisplayButton& button : displayButtons(place)) {
        Node& node = the(holder).add(copyOf(the(pattern)));
        node.setName(button.name);
        node.find<Image>("Image_icon")->setPicture(concat("icon/", button.icon));
        node.find<Text>("Text_name")->setText(tr(button.caption));
        onClick(concat(button.name, "/Button_open"), button.open);
        buttons_.push_back({button, &node});
    }
}

void CityDisplay::bindLayout()
{
    setShown("rechargeBtn", false); // unless somebody adds it
    for (const DisplayButton& button : displayButtons(DisplayPlace::Layout)) {
        onClick(button.name, button.open);
        buttons_.push_back({button, &the(button.name)});
    }
}

void CityDisplay::showButtons()
{
    for (const auto& [button, node] : buttons_) {
        node->setVisible(!button.shows || button.shows());
        Node* const hint = node->find("Image_hint");
        if (!hint)
            continue;
        const int news = button.news ? button.news() : 0;
        hint->setVisible(news != 0);
        hint->find<Text>("Text_dot")->setText(news > 0 ? concat(std::min(news, 99)) : "");
    }
}
