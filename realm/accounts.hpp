// The login server: accounts and their passwords.
#pragma once

#include "realm/feature.hpp"

namespace realm {

// For WorldOptions::ownerKey; nobody can guess it.
[[nodiscard]] std::string drawOwnerKey();

// --- For the login server's other pages ---

[[nodiscard]] std::string refused(int reason);
template<class Content>
[[nodiscard]] std::string granted(const Content& content)
{
    return JsonWriter().member("rs", 1).member("cn", content).text();
}

[[nodiscard]] std::string accountName(World& world, std::int64_t account);
// By its name or its phone number; 0 if there is none.
[[nodiscard]] std::int64_t findAccount(World& world, const std::string& name);
// One that the player has chosen by that request. False where it can't be a password.
[[nodiscard]] bool choosePassword(World& world, std::int64_t account, const std::string& password,
                                  const Query& request);
// What QQ's own doors open to. The phone hears it again at each sign-in for as long as the realm runs: it is
// in no save.
void keepQQToken(const World& world, const Query& signIn);

} // namespace realm
