#include "guide/steps.hpp"

#include "city/building_pictures.hpp"
#include "city/city_map.hpp"
#include "city/city_view.hpp"
#include "data/player/tasks.hpp"
#include "display/display.hpp"
#include "engine/scene/stage.hpp"
#include "kit/screen.hpp"
#include "model/city.hpp"
#include "world/world_view.hpp"

namespace guide {
namespace {

constexpr int MAIN_TASK = 1;

const auto& taskList()
{
    return session().user.get<TasksPart>().taskList;
}

Condition isBeingBuilt(std::string_view type)
{
    return [type] { return workAt(siteOf(type)).building(); };
}

} // namespace

// Between the message that ends one task and the one that brings the next, neither is in the list.
Condition isPast(TaskId task)
{
    return [task] {
        const Config& config = session().config;
        return std::ranges::any_of(taskList(), [&](const auto& entry) {
            const TaskRow& other = config[entry.second.defid];
            return other.type == MAIN_TASK && other.sort > config[task].sort;
        });
    };
}

Condition isDone(TaskId task)
{
    return either(isPast(task), [task] {
        const auto found = taskList().find(task.number());
        return found != taskList().end() && found->second.progress == TaskData::Progress::completeAble;
    });
}

Condition either(Condition one, Condition other)
{
    return [first = std::move(one), second = std::move(other)] { return first() || second(); };
}

Node* onScene(std::string_view path)
{
    return session().device.stage.scene().find(path);
}

Condition isGone(std::string_view screen)
{
    return [screen] {
        return std::ranges::none_of(openScreens(),
                                    [&](const Screen* open) { return open->name() == screen; });
    };
}

PlotId siteOf(std::string_view type)
{
    const Session& now = session();
    for (const auto& [plot, job] : now.user.city.buildingDateLine)
        if (now.config[job.defid].type == type)
            return plot;
    for (const auto& [plot, building] : now.user.city.building)
        if (now.config[building.defid].type == type)
            return plot;
    return {};
}

std::function<void()> cameraTo(std::string_view type)
{
    return [type] {
        if (const CityPlot* const plot = cityMap().plot(siteOf(type)))
            mainCity()->lookAt(plot->middle());
    };
}

void closeOptions()
{
    session().signals.raise(DisplayTapped{});
}

void clearScene()
{
    for (Screen* const screen : openScreens())
        if (screen->layer() < MESSAGE_ORDER)
            screen->close();
    closeOptions();
}

Target named(std::string path)
{
    return [name = std::move(path)](Node*) { return onScene(name); };
}

Node* handed(Node* widget)
{
    return widget;
}

Target inHanded(std::string_view name)
{
    return [name](Node* widget) { return widget ? widget->find(name) : nullptr; };
}

Node* handedAndConfirmed(Node* widget)
{
    const std::vector<Screen*> screens = openScreens();
    const bool asks = widget && !screens.empty() && screens.back()->layer() == MESSAGE_ORDER;
    return asks ? screens.back()->find("btn_ok") : widget;
}

Target signOf(std::string_view type, std::string_view sign)
{
    return [type, sign](Node*) {
        const Node* const signs = buildingSigns(siteOf(type));
        return signs ? signs->find(sign) : nullptr;
    };
}

Node* firstReport(Node*)
{
    auto* const reports = dynamic_cast<TableView*>(onScene("Table_reports"));
    return reports && reports->count() > 0 ? reports->cellAt(0) : nullptr;
}

Step talk(std::string name, int dialog, Condition passed, Where where)
{
    return {.name = std::move(name),
            .where = where,
            .begins = true,
            .dialog = dialog,
            .passed = std::move(passed)};
}

Step saved(Step step)
{
    step.saved = true;
    return step;
}

Step clickBuilding(std::string name, std::string_view type, Condition passed)
{
    return {.name = std::move(name),
            .target = [type](Node*) { return buildingPicture(siteOf(type)); },
            .enter = closeOptions,
            .reveal = cameraTo(type),
            .until = GuideEvent::OptionBarFilled,
            .passed = std::move(passed)};
}

Step clickOption(std::string name, OptionId option, GuideEvent opens, Condition passed)
{
    return {.name = std::move(name),
            .target = named(concat("menus/", std::string_view(option), "/Button_open")),
            .until = opens,
            .passed = std::move(passed)};
}

Step freeFinish(std::string name, std::string_view type, TaskId task)
{
    return {.name = std::move(name),
            .target = signOf(type, "Button_help"),
            .enter = clearScene,
            .reveal = cameraTo(type),
            .passed = isDone(task),
            .saved = true,
            .savesAhead = true};
}

std::vector<Step> construction(std::string shopStep, std::string_view name, std::string_view type,
                               TaskId task)
{
    const Condition begun = either(isDone(task), isBeingBuilt(type));
    return {{.name = std::move(shopStep),
             .target = named("Button_mainTaskTips"),
             .until = GuideEvent::BuildShopOpened,
             .passed = begun},
            {.name = concat("Choose", name),
             .target = named(concat("offer_", type, "/needBtn")),
             .until = GuideEvent::BuildScreenOpened,
             .passed = begun},
            {.name = concat("Build", name), .target = handed, .passed = begun, .savesAhead = true},
            freeFinish(concat("Free", name), type, task)};
}

std::vector<Step> centreUpgrade(TaskId task)
{
    const Condition begun = either(isDone(task), isBeingBuilt(BUILDING_TYPE_CENTER));
    return {clickBuilding("ClickCenter", BUILDING_TYPE_CENTER, begun),
            clickOption("ClickUpgradeOpt", BTN_UPGRADE, GuideEvent::BuildScreenOpened, begun),
            {.name = "ChooseUpgradeButton", .target = handed, .passed = begun}};
}

Step chooseLand(std::string name, Where where, std::optional<Tile> (*tile)())
{
    const auto cursor = [tile](Node*) {
        const std::optional<Tile> place = tile();
        return place ? &pWorldMap()->setLinkWithPos(*place) : nullptr;
    };
    const auto look = [tile] {
        if (const std::optional<Tile> place = tile())
            pWorldMap()->lookMapAt(*place, 0.4s);
    };
    return {.name = std::move(name),
            .where = where,
            .target = cursor,
            .tile = tile,
            .reveal = look,
            .until = GuideEvent::CellMenuShown};
}

Step clickBattle(std::string name, Where where)
{
    return {.name = std::move(name),
            .where = where,
            .target = inHanded("Button_Battle"),
            .until = GuideEvent::MarchArmyFilled};
}

std::vector<Step> joined(std::initializer_list<std::vector<Step>> runs)
{
    std::vector<Step> steps;
    for (const std::vector<Step>& run : runs)
        steps.insert(steps.end(), run.begin(), run.end());
    return steps;
}

} // namespace guide
