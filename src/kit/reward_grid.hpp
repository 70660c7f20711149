// Items in a <table> whose cell is an itemCell, in as many columns as the layout says.
#pragma once

#include "engine/ui/lists.hpp"
#include "kit/pieces.hpp"

inline void showRewardGrid(TableView& table, const ItemAmounts& items)
{
    table.show(int(items.size()), [items](Node& cell, int index) {
        showItem(cell, items[std::size_t(index)].first, items[std::size_t(index)].second);
    });
}
