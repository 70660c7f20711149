// A report is kept once for all who read the same, for as long as a mail points to it. Each mail brings its
// own head: who won, and who was who.
#pragma once

#include "data/mail_kinds.hpp"
#include "net/ids.hpp"
#include "realm/player.hpp"

namespace realm::reports {

// The answer to a request for it; a battle has its troops as a second one. Gives its number.
[[nodiscard]] std::int64_t keep(const World& world, const JsonWriter& index1, const JsonWriter& index2 = {});

// A battle of the lord's mail as a whole: `share`, `index1` and `index2`. Refuses where he has no such mail.
[[nodiscard]] Json recordOf(const Player& player, MailId mail);

} // namespace realm::reports
