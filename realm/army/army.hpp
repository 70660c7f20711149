// A lord's soldiers and traps. Each is in one place, and these functions are the only way from one to
// another: they tell the client, and keep power and upkeep right. A march and its battle go like this:
//
//     army::sendOut(player, soldiers);                          // the march keeps its own list of them
//     const SoldierCounts noBed = army::wound(player, Place::Away, hurt);
//     army::lose(player, Place::Away, fallen);                  // defenders: Place::Home
//     army::bringHome(player, survivors);
//
// All refuse where a place holds fewer than they name.
#pragma once

#include "net/process.hpp"
#include "realm/player.hpp"
#include "rules/troops.hpp"

namespace realm::army {

enum class Place // as saves know them
{
    Home = 1,
    Away = 2, // on a march, in a stronghold, with an ally
    Wounded = 3,
    Healing = 4
};

[[nodiscard]] SoldierCounts at(const Player& player, Place place);
// Also the kinds of which none are left: a client keeps what a list doesn't name.
[[nodiscard]] SoldierCounts everAt(const Player& player, Place place);
// Those who count as power, and eat.
[[nodiscard]] SoldierCounts fit(const Player& player);

void enlist(const Player& player, const SoldierCounts& soldiers, Process why = Process::Usual);
// Traps stay where they are.
void sendOut(const Player& player, const SoldierCounts& soldiers);
void bringHome(const Player& player, const SoldierCounts& soldiers);
// The highest tiers get the free beds. Returns those who found none and have died; traps never get one.
SoldierCounts wound(const Player& player, Place from, const SoldierCounts& soldiers);
void lose(const Player& player, Place from, const SoldierCounts& soldiers, Process why = Process::Usual);
void transfer(const Player& player, Place from, Place to, const SoldierCounts& soldiers,
              Process why = Process::Usual);

// With those who are being healed.
[[nodiscard]] SoldierCounts inHospital(const Player& player);
[[nodiscard]] std::int64_t beds(const Player& player);
[[nodiscard]] std::int64_t traps(const Player& player);
[[nodiscard]] std::int64_t roomForTraps(const Player& player);

// A client's list of {id, num}. Refuses one that is empty or makes no sense.
[[nodiscard]] SoldierCounts readSoldiers(const Player& player, const Json& list);
// {defId, num}, where a message doesn't take them `asPairs`.
[[nodiscard]] std::vector<JsonWriter> describe(const SoldierCounts& soldiers);

// A hook for whoever keeps marches: how many of the lord's are out.
struct MarchesOut
{
    int (*count)(const Player&);
};

} // namespace realm::army
