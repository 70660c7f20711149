#include "net/listeners.hpp"

#include <algorithm>

Scoped Listeners::on(MsgCode code, Listener listener)
{
    auto& audience = audiences_[code];
    if (!audience)
        audience = std::make_shared<Audience>();
    const auto entry = std::make_shared<Listener>(std::move(listener));
    audience->listeners.push_back(entry);
    return Scoped([weak = std::weak_ptr(audience), listener = entry.get()] {
        const auto there = weak.lock();
        if (!there)
            return;
        const auto place = std::ranges::find(there->listeners, listener, &std::shared_ptr<Listener>::get);
        place->reset();
        if (there->deliveries == 0)
            there->listeners.erase(place);
    });
}

void Listeners::deliver(const Content& content)
{
    const auto found = audiences_.find(content.code());
    if (found == audiences_.end())
        return;
    const std::shared_ptr<Audience> audience = found->second;
    ++audience->deliveries;
    for (std::size_t i = 0, count = audience->listeners.size(); i < count; ++i)
        if (const auto listener = audience->listeners[i])
            (*listener)(content);
    if (--audience->deliveries == 0)
        std::erase(audience->listeners, nullptr);
}
