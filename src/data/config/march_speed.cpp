#include "data/config/march_speed.hpp"

#include "data/config_row.hpp"

const Table<MarchSpeedRow> MarchSpeedRow::TABLE("marchSpeed");

void MarchSpeedRow::read(ConfigRow& in)
{
    in("id", id)("usetype", usetype)("type", type)("itemId", itemId)("gem", gem).optional("share", share);
}
