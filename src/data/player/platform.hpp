// Who the player is on an outside platform.
#pragma once

#include <cstdint>
#include <string>

struct PlatformPart
{
    std::string QQ_OpenId; // empty unless the account is bound there
    std::string QQ_AccessToken;
    std::int64_t QQ_ExpiresTime = -1; // in milliseconds since 1970
};
