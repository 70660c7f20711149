// An activity's row in the list at the left of a window.
#pragma once

#include "net/activity_ids.hpp"

class Node;
class TableView;

namespace activities {

struct TileState
{
    bool selected = false;
    bool marked = false;
    bool closed = false; // it is yet to come
};
void showTile(Node& tile, ActivityId id, const TileState& state);
// A row that is cut off by an end of the list moves in whole.
void revealTile(TableView& list, int place);

} // namespace activities
