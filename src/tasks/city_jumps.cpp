// The ways of tasks within the city.
#include "city/city_map.hpp"
#include "city/city_view.hpp"
#include "data/texts.hpp"
#include "game/open/backpack.hpp"
#include "game/open/buildings.hpp"
#include "game/open/heroes.hpp"
#include "game/open/research.hpp"
#include "game/open/tasks.hpp"
#include "game/open/troops.hpp"
#include "game/open/workers.hpp"
#include "game/option_ids.hpp"
#include "kit/tips.hpp"
#include "model/city.hpp"
#include "model/heroes.hpp"
#include "model/research.hpp"
#include "tasks/jumps.hpp"

#include <algorithm>

namespace tasks {
namespace {

using enum BuildingState;

constexpr std::string_view ANY = "any";
constexpr std::string_view ARMY_BUILDINGS[]{BUILDING_TYPE_BARRACK, BUILDING_TYPE_RANGE, BUILDING_TYPE_HORSE,
                                            BUILDING_TYPE_SIEGE, BUILDING_TYPE_WONDER};
// What a kind of speed-up is good for, in the order in which it is looked for.
constexpr std::pair<std::string_view, BuildingState> SPED_UP[]{
    {"buildtime", BUILDINGSTATE_BUILD},      {"buildtime", BUILDINGSTATE_LEVEUP},
    {"buildtime", BUILDINGSTATE_CHANGE},     {"techtime", BUILDINGSTATE_WORK_STUDY},
    {"traintime", BUILDINGSTATE_WORK_TRAIN}, {"treattime", BUILDINGSTATE_WORK_TREAT},
    {"traptime", BUILDINGSTATE_WORK_PRODUCE}};

PlotId getTargetMoudlesByState(BuildingState state)
{
    const CityPart& city = session().user.city;
    for (const auto& [plot, job] : city.buildingDateLine)
        if (workAt(plot).state == state)
            return plot;
    for (const auto& [plot, building] : city.building)
        if (workAt(plot).state == state)
            return plot;
    return {};
}

void arriveAt(Vec2 place, std::function<void()> then)
{
    mainCity()->lookAt(place, [then = std::move(then)](Arrival arrival) {
        if (arrival == Arrival::Arrived)
            then();
    });
}

void goToLevel(const Goal& goal)
{
    const BuildingRow* const wanted = session().config.find(BuildingId(goal.number(0, 0)));
    if (wanted && std::ranges::none_of(standingBuildings(), [wanted](const BuildingRow* row) {
            return row->type == wanted->type && row->level >= wanted->level;
        }))
        goToKind({.type = wanted->type});
}

void goToAnother(const Goal& goal)
{
    goToKind(
        {.type = goal.word(0), .choice = BuildingWanted::Choice::ToRaise, .level = int(goal.number(1, 1))});
}

// The highest that is idle, or else a busy one. Those without workers can train nothing.
void jumpToAnyArmyBuildingByTypes(const std::function<void(PlotId)>& then)
{
    std::vector<PlotId> plots;
    const auto consider = [&plots](const auto& places) {
        for (const auto& [plot, place] : places)
            if (std::ranges::count(ARMY_BUILDINGS, session().config[place.defid].type) > 0)
                plots.push_back(plot);
    };
    consider(session().user.city.building);
    if (plots.empty()) // the first one may be under construction
        consider(session().user.city.buildingDateLine);
    if (plots.empty())
        return showTips(tr("USE_NOT_BARRACKS"));
    const auto merit = [](PlotId plot) {
        return std::tuple(!isInStopState(plot), workAt(plot).state == BUILDINGSTATE_NORMAL,
                          buildingOrSiteAt(plot)->level);
    };
    jumpTypeByTarget(std::ranges::max(plots, {}, merit), then);
}

// Where nobody works, every order would be refused: there the way is to send somebody.
std::function<void(PlotId)> staffed(const std::function<void(PlotId)>& order)
{
    return [order](PlotId plot) { isInStopState(plot) ? openWorkersOf(plot) : order(plot); };
}

void goToTraining(const Goal& goal)
{
    const auto train = staffed([soldier = goal.soldierFor(session().user.lord.countryId)](PlotId plot) {
        (buildingAt(plot)->type == BUILDING_TYPE_DOCK ? openShipyard : openTraining)(plot, soldier);
    });
    if (goal.word(0) == ANY)
        jumpToAnyArmyBuildingByTypes(train);
    else
        goToKind({.type = goal.word(0), .then = train});
}

// The first on the way there that can be researched now: beyond it the tree is grey.
int firstStepTo(const TechRow& wanted)
{
    const Config& config = session().config;
    for (const auto& [techid, level] : wanted.needtekId)
        if (const TechRow* const needed = findTech(config, techid, level, wanted.countryId);
            needed && levelOf(config, lordsResearch().researched, techid) < level)
            return firstStepTo(*needed);
    return wanted.techid;
}

void goToTechnology(std::string_view type, const TechRow* tech)
{
    if (type == BUILDING_TYPE_TOWER)
        return goToKind({.type = type, .then = [](PlotId) { openConvergeView(); }});
    const int techid = tech ? firstStepTo(*tech) : 0;
    goToKind({.type = type, .then = staffed([techid](PlotId plot) { openResearch(plot, techid); })});
}

void goToTechRow(const Goal& goal)
{
    goToTechnology(goal.word(0),
                   session().config.find(TechId(goal.numberFor(session().user.lord.countryId))));
}

void goToTechLevel(const Goal& goal)
{
    const CountryId country = session().user.lord.countryId;
    const int level = int(goal.number(goal.parts.size() - 1, 1));
    goToTechnology(goal.word(0), findTech(session().config, int(goal.numberFor(country)), level, country));
}

void goToTaxes(const Goal&)
{
    if (const BuildIngData* const centre = session().user.city.centerBuild(session().config))
        showBuildingMenu(centre->index, BTN_TAX);
}

void goToIdleBuilding()
{
    const PlotId ready = getBuildingCanUpgrade();
    jumpTypeByTarget(ready ? ready : getTargetMoudlesByState(BUILDINGSTATE_NORMAL), {});
}

void goToSpeedUp(const Goal& goal)
{
    const bool any = goal.word(0) == ANY;
    for (const auto& [kind, state] : SPED_UP)
        if (const PlotId plot = getTargetMoudlesByState(state);
            cityMap().plot(plot) && (any || kind == goal.word(0)))
            return arriveAt(cityMap().plot(plot)->middle(), [plot] { openSpeedUp(plot); });
    if (any)
        goToIdleBuilding();
}

template<HeroJump JUMP>
void goToHero(const Goal&)
{
    arriveAt(cityMap().point("Button_servant"), [] { openHero({}, JUMP); });
}

// Without the tokens for any hero, the way is to the hall that calls for them.
void goToSummoning(const Goal& goal)
{
    const HeroId wanted(std::max<std::int64_t>(0, goal.number(0, 0)));
    if (const HeroId hero = wanted ? wanted : getServantWhoCanSummon())
        arriveAt(cityMap().point("Button_servant"), [hero] { openHero(hero, HeroJump::SUMMON); });
    else
        goToKind({.type = BUILDING_TYPE_CASTLE, .then = [](PlotId) { openDrawCard(); }});
}

constexpr Jump JUMPS[]{
    {"creBuilding", [](const Goal& goal) { goToOwn(goal.word(0), int(goal.number(1, 1))); }},
    {"upBuilding", [](const Goal& goal) { goToKind({.type = goal.word(0)}); }},
    {.kind = "creOrUpBuilding", .go = goToLevel, .fromAfar = true},
    {"upBuildNum", goToAnother},
    {"gather", [](const Goal&) { jumpToResourceTarget(); }},
    {"farmerAllot", [](const Goal&) { openAllotLayer(); }},
    {"tradeArmy", goToTraining},
    {.kind = "studyTech", .go = goToTechRow, .fromAfar = true},
    {"upTech", goToTechLevel},
    {"help",
     [](const Goal&) { goToKind({.type = BUILDING_TYPE_ABBEY, .then = [](PlotId) { openHealing(); }}); }},
    {"taxation", goToTaxes},
    {"dailyBuilding", [](const Goal&) { goToIdleBuilding(); }},
    {"dailyTech", [](const Goal&) { goToTechnology(BUILDING_TYPE_COLLEGE, nullptr); }},
    {"summon", goToSummoning},
    {"servantLevelUp", goToHero<HeroJump::SERVANTLEVELUP>},
    {"servantStageUp", goToHero<HeroJump::SERVANTSTAGEUP>},
    {"useSpeedUpItem", goToSpeedUp},
    {"collect", [](const Goal&) { jumpToRandomRes(); }},
    {"trade",
     [](const Goal&) {
         goToKind({.type = BUILDING_TYPE_MARKET, .then = [](PlotId) { openUnionCityTradeView(); }});
     }},
};

} // namespace

std::span<const Jump> cityJumps()
{
    return JUMPS;
}

} // namespace tasks
