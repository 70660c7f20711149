/*
 * Loads what a single item leaves behind when it is split.
 */
#include "data/config/item_uses.hpp"

#include "data/config_row.hpp"

const Table<ItemSplitRow> ItemSplitRow::TABLE("itemSplit");

void ItemSplitRow::read(ConfigRow& in)
{
    in("id", id)("reward", reward);
}
