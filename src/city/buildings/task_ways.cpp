// Where the lord's tasks about harvests and groves are done.
#include "city/buildings/groves.hpp"
#include "city/buildings/harvest.hpp"
#include "city/city_view.hpp"
#include "data/texts.hpp"
#include "game/open/tasks.hpp"
#include "kit/tips.hpp"

namespace {

void lookAtPlot(PlotId plot)
{
    if (const CityPlot* const place = cityMap().plot(plot))
        mainCity()->lookAt(place->middle());
}

// A building with something to collect, then a grove, or else any building that yields something.
const Provides harvests(jumpToResourceTarget, [] {
    const Harvest& harvest = mainCity()->feature<Harvest>();
    PlotId any;
    for (const auto& [plot, building] : session().user.city.building) {
        if (!harvest.offerAt(plot).empty())
            return lookAtPlot(plot);
        if (yields(session().config[building.defid]))
            any = plot;
    }
    const PlotId grove = loadedGrove(*mainCity());
    lookAtPlot(grove ? grove : any);
});

// One that waits for gatherers.
const Provides groves(jumpToRandomRes, [] {
    for (const auto& [place, grove] : session().user.city.cityRandResource)
        if (grove.work == CityRandResource::Work::Idle)
            return lookAtPlot(place);
    showTips(tr("USE_COLLECTION"));
});

} // namespace
