// Calls at intervals and after delays, driven once a frame. A call ends when its Scoped handle does.
#pragma once

#include "engine/base/clock.hpp"
#include "engine/base/scoped.hpp"

#include <functional>
#include <memory>
#include <vector>

class Scheduler
{
public:
    // Every `interval`, or every frame for 0. At most one call a frame: after a long pause the whole gap is
    // handed over in one piece.
    [[nodiscard]] Scoped every(Seconds interval, std::function<void(Seconds elapsed)> call);
    [[nodiscard]] Scoped after(Seconds delay, std::function<void()> call);

    void advance(Seconds time);

private:
    struct Entry
    {
        Seconds interval;
        Seconds waited{0};
        bool once;
        bool ended = false;
        std::function<void(Seconds)> call;
    };
    Scoped add(Entry entry);
    std::vector<std::shared_ptr<Entry>> entries_;
};
