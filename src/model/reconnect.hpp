// A server that takes the lord back after a lost connection tells its lists anew, but not what has ended
// meanwhile. So whatever grows and shrinks by single messages is forgotten first.
#pragma once

#include "net/content.hpp"

// Of AUTH_SIGN_RELOGIN.
[[nodiscard]] inline bool isTakenBack(const Content& answer)
{
    return answer["v"].toInt(-1) == 0;
}
