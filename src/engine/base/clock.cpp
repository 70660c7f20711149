/*
 * Reads the system's clocks in milliseconds, one for durations and one for dates.
 */
#include "engine/base/clock.hpp"

#include <ctime>

Millis SystemClock::elapsed() const
{
    // CLOCK_BOOTTIME counts sleep, which std::chrono::steady_clock does not.
    timespec now{};
    clock_gettime(CLOCK_BOOTTIME, &now);
    // Cuts to whole milliseconds: 2 s and 345,678,901 ns give 2345.
    return Millis(now.tv_sec * 1000LL + now.tv_nsec / 1'000'000);
}

Millis SystemClock::wall() const
{
    return std::chrono::duration_cast<Millis>(std::chrono::system_clock::now().time_since_epoch());
}
