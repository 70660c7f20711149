// Who the player is on an outside platform.
#pragma once

#include <string>

struct PlatformPart
{
    std::string QQ_OpenId; // empty unless the account is bound there
};
