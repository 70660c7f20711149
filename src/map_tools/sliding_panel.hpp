// A panel that slides in over the map from an edge. The map stays in reach: a touch on it sends the panel
// away, as its Button_close does.
#pragma once

#include "kit/screen.hpp"

namespace map_tools {

class SlidingPanel : public Screen
{
protected:
    // `away` leads from its place to where it can't be seen.
    SlidingPanel(std::string_view layout, Vec2 away);
    void onEnter() override;
    void MoveOut();

private:
    const Vec2 away_;
    bool leaving_ = false;
};

} // namespace map_tools
