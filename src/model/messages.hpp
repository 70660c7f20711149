// The way of a server's message through the game: first it changes the data, then the screens that asked for its
// code hear of it. So a screen always reads data that holds the message already.
//
// What a message does to the data stands with its feature. A file declares its own codes, and no list names it:
//
//     void updateFood(Session& session, const Content& content) { … }
//     const Handles food({{MsgCode::ROLE_FOOD_UPDATE, updateFood}});
#pragma once

#include "engine/base/signals.hpp"
#include "net/content.hpp"

#include <initializer_list>
#include <utility>

class Session;
using MessageHandler = void (*)(Session&, const Content&);

class Handles
{
public:
    Handles(std::initializer_list<std::pair<MsgCode, MessageHandler>> handlers);
};

class Messages
{
public:
    // Hears every message of that code until the handle ends.
    [[nodiscard]] Scoped on(MsgCode code, std::function<void(const Content&)> listener);

    // A handler that fails, or a listener, keeps the message from nobody else.
    void receive(Session& session, const Content& content);

private:
    std::unordered_map<MsgCode, Signal<const Content&>> listeners_;
};
