// A task's way that has to go on in another scene. That scene takes it over.
#pragma once

#include <string>

struct PendingJump
{
    std::string goal; // empty while there is none
};
