// What some items turn into: heroes' fragments into what they leave behind, miracle tokens into higher ones.
#pragma once

#include "data/config.hpp"

#include <utility>

struct ItemSplitRow
{
    static const Table<ItemSplitRow> TABLE;

    ItemId id;                              // the fragment
    std::pair<ItemId, std::int64_t> reward; // for one

    void read(ConfigRow& in);
};

inline constexpr std::int64_t TOKENS_FOR_ONE = 2;

// The highest token is none: nothing is made of it.
[[nodiscard]] constexpr bool isMiracleToken(ItemId item)
{
    return item.number() >= 100 && item.number() <= 104;
}
[[nodiscard]] constexpr ItemId nextToken(ItemId token)
{
    return ItemId(token.number() + 1);
}
