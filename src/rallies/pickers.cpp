// What stands between a tap on the map and the march that calls a rally or reinforces a city.
#include "data/map/building_type.hpp"
#include "data/texts.hpp"
#include "game/cell_actions.hpp"
#include "game/open/rallies.hpp"
#include "kit/copies.hpp"
#include "kit/fraction.hpp"
#include "kit/tips.hpp"
#include "model/alliance.hpp"
#include "net/msg/marches.hpp"
#include "rallies/rallies.hpp"
#include "world/world_view.hpp"

namespace rallies {
namespace {

constexpr int WAITS[]{5, 15, 30, 60}; // minutes

class ConvergeTime : public Screen
{
public:
    ConvergeTime(Tile target, MarchStatus status, TeamType type)
        : Screen("convergeTime", {.popIn = "bg"}), plan_{.ori = majorCityCrood(),
                                                         .tag = target,
                                                         .status = status,
                                                         .armyType = ARMYTYPEPVP,
                                                         .teamType = type}
    {
        showCopies(the("Node_time"), "convergeTimeButton", std::size(WAITS),
                   [this](Node& node, std::size_t i) {
                       const Form choice(node);
                       choice.setText("Button_time", tr("CN2_116", WAITS[i]));
                       choice.onClick("Button_time", [this, i] { showconverge(WAITS[i]); });
                   });
    }

private:
    void showconverge(int minutes)
    {
        plan_.rally.waitTime = minutes;
        close();
        showExpedLayer(plan_);
    }

    MarchPlan plan_;
};

class ConvergeAid : public Screen
{
public:
    ConvergeAid(Tile city, std::int64_t current, std::int64_t capacity)
        : Screen("Node_convergeAid", {.popIn = "bg"})
    {
        the<Bar>("LoadingBar_army").setPercent(percentOf(current, capacity));
        setText("Text_2", fraction(current, capacity));
        setActive("Button_confirm", capacity > 0);
        onClick("Button_cancel", [this] { close(); });
        onClick("Button_confirm", [this, city, room = capacity - current] {
            close();
            if (room > 0)
                ConvergeStrong(city, TEAM_ARMY_DEFENS, TEAM_TYPE_CITY, {.room = room});
            else
                showTips(tr("CN2_115"));
        });
    }
};

const Provides calling(callRally, [](Tile target, MarchStatus status, TeamType type) {
    if (isCaptured())
        showTips(tr("CN2_135"));
    else if (!hasAlliance())
        showTips(tr("CN2_10182"));
    else
        open<ConvergeTime>(target, status, type);
});

// --- The buttons of a tile ---

void rallyAgainst(Tile tile)
{
    const MapCellData* const cell = getMapCellData(gameMap(), tile);
    if (!cell)
        return;
    const bool isFort = buildingType(cell->pointType) == POINT_FORT;
    const OverLordData* const holder = getOwnerData(gameMap(), *cell);
    const bool hasFreeHolder = holder && !holder->isCaptived();
    if (!isCaptured() && !cell->boss && (hasFreeHolder ? holder->isProtected() : !isFort))
        return showTips(tr(hasFreeHolder ? "CN2_136"_key : "CN2_137"_key));
    callRally(buildingTileOf(gameMap(), tile), TEAM_WAIT,
              isFort       ? TEAM_TYPE_FORT
              : cell->boss ? TEAM_TYPE_LEGION
                           : TEAM_TYPE_CITY);
}

void reinforce(Tile tile)
{
    const MapCellData* const cell = getMapCellData(gameMap(), tile);
    if (const OverLordData* const holder = cell ? getOwnerData(gameMap(), *cell) : nullptr)
        askInScene(msg::worldTeamCityTeam(holder->uid),
                   [city = buildingTileOf(gameMap(), tile)](const Content& c) {
                       showAidCapacity(city, c["nowSolider"].toInt(), c["maxSoliderNum"].toInt());
                   });
}

const CellActions actions({{.button = CellButton::ArchBattle, .run = rallyAgainst},
                           {.button = CellButton::ArchDef, .run = reinforce}});

} // namespace

void showAidCapacity(Tile city, std::int64_t current, std::int64_t capacity)
{
    open<ConvergeAid>(city, current, capacity);
}

} // namespace rallies
