// Who hears which message. Listeners are called in the order in which they came, so what keeps the data
// listens before the screens that show it.
#pragma once

#include "engine/base/scoped.hpp"
#include "net/content.hpp"

#include <unordered_map>

class Listeners
{
public:
    using Listener = std::function<void(const Content&)>;

    // Until the handle ends, also in the middle of a delivery. Who joins in one hears the next message first.
    [[nodiscard]] Scoped on(MsgCode code, Listener listener);
    void deliver(const Content& content);

private:
    struct Audience
    {
        std::vector<std::shared_ptr<Listener>> listeners; // null: gone
        int deliveries = 0;                               // under way
    };
    std::unordered_map<MsgCode, std::shared_ptr<Audience>> audiences_;
};
