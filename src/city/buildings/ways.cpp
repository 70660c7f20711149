// The ways of tasks and screens to a building of some kind.
#include "city/city_view.hpp"
#include "game/open/buildings.hpp"
#include "model/city.hpp"

#include <algorithm>

namespace {

using Choice = BuildingWanted::Choice;

struct Candidate
{
    PlotId plot;
    int level;
    bool atWork; // of builders
};

std::vector<Candidate> candidates(std::string_view type)
{
    std::vector<Candidate> found;
    for (const auto& [plot, building] : session().user.city.building)
        if (const BuildingRow& row = session().config[building.defid]; row.type == type)
            found.push_back({plot, row.level, workAt(plot).building()});
    return found;
}

// None if the shop has to help.
PlotId choose(const BuildingWanted& wanted)
{
    std::vector<Candidate> all = candidates(wanted.type);
    if (wanted.choice == Choice::ToRaise) {
        // One whose next level is being built already will do, if there is no other.
        std::erase_if(all, [&](const Candidate& c) { return c.level >= wanted.level; });
        std::ranges::stable_sort(all, {}, &Candidate::atWork);
        return all.empty() ? PlotId() : all.front().plot;
    }
    const auto place = wanted.choice == Choice::Lowest ? std::ranges::min_element(all, {}, &Candidate::level)
                                                       : std::ranges::max_element(all, {}, &Candidate::level);
    return place == all.end() ? PlotId() : place->plot;
}

void present(PlotId plot, const std::function<void(PlotId)>& then)
{
    if (workAt(plot).state != BuildingState::BUILDINGSTATE_NORMAL)
        return goToBuilding(plot);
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

} // namespace
