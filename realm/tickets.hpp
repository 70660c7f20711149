// What lets in without a password: an account's owner at the game server and at the login server's own pages,
// a lord at the cross server. None is kept, for only this realm can make one.
#pragma once

#include "realm/feature.hpp"

namespace realm {

inline constexpr int SERVER_ID = 1;
inline constexpr std::string_view OWN_HOST = "127.0.0.1";

// Its members of a login's reply. It lasts for days, or until the account gets another password.
void writeTicket(World& world, std::int64_t account, JsonWriter& reply);
// The account that a ticket proves to speak for; 0 if it proves nothing.
[[nodiscard]] std::int64_t accountOf(World& world, const Json& ticket);
// The same, for the ticket that comes with a request for a page.
[[nodiscard]] std::int64_t signedInAccount(World& world, const Query& query);
// All tickets of the account end, but for the one with which its owner asks for that.
void endTickets(World& world, std::int64_t account, const Query& request);

// Where the cross server is, and what lets a lord in there for a short while. It opens no other door.
[[nodiscard]] JsonWriter crossTicketFor(World& world, std::int64_t lord);
// 0 if it proves nothing.
[[nodiscard]] std::int64_t lordOfCrossTicket(World& world, const Json& ticket);

// Where a browser finds the pay server's pages. Other users of the machine can read what it opens, and below
// the realm's own path they could sign in.
[[nodiscard]] std::string pathInBrowsers(const std::string& realmPath);

// Tells nobody by the time it takes how much of it was right.
[[nodiscard]] bool isSameSecret(std::string_view shown, std::string_view genuine);

} // namespace realm
