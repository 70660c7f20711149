// The way of a server's message through the game: first it changes the data, then the screens that asked for
// its code hear of it. So a screen always reads data that holds the message already.
//
// What a message does to the data stands with its feature. A file declares its own codes; no list names it:
//
//     void updatePrestige(Session& session, const Content& content)
//     {
//         take(content["value"], session.user.lord.prestige);
//     }
//     const Handles prestige({{MsgCode::CITYSTATE_RLFALSHPRESTIGE, updatePrestige}});
//
// Several features may take from one message what is theirs. Contents come from outside: what is missing or
// makes no sense leaves the record as it was.
#pragma once

#include "data/ids.hpp"
#include "data/reading.hpp"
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

// For what only the home world has, such as the city's shield: of the cross server it would be another's.
template<MessageHandler HANDLER>
void atHome(Session& session, const Content& content)
{
    if (content.from() == Server::Game)
        HANDLER(session, content);
}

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
