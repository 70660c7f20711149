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
#include "data/stock.hpp"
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

// Puts what a message says into a field of the record. Without a value that fits, the field stays as it is.
template<std::integral Number>
void take(const Json& value, Number& field)
{
    const std::int64_t number = value.toInt(field);
    if (std::in_range<Number>(number))
        field = Number(number);
}
template<class Thing>
void take(const Json& value, Id<Thing>& field)
{
    field = Id<Thing>(value.toInt(field.number()));
}
inline void take(const Json& value, bool& field)
{
    field = value.toBool(field);
}
inline void take(const Json& value, double& field)
{
    field = value.toNumber(field);
}
inline void take(const Json& value, std::string& field)
{
    field = value.toText(field);
}
// The four resources, each a member of its own.
inline void take(const Json& record, Stock& stock)
{
    take(record["food"], stock.food);
    take(record["wood"], stock.wood);
    take(record["stone"], stock.stone);
    take(record["gold"], stock.gold);
}

// For lists that come whole and take the place of the known one.
[[nodiscard]] inline bool isList(const Json& value)
{
    return value.isArray() || value.isObject();
}
