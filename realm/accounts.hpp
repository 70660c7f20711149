// The login server: accounts, and the tokens with which the game server lets their owners in.
#pragma once

#include "realm/feature.hpp"

namespace realm {

// The account that a sign-in message proves to speak for; 0 if it proves nothing.
[[nodiscard]] std::int64_t accountOf(World& world, const Json& credentials);
// For WorldOptions::ownerKey; nobody can guess it.
[[nodiscard]] std::string drawOwnerKey();

} // namespace realm
