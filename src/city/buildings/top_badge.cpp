#include "city/buildings/top_badge.hpp"

#include "kit/form.hpp"
#include "kit/motion.hpp"
#include "model/alliance.hpp"
#include "model/alliance_help.hpp"
#include "model/city.hpp"

namespace {

using enum BuildingState;

bool mayAskForHelp(PlotId plot, BuildingState state)
{
    const bool canBeHelped = state != BUILDINGSTATE_NORMAL && state != BUILDINGSTATE_WORK_TRAIN &&
                             state != BUILDINGSTATE_WORK_PRODUCE;
    return canBeHelped && hasAlliance() && !hasCalledForHelp(plot) && !isInStopState(plot);
}

bool alliesCallForHelp()
{
    return hasAlliance() && !ownAlliance().familyHelpList.empty();
}

std::string_view pictureOf(TopBadge badge)
{
    switch (badge) {
    case TopBadge::AskForHelp:
        return "icon/help-own";
    case TopBadge::Captive:
        return "icon/captive";
    case TopBadge::HelpAll:
        return "icon/help-all";
    default:
        return "icon/free";
    }
}

} // namespace

TopBadge topBadgeAt(PlotId plot)
{
    const BuildingWork work = workAt(plot);
    if (canFree(work))
        return TopBadge::Free;
    const BuildingRow* const building = buildingAt(plot);
    const bool isCenter = building && building->type == BUILDING_TYPE_CENTER;
    if (isCenter && isCaptured())
        return TopBadge::Captive;
    if (mayAskForHelp(plot, work.state))
        return TopBadge::AskForHelp;
    return isCenter && work.state == BUILDINGSTATE_NORMAL && alliesCallForHelp() ? TopBadge::HelpAll
                                                                                 : TopBadge::None;
}

void showTopBadge(const Form& signs, PlotId plot)
{
    const TopBadge badge = topBadgeAt(plot);
    signs.setShown("Button_help", badge != TopBadge::None);
    if (badge == TopBadge::None)
        return;
    signs.setPicture("Image_badge", pictureOf(badge));
    nod(signs.the("Button_help"));
}
