// Ways to what a player can do with the account.
#pragma once

#include "kit/opener.hpp"

inline constinit Opener<> openPasswordChange;
