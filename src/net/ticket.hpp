// What a game server hears of who signs in.
#pragma once

#include "engine/base/json.hpp"

namespace msg {

// What the login server hands out for the sign-in to a game server. Only those two read `gid` and `time`, so
// they go on as they came.
struct Ticket
{
    std::int64_t pid = 0;
    Json gid{};
    std::int64_t sid = 0;
    Json time{};
    std::string token{};
    std::string account{};
};

struct Device
{
    int language = 0;         // as the servers number them
    std::string unnumbered{}; // the name of a language without a number
    std::string registerId{}; // for push notifications
    std::string channel{};
    std::string qqOpenId{}; // of a sign-in through that platform
};

} // namespace msg
