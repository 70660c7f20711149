// The buildings' own options: a higher level, and an end to waiting.
#include "city/buildings/option_bar.hpp"
#include "city/city_view.hpp"
#include "data/texts.hpp"
#include "game/building_options.hpp"
#include "game/open/buildings.hpp"
#include "kit/work_price.hpp"
#include "model/city.hpp"

namespace {

void finish(PlotId plot)
{
    finishForDiamonds(plot, [] {
        if (CityView* const city = mainCity())
            city->feature<OptionBar>().clearnButton();
    });
}

const BuildingOptions options({
    {.id = BTN_UPGRADE,
     .icon = "icon/upgrade",
     .caption = "IMG_BUILDMENU_UPGRADE"_key,
     .open = [](PlotId plot) { openUpgrade(plot); }},
    {.id = BTN_FASTER,
     .icon = "icon/option-finish",
     .caption = "IMG_BUILDMENU_SPEEDUP"_key,
     .open = finish,
     .price = [](PlotId plot) { return getImmeCost(workAt(plot)); }},
});

} // namespace
