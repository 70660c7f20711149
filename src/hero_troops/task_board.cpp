// What a city-state has for heroes to do.
#include "data/item_amounts.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "engine/ui/lists.hpp"
#include "game/cell_actions.hpp"
#include "game/map_pictures.hpp"
#include "game/rewards.hpp"
#include "game/row_names.hpp"
#include "hero_troops/pieces.hpp"
#include "kit/pieces.hpp"
#include "net/msg/heroes.hpp"
#include "world/world_view.hpp"

namespace hero_troops {
namespace {

struct Quality
{
    std::string_view name;
    std::string_view colour;
    std::string_view tile;
};
constexpr Quality QUALITIES[]{{"PVETASKVIEW_PUTONG"_key, "good", "tile-green"},
                              {"PVETASKVIEW_JINLIANG"_key, "ours", "tile-plain"},
                              {"PVETASKVIEW_SHISHI"_key, "bad", "tile-red"},
                              {"PVETASKVIEW_CHUANSHUO"_key, "warn", "tile-orange"}};

const Json& pveTaskList()
{
    return session().user.get<HeroTasksPart>().pveTaskList;
}

void goToPlace(Tile place)
{
    WorldMapView& map = *pWorldMap();
    map.lookMapAt(place, GLIDE,
                  [&map, place] { map.after(GLIDE, [&map, place] { map.doClickEvent(place); }); });
    map.showPositionMark(place);
}

class PveTaskView : public Screen
{
public:
    explicit PveTaskView(Tile cityState) : Screen("pveTaskView", {.popIn = "bg_frame"}), cityState_(cityState)
    {
        onClick("Button_accept", [this] { act(); });
        onClick("Button_fresh", [this] { refresh(); });
        the<TableView>("Panel_taskList").onTap([this](int index) { select(std::size_t(index)); });
        for (const MsgCode code : {MsgCode::SERVANT_TASK_LIST, MsgCode::SERVANT_REFLASH_TASK,
                                   MsgCode::SERVANT_GIVEUP_TASK, MsgCode::SERVANT_GETREWARDS_TASK})
            on(code, [this](const Content&) { setData(); });
        onNewDay([this] { send(msg::servantTaskList(cityState_)); });
        on(MsgCode::SERVANT_UPDATE_TASK, [this](const Content&) {
            select(pitch_);
            if (!ownTask())
                send(msg::servantTaskList(cityState_)); // it may have run out
        });
        on(MsgCode::SERVANT_GET_TASK, [this](const Content& c) {
            goToPlace(readTile(c));
            close();
        });
        setData();
    }

private:
    // The lord's task, if it is this one and he has it from here.
    [[nodiscard]] const PveTaskData* takenAs(const HeroTaskRow& row) const
    {
        const PveTaskData* const task = ownTask();
        return task && task->id == row.id && task->cityState == cityState_ ? task : nullptr;
    }

    void setData()
    {
        rows_.clear();
        for (const Json& id : pveTaskList()["pveTask"])
            if (const HeroTaskRow* const row = session().config.find(HeroTaskId(id.toInt()));
                row && !takenAs(*row))
                rows_.push_back(row);
        std::ranges::stable_sort(rows_, std::greater(), &HeroTaskRow::quality);
        if (ownTask() && ownTask()->cityState == cityState_)
            rows_.insert(rows_.begin(), &session().config[ownTask()->id]);
        select(0);
        the<TableView>("Panel_taskList").scrollToStart();

        const std::int64_t freeNum = pveTaskList()["freeNum"].toInt();
        setShown("Text_freshCountDown", freeNum > 0);
        setText("Text_freshCountDown", tr("LABEL_AND_VALUE", tr("PVETASKVIEW_FREETIMES"), freeNum));
        setShown("no_dimond", freeNum <= 0 && pveTaskList().has("cost"));
        setText("no_dimond_text", pveTaskList()["cost"].toInt());
    }

    void select(std::size_t index)
    {
        pitch_ = index;
        the<TableView>("Panel_taskList").show(int(rows_.size()), [this](Node& cell, int at) {
            setTaskCellData(Form(cell), *rows_[std::size_t(at)], std::size_t(at) == pitch_);
        });
        setShown("Image_InfoBg", !rows_.empty());
        setShown("Text_noOffer", rows_.empty());
        if (!rows_.empty())
            taskInfor(*rows_[pitch_]);
    }

    void setTaskCellData(const Form& cell, const HeroTaskRow& row, bool isSelected) const
    {
        const Quality& quality = QUALITIES[std::clamp<int>(row.quality, 1, std::size(QUALITIES)) - 1];
        const PveTaskData* const task = takenAs(row);
        cell.the("Image_bgcolor").setLook(quality.tile);
        cell.setShown("task_cell_bg_pitch", isSelected);
        cell.setPicture("Image_icon", getHeroTaskIcon(session().config[row.buildId]));
        cell.setText("task_cell_conent", row.name);
        cell.the<Text>("task_cell_conent").setColourName(row.titleColor);
        cell.setText("Text_level", tr("PVETASKVIEW_ADVANCELEVEL", shortNumber(row.sugForce)));
        cell.setText("Text_qual", tr(quality.name));
        cell.the<Text>("Text_qual").setColourName(quality.colour);
        cell.setShown("Text_qual", !task);
        cell.setShown("Panel_taken", task);
        cell.setText("Text_2",
                     task && task->state ? tr("PVEEXPLOREVIEW_TASKOVER") : tr("PVEEXPLOREVIEW_TASKBEGIN"));
    }

    void taskInfor(const HeroTaskRow& row)
    {
        const PveTaskData* const task = takenAs(row);
        setPicture("Image_place", getHeroTaskIcon(session().config[row.buildId]));
        setText("Text_taskTitle", row.name);
        setText("Text_taskDesc", row.desc);
        showGoals(the("Text_taskGoals"), row, task ? &task->list : nullptr);
        showRewardStrip(the("Node_Goods"), row.rewards);
        setShown("Button_accept", task || !ownTask());
        the<Button>("Button_accept").setLook(task && !task->state ? "red" : "gold"); // it asks nothing
        setText("Button_accept", !task         ? tr("PVETASKVIEW_GETTASK")
                                 : task->state ? tr("PVETASKVIEW_GETTASKREWARDS")
                                               : tr("PVETASKVIEW_GIVEUPTASK"));
    }

    void act()
    {
        const HeroTaskRow& row = *rows_[pitch_];
        if (const PveTaskData* const task = takenAs(row))
            return send(task->state ? msg::servantGetRewardsTask(cityState_) : msg::servantGiveTask(),
                        {.waits = true, .rests = true});
        const auto accept = [this, id = row.id] { send(msg::servantGetTask(id, cityState_)); };
        if (powerOf(companyOf()) < row.sugForce)
            confirm(tr("PVETASKVIEW_TIPS_POWER_LOW"), accept);
        else
            accept();
    }

    void refresh()
    {
        const auto isFree = [] { return pveTaskList()["freeNum"].toInt() > 0; };
        const auto request = [this] { send(msg::servantReflashTask(cityState_), {.rests = true}); };
        if (isFree())
            request();
        else if (pveTaskList().has("cost"))
            confirmDiamonds(pveTaskList()["cost"].toInt(), request,
                            [isFree] { return !isFree(); }); // midnight brings other tasks
    }

    const Tile cityState_;
    std::vector<const HeroTaskRow*> rows_;
    std::size_t pitch_ = 0;
};

// The place of the lord's task stands on the map.
class HeroTasks : public MapFeature
{
public:
    explicit HeroTasks(WorldMapView& view) : MapFeature(view)
    {
        on(MsgCode::SERVANT_GETREWARDS_TASK,
           [](const Content& c) { playPackMoveToBackAni(readItemAmounts(c["rewards"])); });
        keepFresh([this] { initHeroTaskSet(); });
        session().send(msg::servantUpdateTask());
    }

private:
    // A block of the map knows nothing of the place, and may have put something else there.
    void initHeroTaskSet()
    {
        MapState& map = world().state();
        const std::optional<Tile> wanted = ownTask() ? std::optional(ownTask()->place) : std::nullopt;
        const MapCellData* const cell = wanted ? getMapCellData(map, *wanted) : nullptr;
        if (wanted == placed_ && (!wanted || (cell && cell->pointType == POINT_HERO_TASK_SET)))
            return;
        placed_ = wanted;
        removeHeroTaskSet(map);
        if (wanted)
            placeHeroTaskSet(map, *wanted, session().config[ownTask()->id].buildId.number());
        session().changed();
    }

    std::optional<Tile> placed_;
};
const OnMap<HeroTasks> tasks(ON_WORLD_MAP);

const CellActions button({{.button = CellButton::Task, .run = [](Tile tile) {
                               if (const std::optional<Tile> centre = getUnionCityData(gameMap(), tile))
                                   openTaskBoard(*centre);
                           }}});
const NamesRows names(CfgType::PVE_TASK, nameIn<HeroTaskRow>);

} // namespace

void openTaskBoard(Tile cityState)
{
    askInScene(msg::servantTaskList(cityState),
               [](const Content& c) { openOnce<PveTaskView>(readTile(c["cx"], c["cy"])); });
}

} // namespace hero_troops
