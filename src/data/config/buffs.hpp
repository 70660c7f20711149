// Buffs: what improves a lord's properties for a time. Items name theirs in `useEffect`.
#pragma once

#include "data/config.hpp"

#include <utility>

using BuffId = Id<struct BuffRow>;

struct BuffRow
{
    static const Table<BuffRow> TABLE;

    BuffId id;
    int type = 0; // one of the same type lengthens it; one of another on the same property takes its place
    std::string desc;
    std::string icon;
    int quality = 1;
    std::vector<std::pair<std::string, double>> effect; // properties, and by how much

    void read(ConfigRow& in);
};
