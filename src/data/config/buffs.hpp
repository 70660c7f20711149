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

    // The first of them, by which it is named and takes another's place.
    [[nodiscard]] std::string_view property() const
    {
        return effect.empty() ? std::string_view() : effect.front().first;
    }
    void read(ConfigRow& in);
};

// Whose a running buff is, and so in which table it stands.
enum class BuffKind
{
    Personal = 1,
    Alliance = 2, // as is any other number
    Debuff = 3
};
