// The login server: accounts, and the tokens with which the game server lets their owners in.
#pragma once

#include "realm/feature.hpp"

namespace realm {

inline constexpr int SERVER_ID = 1;

// The account that a sign-in message proves to speak for; 0 if it proves nothing.
[[nodiscard]] std::int64_t accountOf(World& world, const Json& credentials);
// Where the cross server is, and what lets a lord in there for a short while. It opens no other door.
[[nodiscard]] JsonWriter crossTicketFor(World& world, std::int64_t lord);
// 0 if it proves nothing.
[[nodiscard]] std::int64_t lordOfCrossTicket(World& world, const Json& ticket);

// For WorldOptions::ownerKey; nobody can guess it.
[[nodiscard]] std::string drawOwnerKey();

// --- For the login server's other pages ---

[[nodiscard]] std::string refused(int reason);
template<class Content>
[[nodiscard]] std::string granted(const Content& content)
{
    return JsonWriter().member("rs", 1).member("cn", content).text();
}

// The account whose ticket comes with a request; 0 without a good one.
[[nodiscard]] std::int64_t signedInAccount(World& world, const Query& query);
[[nodiscard]] std::string accountName(World& world, std::int64_t account);
// By its name or its phone number; 0 if there is none.
[[nodiscard]] std::int64_t findAccount(World& world, const std::string& name);
// One that the player has chosen. False where it can't be a password.
[[nodiscard]] bool choosePassword(World& world, std::int64_t account, const std::string& password);
[[nodiscard]] std::string randomWord(int length);
// What QQ's own doors open to. The phone hears it again at each sign-in for as long as the realm runs: it is
// in no save.
void keepQQToken(const World& world, const Query& signIn);

} // namespace realm
