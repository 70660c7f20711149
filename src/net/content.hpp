#pragma once

#include "net/message.hpp"

enum class Server
{
    Game,
    Cross
};

// What a message says. It knows which server said it, for the maps of both are numbered alike, and whether it
// is the answer to a request: some windows open on a message that nobody has asked for.
class Content : public Json
{
public:
    Content(MsgCode code, Server from, Json content, bool isAnswer = false)
        : Json(std::move(content)), code_(code), from_(from), isAnswer_(isAnswer)
    {}
    [[nodiscard]] MsgCode code() const { return code_; }
    [[nodiscard]] Server from() const { return from_; }
    [[nodiscard]] bool isAnswer() const { return isAnswer_; }

private:
    MsgCode code_;
    Server from_;
    bool isAnswer_;
};
