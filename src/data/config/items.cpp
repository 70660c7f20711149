/*
 * Loads items, whose useEffect column changes its form with the kind of item.
 */
#include "data/config/items.hpp"

#include "data/config_row.hpp"

const Table<ItemRow> ItemRow::TABLE("item");

void ItemRow::read(ConfigRow& in)
{
    in("id", id)("icon", icon)("quality", quality)("sort", sort);
    in.text("name", name).text("describe", describe);
    // The second read is made only if the first found something, so an item without this text
    // keeps it empty.
    if (in.optional("showtxt", showtxt); !showtxt.empty())
        in.text("showtxt", showtxt);
    in.optional("isUse", isUse).optional("type", type).optional("useType", useType);
    if (in.optional("source", source); !source.empty())
        in.text("source", source);
    in.optional("seeEffect", seeEffect).optional("price", price).optional("maxPile", maxPile);
    // Needs useType and type, so they are read above. The box test comes first: a box that is also
    // of the archaeology type fills contents, not attribute.
    if (useType == ITEM_USE_TYPE_BOX)
        in("useEffect", contents);
    else if (type == ITEM_BOOK_TYPE)
        in.optional("useEffect", attribute);
    else
        in.optional("useEffect", useEffect);
}
