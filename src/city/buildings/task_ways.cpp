// Where the lord's tasks about the city are done.
#include "city/buildings/groves.hpp"
#include "city/buildings/harvest.hpp"
#include "city/city_view.hpp"
#include "data/config/tasks.hpp"
#include "data/texts.hpp"
#include "engine/base/text.hpp"
#include "game/open/buildings.hpp"
#include "game/open/heroes.hpp"
#include "game/open/tasks.hpp"
#include "game/open/workers.hpp"
#include "kit/tips.hpp"

namespace {

void lookAtPlot(PlotId plot)
{
    if (const CityPlot* const place = cityMap().plot(plot))
        mainCity()->lookAt(place->middle());
}

// A building with something to collect, then a grove, or else any building that yields something.
void goToHarvest()
{
    const Harvest& harvest = *mainCity()->feature<Harvest>();
    PlotId any;
    for (const auto& [plot, building] : session().user.city.building) {
        if (!harvest.offerAt(plot).empty())
            return lookAtPlot(plot);
        if (yields(session().config[building.defid]))
            any = plot;
    }
    const PlotId grove = loadedGrove(*mainCity());
    lookAtPlot(grove ? grove : any);
}

// One that waits for gatherers.
void goToGrove()
{
    for (const auto& [place, grove] : session().user.city.cityRandResource)
        if (grove.work == CityRandResource::Work::Idle)
            return lookAtPlot(place);
    showTips(tr("USE_COLLECTION"));
}

void goToHero(HeroId hero, HeroJump jump)
{
    mainCity()->lookAt(cityMap().point("Button_servant"), [hero, jump](Arrival arrival) {
        if (arrival == Arrival::Arrived)
            openHero(hero, jump);
    });
}

// The goal of a task is "kind:parameter|parameter".
const Provides tasks(taskJump, [](TaskId id) {
    const std::string_view goal = session().config[id].comConType;
    const std::size_t colon = std::min(goal.find(':'), goal.size());
    const std::string_view kind = goal.substr(0, colon);
    const auto parts = split(goal.substr(std::min(colon + 1, goal.size())), '|');
    if (!mainCity())
        return;
    if (kind == "creBuilding" && !parts.empty())
        goToOwn(parts[0], parts.size() > 1 ? int(parseInt(parts[1]).value_or(1)) : 1);
    else if (kind == "upBuilding" && parts.size() > 1)
        goToKind({.type = parts[0],
                  .choice = BuildingWanted::Choice::ToRaise,
                  .level = int(parseInt(parts[1]).value_or(0))});
    else if (kind == "farmerAllot")
        openAllotLayer();
    else if (kind == "gather")
        goToHarvest();
    else if (kind == "collect")
        goToGrove();
    else if (kind == "summon" && !parts.empty())
        goToHero(HeroId(std::max<std::int64_t>(0, parseInt(parts[0]).value_or(0))), HeroJump::SUMMON);
    else if (kind == "servantLevelUp")
        goToHero({}, HeroJump::SERVANTLEVELUP);
    else if (kind == "servantStageUp")
        goToHero({}, HeroJump::SERVANTSTAGEUP);
});

} // namespace
