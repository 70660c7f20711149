/*
 * Fills the rows of table "product" column by column; optional columns that a row lacks keep the
 * header's defaults, such as 100 for `pricePercent`.
 */
#include "data/config/products.hpp"

#include "data/config_row.hpp"

const Table<ProductRow> ProductRow::TABLE("product");

void ProductRow::read(ConfigRow& in)
{
    in("id", id)("type", type)("rmb", rmb)("gid", gid)("diamond", diamond);
    in.optional("give", give).optional("limitGive", limitGive).optional("limit", limit);
    in.optional("daily", daily).optional("itemId", itemId).optional("icon", icon);
    in.optional("pricePercent", pricePercent);
}
