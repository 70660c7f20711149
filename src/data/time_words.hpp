// Times as tables and set-up commands write them.
#pragma once

#include "engine/base/clock.hpp"
#include "engine/base/text.hpp"

// "90s", "15m", "8h" or "2d", ten years at most.
[[nodiscard]] inline std::optional<Millis> parseTime(std::string_view text)
{
    constexpr Millis LONGEST = 10 * 365 * 24h;
    constexpr std::pair<char, Millis> UNITS[] = {{'s', 1s}, {'m', 1min}, {'h', 1h}, {'d', 24h}};
    const auto count = parseInt(text.substr(0, text.size() - 1));
    for (const auto& [letter, unit] : UNITS)
        if (text.ends_with(letter) && count && *count >= 0 && *count <= LONGEST / unit)
            return *count * unit;
    return std::nullopt;
}
