// The terms of the peace shield, which the client shows and the realm keeps.
#pragma once

#include "data/config/constants.hpp"
#include "engine/base/clock.hpp"

inline constexpr ItemId SHIELD_ITEM{94}; // is taken in place of the diamonds
inline constexpr std::int64_t SHIELD_PRICE = 200;
inline constexpr std::int64_t CLEAR_COOLING_PRICE = 500;
inline constexpr Millis COOLING_COUNT_TIME = 10h; // from the end of one shield to the next
inline constexpr int NEWCOMER_ENDS_AT = 8;        // the town centre's level that ends a newcomer's shield

[[nodiscard]] inline Millis protectTime(const Config& config)
{
    return std::chrono::seconds(std::int64_t(constant(config, ConstKey::CK_PROTECTVIEWTIME)));
}

// Only in its first hour.
[[nodiscard]] inline bool canDropShield(const Config& config, Millis left)
{
    return left > protectTime(config) - 1h;
}
