// The stages of the events that have them; each lasts a day.
#pragma once

#include "data/config/items.hpp"

struct ActivityStageRow
{
    static const Table<ActivityStageRow> TABLE;

    Id<ActivityStageRow> id; // its activity × 1000 + its place, from 1
    std::string desc;
    std::string deed; // of those that the calendar's row names, the one that counts most

    void read(ConfigRow& in);
};
