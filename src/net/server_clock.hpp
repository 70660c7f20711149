#pragma once

#include "engine/base/clock.hpp"

#include <optional>

// The game server's time, for dates and for ends given as dates. Between its reports it runs with the
// device's elapsed time, so that a change of the device's date moves nothing.
class ServerClock
{
public:
    explicit ServerClock(const Clock& clock) : clock_(clock) {}

    void set(Millis serverTime) { ahead_ = serverTime - clock_.elapsed(); }
    [[nodiscard]] bool known() const { return ahead_.has_value(); }
    // Before the first report: what the device believes.
    [[nodiscard]] Millis now() const { return ahead_ ? clock_.elapsed() + *ahead_ : clock_.wall(); }

private:
    const Clock& clock_;
    std::optional<Millis> ahead_; // of the device's elapsed time
};
