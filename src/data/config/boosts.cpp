/*
 * Reads the tables of building boosts, of the personal buff list, of alliance buffs and of
 * debuffs, column by column.
 */
#include "data/config/boosts.hpp"

#include "data/config_row.hpp"

const Table<BuffSaleRow> BuffSaleRow::TABLE("buffSale");
const Table<BuffListRow> BuffListRow::TABLE("buffList");
const Table<FamilyBuffRow> FamilyBuffRow::TABLE("familyBuff");
const Table<DebuffRow> DebuffRow::TABLE("debuff");

void BuffSaleRow::read(ConfigRow& in)
{
    in("id", id)("building", building)("useGem", useGem)("time", time)("bufId", bufId)("itemId", itemId);
}

void BuffListRow::read(ConfigRow& in)
{
    in("id", id)("icon", icon).text("name", name).text("desc", desc);
    // Which of these is filled tells what the entry stands for; a row with neither sale nor
    // property is the people's talent.
    in.optional("sale", sale).optional("property", property).optional("shop", shop);
}

void FamilyBuffRow::read(ConfigRow& in)
{
    in("id", id)("icon", icon)("level", level)("use", use)("time", time)("rest", rest)("effect", effect);
    in.text("name", name).text("desc", desc);
}

void DebuffRow::read(ConfigRow& in)
{
    // The number in isarrow becomes the Kind, so the values of that enum must stay as the table
    // writes them.
    in("id", id)("icon", icon)("isarrow", isarrow).text("name", name).text("desc", desc);
}
