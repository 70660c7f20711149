#include "engine/scene/scheduler.hpp"

#include "engine/base/guard.hpp"

#include <algorithm>

Scoped Scheduler::every(Seconds interval, std::function<void(Seconds)> call)
{
    return add({.interval = interval, .once = false, .call = std::move(call)});
}

Scoped Scheduler::after(Seconds delay, std::function<void()> call)
{
    return add({.interval = delay, .once = true, .call = [call = std::move(call)](Seconds) { call(); }});
}

Scoped Scheduler::add(Entry entry)
{
    const auto shared = std::make_shared<Entry>(std::move(entry));
    entries_.push_back(shared);
    return Scoped([handle = std::weak_ptr(shared)] {
        if (const auto ending = handle.lock())
            ending->ended = true;
    });
}

void Scheduler::advance(Seconds time)
{
    // What a call adds has its first turn in the next frame.
    const std::size_t count = entries_.size();
    for (std::size_t i = 0; i < count; ++i) {
        const auto entry = entries_[i];
        if (entry->ended)
            continue;
        entry->waited += time;
        if (entry->waited < entry->interval)
            continue;
        entry->ended = entry->once;
        guarded("a timer", [&] { entry->call(std::exchange(entry->waited, Seconds(0))); });
    }
    std::erase_if(entries_, [](const auto& entry) { return entry->ended; });
}
