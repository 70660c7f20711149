#include "kit/day_turn.hpp"

#include "kit/time_text.hpp"

// The two clocks differ by a moment, and the server must be past midnight too.
static constexpr Seconds ASKS_AFTER_MIDNIGHT = 2s;

Started whenDayTurns(Owner& owner, std::function<void()> call)
{
    return owner.every(1s, [&owner, call = std::move(call), day = getEventTimeMark()]() mutable {
        const auto last = std::exchange(day, getEventTimeMark());
        if (last && last != day)
            owner.after(ASKS_AFTER_MIDNIGHT, call);
    });
}
