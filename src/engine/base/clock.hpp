// Time comes from a clock that is handed in, so that a test can move it by hand.
#pragma once

#include <chrono>

using namespace std::chrono_literals;

using Millis = std::chrono::milliseconds;
using Seconds = std::chrono::duration<double>;

class Clock
{
public:
    virtual ~Clock() = default;
    // Only ever runs forwards, and goes on while the device sleeps: for durations.
    [[nodiscard]] virtual Millis elapsed() const = 0;
    // Since 1970, as the device believes: for dates.
    [[nodiscard]] virtual Millis wall() const = 0;
};

class SystemClock : public Clock
{
public:
    [[nodiscard]] Millis elapsed() const override;
    [[nodiscard]] Millis wall() const override;
};

// The system's time plus what `pass` has added: the game goes on, and a driver can skip ahead.
class SkippingClock : public SystemClock
{
public:
    void pass(Millis time) { skipped_ += time; }
    [[nodiscard]] Millis elapsed() const override { return SystemClock::elapsed() + skipped_; }
    [[nodiscard]] Millis wall() const override { return SystemClock::wall() + skipped_; }

private:
    Millis skipped_{0};
};

class ManualClock : public Clock
{
public:
    explicit ManualClock(Millis wall = Millis(1'700'000'000'000)) : wall_(wall) {}
    void pass(Millis time)
    {
        elapsed_ += time;
        wall_ += time;
    }
    // The user or the network sets the device's date; elapsed time does not notice.
    void setWall(Millis wall) { wall_ = wall; }
    [[nodiscard]] Millis elapsed() const override { return elapsed_; }
    [[nodiscard]] Millis wall() const override { return wall_; }

private:
    Millis elapsed_{0};
    Millis wall_;
};
