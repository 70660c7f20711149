// Where the lord's tasks about the city are done.
#include "city/buildings/harvest.hpp"
#include "city/city_view.hpp"
#include "data/config/tasks.hpp"
#include "data/texts.hpp"
#include "engine/base/text.hpp"
#include "game/open/buildings.hpp"
#include "game/open/tasks.hpp"
#include "kit/tips.hpp"

namespace {

void lookAtPlot(PlotId plot)
{
    if (const CityPlot* const place = cityMap().plot(plot))
        mainCity()->lookAt(place->middle());
}

// A building with something to collect, or else any that yields something.
void goToHarvest()
{
    const Harvest& harvest = *mainCity()->feature<Harvest>();
    PlotId found;
    for (const auto& [plot, building] : session().user.city.building)
        if (yields(session().config[building.defid]) && (!found || !harvest.offerAt(plot).empty()))
            found = plot;
    lookAtPlot(found);
}

void goToGrove()
{
    const auto& groves = session().user.city.cityRandResource;
    if (groves.empty())
        return showTips(tr("USE_COLLECTION"));
    lookAtPlot(groves.begin()->first);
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
        openBuildShop(parts[0], 0);
    else if (kind == "upBuilding" && parts.size() > 1)
        goToKind({.type = parts[0],
                  .choice = BuildingWanted::Choice::ToRaise,
                  .level = int(parseInt(parts[1]).value_or(0))});
    else if (kind == "gather")
        goToHarvest();
    else if (kind == "collect")
        goToGrove();
});

} // namespace
