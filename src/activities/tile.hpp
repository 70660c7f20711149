// An activity's row in the list at the left of a window.
#pragma once

#include "model/tip_states.hpp"
#include "net/activity_ids.hpp"

class Node;

namespace activities {

struct TileState
{
    bool selected = false;
    PageMark mark = NO_MARK;
    bool closed = false; // it is yet to come
};
void showTile(Node& tile, ActivityId id, const TileState& state);

} // namespace activities
