// Who the player is on QQ, in the edition that signs in there. The record keeps it
// (data/player/platform.hpp).
#pragma once

#include "engine/base/json.hpp"

[[nodiscard]] bool isQQEdition();
// Whether there is an identity. If not, a dialog offers to bind one.
[[nodiscard]] bool checkQQIdentity();

// `qqExpiresTime` is in milliseconds since 1970. With `updateSDK` the phone's QQ component is told as well.
// Other editions keep no identity.
void setQGAtributes(std::string qqAccessToken, std::string qqOpenId, std::string_view qqExpiresTime,
                    bool updateSDK);
// From what the login server answers to a sign-in. Gives the open id, which the game server wants to know.
std::string takeQQIdentity(const Json& signIn);
// Forgets it, and signs out of the channel or of QQ.
void doQGLoginOutAction();
