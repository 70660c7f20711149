// "Go" of a task: finds its way, and changes the scene first where that is needed.
#include "city/city_feature.hpp"
#include "city/city_view.hpp"
#include "data/config/tasks.hpp"
#include "data/player/guide.hpp"
#include "engine/base/log.hpp"
#include "game/clouds.hpp"
#include "game/open/activities.hpp"
#include "game/open/alliance.hpp"
#include "game/open/archaeology.hpp"
#include "game/open/backpack.hpp"
#include "game/open/lord.hpp"
#include "game/open/mail.hpp"
#include "game/open/tasks.hpp"
#include "game/open/world.hpp"
#include "game/scenes.hpp"
#include "model/alliance.hpp"
#include "model/pending_jump.hpp"
#include "net/codes.hpp"
#include "tasks/jumps.hpp"
#include "world/map_feature.hpp"
#include "world/world_view.hpp"

#include <algorithm>

namespace tasks {
namespace {

using enum GameState;

constexpr Seconds IN_CITY_AFTER(0.1), ON_MAP_AFTER(1); // the tutorial comes first

void goToItem(const Goal& goal)
{
    if (const ItemId item(goal.number(0, 0)); item)
        openBackpackAt(item);
    else
        openBackpackView();
}

constexpr Jump ANYWHERE[]{
    {"readReport", [](const Goal&) { openMailReports(); }},
    {"itemUse", goToItem},
    {"joinUnions", [](const Goal&) { openAllianceView(AllianceEntry::ALLIANCELIST); }},
    {"compose", [](const Goal& goal) { goToForgeArchItem(ItemId(goal.number(0, 0))); }},
    {"integralWheel", [](const Goal&) { showPromotionView(ACTIVITY_ID_TURNPLATE); }},
    {"unionHelp", [](const Goal&) { openAllianceHelpView(); }},
    {"changeName", [](const Goal&) { openLordChangeName(NameChange::TYPE_NORMAL, {}); }},
    // These two come to the lord.
    {"pvpDefVic", [](const Goal&) {}},
    {"story", [](const Goal&) {}},
};

const Jump* findJump(std::span<const Jump> jumps, const Goal& goal)
{
    const auto found = std::ranges::find(jumps, goal.kind, &Jump::kind);
    return found == jumps.end() ? nullptr : &*found;
}

void goInCity(const Jump& jump, const std::string& goal)
{
    if (mainCity())
        return jump.go(Goal(goal));
    const GameState state = currentGameState();
    const bool afar = state == GAME_STATE_WORLDMAP_NETBATTLE || state == GAME_STATE_OCEAN;
    if (state != GAME_STATE_WORLDMAP && !(afar && jump.fromAfar))
        return;
    session().part<PendingJump>().goal = goal;
    goCityView();
}

void goInWorld(const Jump& jump, const std::string& goal)
{
    const bool onMap = currentGameState() == GAME_STATE_WORLDMAP && pWorldMap();
    if (!onMap && !mainCity())
        return;
    if (jump.toFort && !hasAlliance())
        return openAllianceView(AllianceEntry::ALLIANCELIST);
    if (onMap)
        return jump.go(Goal(goal));
    session().part<PendingJump>().goal = jump.toFort ? "occupy_fort" : goal;
    goToWorldMap({});
}

void goToGoal(const std::string& text)
{
    const Goal goal(text);
    if (const Jump* const inCity = findJump(cityJumps(), goal))
        goInCity(*inCity, text);
    else if (const Jump* const inWorld = findJump(worldJumps(), goal))
        goInWorld(*inWorld, text);
    else if (const Jump* const anywhere = findJump(ANYWHERE, goal))
        anywhere->go(goal);
    else
        logError("找不到对应的跳转函数: ", text);
}

std::string takeGoal()
{
    return std::exchange(session().part<PendingJump>().goal, {});
}

void replay(const std::string& goal)
{
    if (!goal.empty() && !session().user.get<GuidePart>().isCurrentInGuideState)
        goToGoal(goal);
}

class ArrivalInCity : public CityFeature
{
public:
    explicit ArrivalInCity(CityView& view) : CityFeature(view)
    {
        on<CityOpened>([this](const CityOpened&) { after(IN_CITY_AFTER, [] { replay(takeGoal()); }); });
    }
};
const InCity<ArrivalInCity> arrivalInCity;

class ArrivalOnMap : public MapFeature
{
public:
    explicit ArrivalOnMap(WorldMapView& view) : MapFeature(view)
    {
        on<MapOpened>([this](const MapOpened&) { after(ON_MAP_AFTER, [this] { goOn(settled_); }); });
        on(MsgCode::WORLD_MAP_VIEW, [this](const Content&) { goOn(tilesKnown_); });
        onOtherChoice([this] { goal_.clear(); });
    }

private:
    // At the later of the two, once: until the first block has come, every tile looks free.
    void goOn(bool& reached)
    {
        if (!std::exchange(reached, true) && settled_ && tilesKnown_)
            replay(goal_);
    }

    std::string goal_ = takeGoal();
    bool settled_ = false, tilesKnown_ = false;
};
const OnMap<ArrivalOnMap> arrivalOnMap(ON_WORLD_MAP);

const Provides ofTask(taskJump, [](TaskId id) { goToGoal(session().config[id].comConType); });
const Provides ofGoal(taskContinue, [](const std::string& goal) { goToGoal(goal); });

} // namespace
} // namespace tasks
