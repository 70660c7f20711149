/*
 * Shows a part's layout in one of the display's four holder panels and hands back the panel that
 * was added.
 */
#include "display/display.hpp"

DisplayPart::DisplayPart(Display& display) : Form(display), display_(display) {}

Panel& DisplayPart::addTo(Holder holder, std::string_view layout)
{
    // Indexed by Holder, so both must keep the same order.
    static constexpr std::string_view NAMES[]{"Panel_queues", "Panel_corner", "Panel_beneath", "Panel_above"};
    Panel& place = the(NAMES[std::size_t(holder)]);
    place.setVisible(true);
    Panel& added = place.add(loadLayout(layout));
    place.arrange();
    return added;
}
