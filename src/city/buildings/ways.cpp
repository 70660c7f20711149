// The ways of tasks and screens to a building of some kind.
#include "city/buildings/buildings.hpp"
#include "city/city_view.hpp"
#include "game/open/buildings.hpp"
#include "model/city.hpp"

#include <algorithm>

namespace {

using Choice = BuildingWanted::Choice;

struct Candidate
{
    PlotId plot;
    int level;   // that it has, or that is being built
    bool atWork; // of builders
};

std::vector<Candidate> candidates(std::string_view type)
{
    const CityPart& city = session().user.city;
    std::vector<Candidate> found;
    const auto consider = [&](PlotId plot, BuildingId building, bool atWork) {
        if (const BuildingRow& row = session().config[building]; row.type == type)
            found.push_back({plot, row.level, atWork});
    };
    for (const auto& [plot, building] : city.building)
        if (!city.buildingDateLine.contains(plot))
            consider(plot, building.defid, false);
    for (const auto& [plot, job] : city.buildingDateLine)
        consider(plot, job.defid, true);
    return found;
}

// None if the shop has to help.
PlotId choose(const BuildingWanted& wanted)
{
    std::vector<Candidate> all = candidates(wanted.type);
    if (wanted.choice == Choice::ToRaise) {
        // The nearest to that level. One on its way there will do, if there is no other: those come last.
        std::ranges::stable_sort(all, std::greater(),
                                 [](const Candidate& c) { return std::pair(!c.atWork, c.level); });
        const auto low = std::ranges::find_if(all, [&](const Candidate& c) {
            return c.atWork ? c.level <= wanted.level : c.level < wanted.level;
        });
        return low == all.end() ? PlotId() : low->plot;
    }
    const auto place = wanted.choice == Choice::Lowest ? std::ranges::min_element(all, {}, &Candidate::level)
                                                       : std::ranges::max_element(all, {}, &Candidate::level);
    return place == all.end() ? PlotId() : place->plot;
}

void present(PlotId plot, const std::function<void(PlotId)>& then)
{
    if (workAt(plot).state != BuildingState::BUILDINGSTATE_NORMAL)
        return mainCity()->feature<Buildings>().offer(plot);
    mainCity()->lookAt(cityMap().plot(plot)->middle(), [plot, then](Arrival arrival) {
        if (arrival != Arrival::Arrived)
            return;
        if (then)
            then(plot);
        else if (buildingAt(plot)->nextlvid)
            openUpgrade(plot);
    });
}

const Provides kinds(goToKind, [](const BuildingWanted& wanted) {
    if (!mainCity())
        return;
    const PlotId plot = choose(wanted);
    if (plot && cityMap().plot(plot))
        present(plot, wanted.then);
    else
        openBuildShop(wanted.type, 0);
});

const Provides plots(jumpTypeByTarget, [](PlotId plot, const std::function<void(PlotId)>& then) {
    if (mainCity() && cityMap().plot(plot))
        present(plot, then);
});

const Provides owning(goToOwn, [](std::string_view type, int count) {
    if (std::ssize(candidates(type)) < count)
        openBuildShop(type, 0);
    else
        goToKind({.type = type, .then = [](PlotId) {}});
});

} // namespace
