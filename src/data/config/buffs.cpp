/*
 * Reads the buffs; the order within effect matters, as property() takes the first.
 */
#include "data/config/buffs.hpp"

#include "data/config_row.hpp"

const Table<BuffRow> BuffRow::TABLE("buff");

void BuffRow::read(ConfigRow& in)
{
    in("id", id)("type", type)("icon", icon)("quality", quality)("effect", effect).text("desc", desc);
}
