// When something will be finished: a building, a march, an offer. Nobody counts down; whoever shows it asks
// what is left. The device's elapsed time is the measure, so that neither its date nor sleep disturbs it.
#pragma once

#include "engine/base/clock.hpp"

#include <algorithm>
#include <optional>

class EndTime
{
public:
    EndTime() = default; // long over
    // Servers send what is left, and some the whole length too.
    EndTime(const Clock& clock, Millis left, Millis whole = Millis(0))
        : end_(clock.elapsed() + left), whole_(std::max(left, whole))
    {}

    [[nodiscard]] Millis left(const Clock& clock) const
    {
        return std::max(Millis(0), halted_ ? *halted_ : end_ - clock.elapsed());
    }
    [[nodiscard]] bool over(const Clock& clock) const { return left(clock) == Millis(0); }
    [[nodiscard]] Millis whole() const { return whole_; }
    // From 0 at the beginning to 1 at the end.
    [[nodiscard]] float share(const Clock& clock) const
    {
        return whole_ > Millis(0) ? 1.f - float(left(clock).count()) / float(whole_.count()) : 1.f;
    }

    // Work without its workers stands still, and goes on where it stopped.
    void halt(const Clock& clock) { halted_ = left(clock); }
    void resume(const Clock& clock)
    {
        if (halted_)
            end_ = clock.elapsed() + *halted_;
        halted_.reset();
    }
    [[nodiscard]] bool halted() const { return halted_.has_value(); }

private:
    Millis end_{0};
    Millis whole_{0};
    std::optional<Millis> halted_; // what was left then
};
