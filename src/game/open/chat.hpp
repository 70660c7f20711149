// The chat.
#pragma once

#include "kit/opener.hpp"

inline constinit Opener<> showWeChat;
