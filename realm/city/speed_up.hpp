// Items that take time off whatever is being made, built, studied or healed.
#pragma once

#include "data/config/items.hpp"
#include "realm/player.hpp"

namespace realm {

// Takes as many of the items that a client names as there is use for while so much time is `left`, and
// returns the time that they save. Refuses those made for other work.
[[nodiscard]] Millis useSpeedUps(const Player& player, const Json& item, const Json& count, ItemUse work,
                                 Millis left);

} // namespace realm
