// Outposts on a lord's land of the home map. Soldiers who are moved there count as away: they defend it,
// march from it and come back to it.
#pragma once

#include "realm/map/cells.hpp"
#include "rules/land.hpp"
#include "rules/troops.hpp"

namespace realm::land {

struct Stronghold
{
    std::int64_t id = 0;
    std::int64_t lord = 0;
    Tile tile{};
    std::string name{};
    BastionId level = FIRST_BASTION;
    BastionState state = BASTION_BUILDING;
    Millis ends{0};          // of building or upgrading
    std::int64_t damage = 0; // to its durability, until it is mended
    SoldierCounts soldiers{};
};

[[nodiscard]] std::vector<Stronghold> strongholdsOf(const Player& player);
[[nodiscard]] std::optional<Stronghold> strongholdAt(const World& world, Place place);
// His own, if it is past being built.
[[nodiscard]] std::optional<Stronghold> quartersAt(const Player& player, Place place);
// For more soldiers.
[[nodiscard]] std::int64_t roomIn(const Config& config, const Stronghold& stronghold);

// Saves it, and tells its lord and who sees it.
void keepAndTell(World& world, const Stronghold& stronghold);
// It goes with its land. Its soldiers are in the city again, and a mail tells their lord.
void remove(World& world, const Stronghold& stronghold, bool isRazed);

// Out of the stronghold at that place, or else the city. Refuses where there are fewer.
void sendOut(const Player& player, Place from, const SoldierCounts& soldiers);
// Into the stronghold there; who finds none, or no room in it, is in the city again.
void bringBack(const Player& player, Place to, SoldierCounts soldiers);

} // namespace realm::land
