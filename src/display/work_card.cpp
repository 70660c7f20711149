/*
 * Puts a card of work among the queues and switches it between a countdown, a halted one and the
 * look of being free.
 */
#include "display/work_card.hpp"

WorkCard::WorkCard(Display& display, std::string_view name, std::function<void()> tapped)
    : DisplayPart(display), card_(addTo(Holder::Queues, "hudWork"))
{
    // All cards come from one layout; the name tells them apart.
    card_.setName(std::string(name));
    Display::onTap(card_, std::move(tapped));
}

void WorkCard::show(std::string_view picture, const std::optional<EndTime>& end)
{
    const Form card(card_);
    card_.setVisible(true);
    card.setPicture("Image_kind", picture);
    card.setShown("Image_TimeBoard", end.has_value());
    card.setShown("Panel_free", !end);
    card.setShown("Image_stopped", end && end->halted());
    if (!end)
        return;
    card.countDown("Text_Time", *end);
    card.countDown("Node_Progress", *end);
}
