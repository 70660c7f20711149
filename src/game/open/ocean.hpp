// The scene of the ocean war. Only its server leads into it.
#pragma once

#include "kit/opener.hpp"

// For leaveScene, once the store holds a war.
inline constinit Opener<> enterOcean;
