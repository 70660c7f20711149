/*
 * Fills the rows of the atlas and of gear enhancement from their named columns. Each TABLE ties a
 * row type to the name of its table, and the matching read copies one row's columns into the
 * fields. Two of the reads also report values that have the right form but make no sense.
 */
#include "data/config/gear.hpp"

#include "data/config_row.hpp"

const Table<BookMenuRow> BookMenuRow::TABLE("bookMenu");

void BookMenuRow::read(ConfigRow& in)
{
    in("id", id).text("name", name)("icon", icon)("cover", cover)("lv", lv);
}

const Table<BookRow> BookRow::TABLE("book");

void BookRow::read(ConfigRow& in)
{
    in("id", id)("bookId", bookId)("order", order)("lv", lv)("recipe", recipe);
    in.optional("buttonname", buttonname).optional("num", num);
    // A count of 0 or below is reported, while a recipe without entries passes, as any_of finds
    // nothing in it.
    if (std::ranges::any_of(recipe, [](const auto& material) { return material.second <= 0; }))
        in.report("recipe", "needs item:count");
}

const Table<EquipAdditionRow> EquipAdditionRow::TABLE("equipAddition");

void EquipAdditionRow::read(ConfigRow& in)
{
    int holeNum = 0;
    in("id", id)("holeNum", holeNum);
    // Each round appends an empty list and fills it in place. A holeNum of 2 reads hole1 and
    // hole2, 5 stops at hole3, and 0 or less leaves holes empty.
    for (int hole = 1; hole <= std::min(holeNum, MOST_HOLES); ++hole)
        in(concat("hole", hole), holes.emplace_back());
}

const Table<AdditionUnlockRow> AdditionUnlockRow::TABLE("additionUnlock");

void AdditionUnlockRow::read(ConfigRow& in)
{
    in("id", id)("encLevel", encLevel)("useType", useType)("position", position)("unlock", unlock);
    in("scroll", scroll);
}

const Table<AdditionRollRow> AdditionRollRow::TABLE("additionRoll");

void AdditionRollRow::read(ConfigRow& in)
{
    in("id", id)("bookId", bookId)("addProperty", addProperty)("min", min)("max", max);
    // Equal bounds pass, so an attribute can have one fixed value.
    if (max < min)
        in.report("max", "lies below min");
}
