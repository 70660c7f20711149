// The lord's city and land, at home and on the map of the cross-server war. What one server says of them
// never changes what the record holds of the other.
#pragma once

#include "data/player.hpp"
#include "net/content.hpp"

class Session;

// Of which the message speaks.
[[nodiscard]] Domain& domainOf(Session& session, const Content& message);
// Takes its place and size, as far as the message names them.
void takeDomain(Session& session, const Content& message);

// The one on the shown map.
[[nodiscard]] const Domain& shownDomain();
// "6/44": the land that the lord holds there, and the most that he may.
[[nodiscard]] std::string landCountText();
