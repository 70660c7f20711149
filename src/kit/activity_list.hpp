// The list at the left of a window of pages, layout activityList.
#pragma once

class TableView;

// A row that is cut off by an end of the list moves in whole.
void revealTile(TableView& list, int place);
