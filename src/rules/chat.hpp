// The chat's limits and prices.
#pragma once

#include "data/ids.hpp"
#include "engine/base/clock.hpp"

#include <array>

inline constexpr std::size_t LINES_KEPT = 31;                           // of each channel
inline constexpr std::size_t LONGEST_LINE = 250, LONGEST_TRUMPET = 150; // in bytes
inline constexpr Millis CHAT_COOL_DOWN = 10s;                           // where everybody listens

struct TrumpetKind
{
    ItemId item;
    std::int64_t price; // in diamonds, for who has none

    [[nodiscard]] constexpr int type() const { return int(item.number() % 10); } // as messages name it
};
inline constexpr std::array<TrumpetKind, 3> TRUMPETS{
    {{ItemId(891), 10}, {ItemId(892), 20}, {ItemId(893), 50}}};
