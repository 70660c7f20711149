#include "city/custom_button.hpp"

#include "city/building_pictures.hpp"
#include "city/buildings/on_plot.hpp"
#include "city/buildings/option_bar.hpp"
#include "city/buildings/top_badge.hpp"
#include "city/city_view.hpp"
#include "kit/form.hpp"
#include "kit/motion.hpp"
#include "model/city.hpp"

void showCustomBtnAction(PlotId plot, std::string_view picture, std::function<void()> tapped)
{
    Node* const signs = buildingSigns(plot);
    if (!signs || workAt(plot).state != BuildingState::BUILDINGSTATE_NORMAL || isInStopState(plot) ||
        topBadgeAt(plot) != TopBadge::None)
        return hideCustomBtnAction(plot);
    const Form form(*signs);
    form.setShown("customBtn", true);
    form.setPicture("customBtnIcon", picture);
    form.onClick("customBtn", [then = std::move(tapped)] {
        mainCity()->feature<OptionBar>().clearnButton();
        then();
    });
    nod(form.the("customBtn"));
}

void hideCustomBtnAction(PlotId plot)
{
    if (Node* const signs = buildingSigns(plot))
        Form(*signs).setShown("customBtn", false);
}
