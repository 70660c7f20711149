// How a march comes from an order. The expedition screen's request does all of this for every kind that has a
// `check`; a feature with requests of its own does it in these steps:
//
//     March march = plan(player, TEAM_WAIT, content);
//     equip(player, march, content);
//     dispatch(player, march, content["captiveCancel"].toBool());
#pragma once

#include "realm/war/marches.hpp"

#include <limits>

namespace realm::war {

// Both refuse what can't be. A comma may end the list of heroes.
[[nodiscard]] Tile readTile(const Json& x, const Json& y);
[[nodiscard]] std::vector<HeroId> readHeroes(std::string_view text);

// From `ox`, `oy`, or else the city, to the building's own tile at `x`, `y`, with the lord in the way.
[[nodiscard]] March plan(const Player& player, MarchStatus status, const Json& content);
// Soldiers, heroes and pet of WORLD_ARMY_DP, and the speed, load and time that follow from them.
void equip(const Player& player, March& march, const Json& content);
// Who goes against a lord loses his own shield, and is asked first.
void dispatch(const Player& player, March& march, bool endsProtection);
void giveUpShield(const Player& player, bool isAgreed);

// That share of the soldiers at home, of each kind alike, as far as one march holds them.
[[nodiscard]] SoldierCounts detach(const Player& lord, double share,
                                   std::int64_t most = std::numeric_limits<std::int64_t>::max());

struct RallyOrder
{
    std::chrono::minutes wait{0}; // of who calls one
    std::int64_t joins = 0;
};

// Takes its price. A tap that comes when the march has just arrived or turned is refused, and costs nothing.
const MarchSpeedRow& buySpeedUp(const Player& player, const March& march, MarchSpeedId id, bool withDiamonds);
// The march `armyUid`, by the way `id`: with its item, or else for diamonds.
void speedUp(Player& player, const Json& content);

// As if the lord's client had sent it; from his city.
[[nodiscard]] std::optional<Refusal> order(const Player& player, MarchStatus status, Tile target,
                                           const SoldierCounts& soldiers, int digs = 0,
                                           RallyOrder rally = {});

} // namespace realm::war
