// The scene of the ocean war. Only its server leads into it.
#pragma once

#include "kit/opener.hpp"

#include <functional>

// For doSceneSwitch, once the store holds a war.
inline constinit Opener<> enterOcean;
// At sea: the clouds close, and another scene may come.
inline constinit Opener<std::function<void()>> leaveOcean;
