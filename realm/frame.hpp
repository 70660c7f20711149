// Messages as text, as the game server sends them.
#pragma once

#include "net/codes.hpp"
#include "realm/refusal.hpp"

namespace realm {

// The envelope has the message's number as t and its content as c, the same two members that Gate
// requires of a client's message.
[[nodiscard]] inline std::string frame(MsgCode code, const JsonWriter& content = {})
{
    return JsonWriter().member("t", int(code)).member("v", 1).member("c", content).text();
}

// A refusal travels as an ordinary message, so the connection stays open after it.
[[nodiscard]] inline std::string alertFrame(const Refusal& refusal)
{
    return frame(MsgCode::ERROR_ALERT, JsonWriter()
                                           .member("alert", refusal.alert)
                                           .member("alertType", int(refusal.kind))
                                           .member("content", refusal.arguments));
}

} // namespace realm
