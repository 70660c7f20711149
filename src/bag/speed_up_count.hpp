// How many speed-up items a job has use for.
#pragma once

#include "data/config/items.hpp"
#include "engine/base/clock.hpp"

namespace bag {

// The most that can be chosen, and at least one. Building leaves the free time at its end, research the last
// item.
[[nodiscard]] inline int countSpeedUps(ItemUse work, Millis left, Millis freeTime, Millis ofOne,
                                       std::int64_t owned)
{
    if (work <= USETYPE_CHANGE)
        left = std::max(Millis(0), left - freeTime);
    const std::int64_t needed = ofOne > 0ms ? (left + ofOne - 1ms) / ofOne : 0;
    const std::int64_t most = owned >= needed ? needed - (work == USETYPE_STUDY) : owned;
    return int(std::max<std::int64_t>(most, 1));
}

} // namespace bag
