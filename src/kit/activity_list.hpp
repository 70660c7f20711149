// The list at the left of a window of pages, layout activityList.
#pragma once

#include "model/tip_states.hpp"

class Node;
class TableView;

// A row that is cut off by an end of the list moves in whole.
void revealTile(TableView& list, int place);
// The dot of a row, or of a button that leads to such a page.
void showMark(Node& dot, PageMark mark);
