// A lord's heroes, for whoever sends them out or lets them fight. rules/heroes.hpp says what they are worth.
#pragma once

#include "data/player/heroes.hpp"
#include "realm/player.hpp"

namespace realm::heroes {

// By their ids.
[[nodiscard]] std::vector<ServantData> all(const Player& player);
[[nodiscard]] std::optional<ServantData> find(const Player& player, HeroId id);

// Refuses a hero who isn't the lord's, or isn't free.
void sendOut(const Player& player, const std::vector<HeroId>& heroes, ServantState state);
// For those who are out already; SERVANT_STATE_FREE brings them home. Both tell the client.
void setState(const Player& player, const std::vector<HeroId>& heroes, ServantState state);

// Those who are appointed to the gate and at home: they fight when the city is attacked.
[[nodiscard]] std::vector<ServantData> onTheWall(const Player& player);

} // namespace realm::heroes
