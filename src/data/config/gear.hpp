// Archaeology: the atlas with its recipes, and how gear is enhanced.
#pragma once

#include "data/config/items.hpp"

// A book of the atlas. They open one after the other.
struct BookMenuRow
{
    static const Table<BookMenuRow> TABLE;

    int id = 0;
    std::string name;
    std::string icon;  // a large thing
    std::string cover; // its colour
    int lv = 0;        // of the blacksmith who opens it

    void read(ConfigRow& in);
};

// An entry of the atlas, by the item that it makes.
struct BookRow
{
    static const Table<BookRow> TABLE;

    ItemId id;
    int bookId = 0;
    ItemAmounts recipe;
    int order = 0;
    int lv = 0;         // of the blacksmith
    int num = 0;        // 1: a lord owns one at most
    int buttonname = 0; // 1 forge, 2 summon, 3 tame, 4 build; else combine

    [[nodiscard]] bool isUnique() const { return num == 1; }
    void read(ConfigRow& in);
};

inline constexpr int MOST_HOLES = 3;

// The holes that an artifact can have refined, by its item.
struct EquipAdditionRow
{
    static const Table<EquipAdditionRow> TABLE;

    ItemId id;
    std::vector<ItemAmounts> holes; // what each costs: the columns `holeNum` and `hole1` to `hole3`

    void read(ConfigRow& in);
};

// One level of enchanting for one kind of artifact.
struct AdditionUnlockRow
{
    static const Table<AdditionUnlockRow> TABLE;

    int id = 0;
    int encLevel = 0;
    int useType = 0;
    int position = 0; // in the menu of its level
    int unlock = 0;   // the town centre's level
    ItemId scroll;

    void read(ConfigRow& in);
};

// An attribute that a scroll can roll.
struct AdditionRollRow
{
    static const Table<AdditionRollRow> TABLE;

    int id = 0;
    ItemId bookId; // the scroll
    std::string addProperty;
    double min = 0;
    double max = 0;

    void read(ConfigRow& in);
};
