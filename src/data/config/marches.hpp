// What goes along on a march, and how long its digs take.
#pragma once

#include "data/config.hpp"

#include <chrono>
#include <utility>

// An item of ITEM_USE_TYPE_ANIMAL.
struct PetRow
{
    static const Table<PetRow> TABLE;

    ItemId id;
    std::pair<std::string, double> useEffect; // a property, and what the pet adds to it

    void read(ConfigRow& in);
};

struct BookSpeedRow
{
    static const Table<BookSpeedRow> TABLE;

    int id = 0;
    double dist1 = 0; // tiles from the city: from this to below that
    double dist2 = 0;
    std::chrono::seconds time{0}; // of one dig

    void read(ConfigRow& in);
};
