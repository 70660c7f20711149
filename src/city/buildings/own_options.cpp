// The buildings' own options: a higher level, and an end to waiting.
#include "data/texts.hpp"
#include "game/building_options.hpp"
#include "game/open/buildings.hpp"
#include "kit/dialogs.hpp"
#include "model/city.hpp"
#include "net/msg/city.hpp"

namespace {

void finishForDiamonds(PlotId plot)
{
    confirmDiamonds(getImmeCost(workAt(plot)),
                    [plot] { session().send(msg::buildQuickGem(int(plot.number()))); });
}

const BuildingOptions options({
    {.id = "upgrade",
     .icon = "icon/upgrade",
     .caption = "IMG_BUILDMENU_UPGRADE"_key,
     .open = [](PlotId plot) { openUpgrade(plot); }},
    {.id = "faster",
     .icon = "icon/option-finish",
     .caption = "IMG_BUILDMENU_SPEEDUP"_key,
     .open = finishForDiamonds,
     .price = [](PlotId plot) { return getImmeCost(workAt(plot)); }},
});

} // namespace
