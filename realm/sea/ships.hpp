// A lord's one ship. The dock builds and repairs it, and research makes a greater one of it.
#pragma once

#include "realm/player.hpp"
#include "rules/ocean.hpp"

namespace realm::sea {

struct Ship
{
    const ShipRow* row = nullptr;
    std::int64_t damage = 0;

    [[nodiscard]] std::int64_t hp() const { return row->hp - damage; }
};

[[nodiscard]] std::optional<Ship> findShipOf(const Player& player);
// Refuses a lord who has none.
Ship shipOf(const Player& player);
// Refuses one that is wrecked, or under repair.
Ship seaworthyShipOf(const Player& player);
void damageShip(const Player& player, std::int64_t damage);
// A whole one of that kind takes the place of whatever he had.
void launch(const Player& player, const ShipRow& kind);
// Rebuilds it as far as research has come, if it lies in the harbour.
void refit(const Player& player);

// None where no dock stands.
[[nodiscard]] PlotId dockOf(const Player& player);

} // namespace realm::sea
