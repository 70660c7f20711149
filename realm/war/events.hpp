// Marches to what comes and goes on the map: carriages, bandits, chests and bosses. An attack on a tile goes
// for its event first, so it shares these with exploring.
#pragma once

#include "realm/war/marches.hpp"

namespace realm::war {

// As in a MarchKind.
std::int64_t checkEvent(const Player& player, const March& march);
void departForEvent(const Player& player, March& march);
void arriveAtEvent(Player& player, March& march);
// One march or a rally's strike at the boss of their tile. They are changed but not saved.
void fightBoss(const Player& leader, std::span<March> attackers);

// The march has the carriage to itself, and begins to load.
void beginGathering(const Player& player, March& march);
// The victor's share of what beaten gatherers had, as far as it finds room. They and the carriage are given
// as they were before the battle.
[[nodiscard]] ItemAmounts robGatherers(World& world, const March& beaten, const Event& carriage,
                                       std::int64_t room);

} // namespace realm::war
