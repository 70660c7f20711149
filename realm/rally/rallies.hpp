// A rally is marches that wait in their leader's city and then fight as one side. It goes against a boss or
// against any war::Target but plain land, and ends when its leader's march turns home, for whatever reason.
#pragma once

#include "realm/war/marches.hpp"
#include "rules/research.hpp"

namespace realm::rally {

struct Rally
{
    std::int64_t id = 0; // that of its leader's march
    std::int64_t alliance = 0;
    std::int64_t against = 0; // a lord, if any
    std::int64_t mostSoldiers = 0;
    int mostLords = 0;
    Link link = Link::Game; // to whose map it belongs: all that is told of it goes there
};

[[nodiscard]] std::vector<Rally> all(const World& world);
// Those on the map of his connection.
[[nodiscard]] std::vector<Rally> allAround(const Player& lord);
// Refuses one that is over.
[[nodiscard]] Rally require(const World& world, std::int64_t id);
[[nodiscard]] bool waits(const war::March& leaders);
// The lord is its target, or an ally of that.
[[nodiscard]] bool threatens(const Rally& rally, const Player& lord);
// To both sides, with its `teamId`.
void tell(World& world, const Rally& rally, MsgCode code, std::int64_t except = 0);

// A neighbour calls one, if he can, and his allies come.
void callNeighbours(const Player& leader, MarchStatus status, Tile target);

// --- Reinforcements: allies' soldiers who defend a city until one of the two lords sends them home ---

// On the map of his connection, with those on their way.
[[nodiscard]] std::vector<war::March> reinforcementsOf(const Player& host);
// A march's `check`: it goes to the city of another member of the alliance.
std::int64_t checkAllysCity(const Player& player, const war::March& march);

// What the tower's research allows: RALLY_FLAG or AID_FLAG.
[[nodiscard]] std::int64_t capacityOf(const Player& lord, FlagTech flag);
// war::equip with the speed that the expedition screen forecasts: that of an ArmyType, or of none for 0.
void equipAs(int armyType, const Player& player, war::March& march, const Json& content);
// An army as all lists show it.
[[nodiscard]] JsonWriter describeArmy(World& world, const war::March& march, std::string_view name);

} // namespace realm::rally
