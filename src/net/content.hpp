#pragma once

#include "net/message.hpp"

enum class Server
{
    Game,
    Cross
};

// What a message says. It knows which server said it: the maps of both are numbered alike.
class Content : public Json
{
public:
    Content(MsgCode code, Server from, Json content) : Json(std::move(content)), code_(code), from_(from) {}
    [[nodiscard]] MsgCode code() const { return code_; }
    [[nodiscard]] Server from() const { return from_; }

private:
    MsgCode code_;
    Server from_;
};
