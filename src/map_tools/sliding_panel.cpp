#include "map_tools/sliding_panel.hpp"

#include "display/display.hpp"
#include "world/world_view.hpp"

namespace map_tools {

static constexpr Seconds SLIDE = 0.2s;

SlidingPanel::SlidingPanel(std::string_view layout, Vec2 away) : Screen(layout), away_(away)
{
    onClick("Button_close", [this] { MoveOut(); });
    on<MapTouched>([this](const MapTouched&) { MoveOut(); });
    on<DisplayTapped>([this](const DisplayTapped&) { MoveOut(); });
}

void SlidingPanel::onEnter()
{
    Screen::onEnter();
    setPosition(position() + away_);
    run(act::moveBy(SLIDE, -away_));
}

void SlidingPanel::MoveOut()
{
    if (std::exchange(leaving_, true))
        return;
    lock(SLIDE);
    run(act::sequence(act::moveBy(SLIDE, away_), act::call([this] { close(); })));
}

} // namespace map_tools
