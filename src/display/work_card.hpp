// A card among the queues that tells of one kind of work: how long it still takes, or that nobody is at it.
#pragma once

#include "data/end_time.hpp"
#include "display/display.hpp"

#include <optional>

class WorkCard : public DisplayPart
{
protected:
    WorkCard(Display& display, std::string_view name, std::function<void()> tapped);

    // Work with too few workers stands still, and says so.
    void show(std::string_view picture, const std::optional<EndTime>& end);
    void hide() { card_.setVisible(false); }

private:
    Panel& card_;
};
