// Ways to what a player can do with the account.
#pragma once

#include "kit/opener.hpp"

inline constinit Opener<> openPasswordChange;
// Asks which outside account this one shall be bound to.
inline constinit Opener<> showBindingSelectView;
