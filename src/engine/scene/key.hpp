// A key of the keyboard, with what was held beside it.
#pragma once

#include <string>

struct Key
{
    std::string name; // as an English keyboard calls it, whatever its layout writes: "Left", "Return", "V"
    bool shift = false;
    bool control = false;  // or a Mac's command key
    bool repeated = false; // it is held down
};
