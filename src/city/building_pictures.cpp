#include "city/building_pictures.hpp"

#include "city/buildings/buildings.hpp"
#include "city/city_view.hpp"

static const OnPlot* shownAt(PlotId plot)
{
    CityView* const city = mainCity();
    return city ? city->feature<Buildings>().ensure(plot) : nullptr;
}

Node* buildingPicture(PlotId plot)
{
    const OnPlot* const shown = shownAt(plot);
    return shown ? &shown->picture() : nullptr;
}

Node* buildingSigns(PlotId plot)
{
    const OnPlot* const shown = shownAt(plot);
    return shown ? &shown->signs() : nullptr;
}
