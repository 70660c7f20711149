#include "city/buildings/staff_signs.hpp"

#include "city/buildings/harvest.hpp"
#include "city/buildings/on_plot.hpp"
#include "game/open/workers.hpp"
#include "kit/form.hpp"
#include "kit/motion.hpp"
#include "model/city.hpp"

using enum BuildingState;

void bindStaffSigns(const Form& signs, PlotId plot)
{
    for (const std::string_view name : {"optBtn", "gatherStopIcon"})
        signs.onClick(name, [plot] { openWorkersOf(plot); });
}

void showStaffSigns(const Form& signs, PlotId plot)
{
    const BuildingState state = workAt(plot).state;
    const bool idle = state == BUILDINGSTATE_NORMAL;
    const bool produces = state == BUILDINGSTATE_WORK_TRAIN || state == BUILDINGSTATE_WORK_PRODUCE;
    const bool stopped = isInStopState(plot);
    const bool barren = stopped && idle && yields(*buildingAt(plot));
    const bool wantsMore = !idle && session().user.wealth.idlefarmer() > 0 && staffAt(plot).hasRoom();
    const bool calls = (stopped || wantsMore) && !barren && !signs.the<Node>("Button_help").visible();

    signs.setShown("processStopIcon", stopped && !idle && !produces);
    signs.setShown("productStopIcon", stopped && produces);
    signs.setShown("gatherStopIcon", barren);
    signs.setShown("optBtn", calls);
    signs.setShown("kindStopIcon", stopped);
    if (calls || barren)
        nod(signs.the<Node>(barren ? "gatherStopIcon" : "optBtn"));
}
