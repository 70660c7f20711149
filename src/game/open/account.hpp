// Ways to what a player can do with the account.
#pragma once

#include "engine/base/json.hpp"
#include "kit/opener.hpp"

struct Account;

inline constinit Opener<Account> openPasswordChange;
// Asks which outside account this one shall be bound to.
inline constinit Opener<> showBindingSelectView;
// Shares through QQ what the request describes.
inline constinit Opener<JsonWriter> requestQQShare;
