// Who wants to hear of something: a Signal by itself, or Signals by the type of their event.
//
// All that listen when a call begins hear it once, in the order in which they came, unless they are gone
// before their turn; who begins to listen meanwhile hears the next one. One that fails doesn't keep it from
// the others.
#pragma once

#include "engine/base/guard.hpp"
#include "engine/base/scoped.hpp"

#include <algorithm>
#include <functional>
#include <memory>
#include <typeindex>
#include <unordered_map>
#include <vector>

template<class... Arguments>
class Signal
{
public:
    using Listener = std::function<void(Arguments...)>;

    Signal() = default;
    Signal(const Signal&) = delete;
    Signal& operator=(const Signal&) = delete;

    // Hears until the handle ends.
    [[nodiscard]] Scoped add(Listener listener)
    {
        const auto entry = std::make_shared<Listener>(std::move(listener));
        entries_.push_back(entry);
        return Scoped([here = std::weak_ptr(alive_), this, key = entry.get()] {
            if (here.expired())
                return;
            const auto place =
                std::ranges::find_if(entries_, [key](const auto& held) { return held.get() == key; });
            const auto last = std::move(*place); // what it holds may end other listeners
            entries_.erase(place);
        });
    }

    void call(Arguments... arguments) const
    {
        std::vector<std::weak_ptr<Listener>> present(entries_.begin(), entries_.end());
        for (const auto& waiting : present) {
            if (const auto listener = waiting.lock())
                guarded("a listener", [&] { (*listener)(arguments...); });
        }
    }
    [[nodiscard]] bool empty() const { return entries_.empty(); }

private:
    std::vector<std::shared_ptr<Listener>> entries_;
    std::shared_ptr<char> alive_ = std::make_shared<char>(); // handles may outlive the list
};

// signals.raise(LevelReached{5}) is heard by all that asked for LevelReached.
class Signals
{
public:
    template<class Event>
    [[nodiscard]] Scoped on(std::function<void(const Event&)> listener)
    {
        return list<Event>().add(std::move(listener));
    }
    template<class Event>
    void raise(const Event& event)
    {
        list<Event>().call(event);
    }

private:
    template<class Event>
    Signal<const Event&>& list()
    {
        std::shared_ptr<void>& held = lists_[typeid(Event)];
        if (!held)
            held = std::make_shared<Signal<const Event&>>();
        return *static_cast<Signal<const Event&>*>(held.get());
    }
    std::unordered_map<std::type_index, std::shared_ptr<void>> lists_;
};
