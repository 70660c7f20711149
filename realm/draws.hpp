// All that chance gives is a row of the table `draw`, drawn by weight from its pool:
//
//     const DrawRow& prize = draw(player, "wheel");   // prize.place is where the wheel stops
//     give(player, prize.goods, Process::Reward);
//
// What a lord draws next follows from the save, so neither a refusal nor a restart draws anew.
#pragma once

#include "data/config/offers.hpp"
#include "realm/player.hpp"

namespace realm {

// By their places.
[[nodiscard]] std::vector<const DrawRow*> rowsOfPool(const Config& config, std::string_view pool);

// Gives nothing yet: the goods may have to go by mail, or home with an army. `allowed` leaves rows out, such
// as those that are won already; at least one with a weight must remain.
[[nodiscard]] const DrawRow& draw(const Player& player, std::string_view pool,
                                  const std::function<bool(const DrawRow&)>& allowed = {});
// For rules such as "every tenth is rare".
[[nodiscard]] std::int64_t timesDrawn(const Player& player, std::string_view pool);

} // namespace realm
