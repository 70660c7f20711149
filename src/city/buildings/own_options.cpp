// The buildings' own options: a higher level, and an end to waiting.
#include "city/buildings/option_bar.hpp"
#include "city/city_view.hpp"
#include "data/texts.hpp"
#include "game/building_options.hpp"
#include "game/open/buildings.hpp"
#include "kit/dialogs.hpp"
#include "model/city.hpp"
#include "net/msg/city.hpp"

namespace {

void finishForDiamonds(PlotId plot)
{
    confirmDiamonds(getImmeCost(workAt(plot)), [plot] {
        if (CityView* const city = mainCity())
            city->feature<OptionBar>()->clearnButton();
        session().send(msg::buildQuickGem(plot));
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
     .open = finishForDiamonds,
     .price = [](PlotId plot) { return getImmeCost(workAt(plot)); }},
});

} // namespace
