// What the screens about land offer to others.
#pragma once

#include "kit/opener.hpp"

// The help of an alliance's list of forts.
inline constinit Opener<> openFortListHelp;
