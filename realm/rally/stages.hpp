// What the files of the rallies share: lords call one and join it (calling.cpp), it sets off and strikes
// (strike.cpp), and its leader may order otherwise (orders.cpp).
#pragma once

#include "realm/rally/rallies.hpp"

namespace realm::rally {

[[nodiscard]] std::optional<Rally> find(const World& world, std::int64_t id);
[[nodiscard]] bool leads(const war::March& march);
[[nodiscard]] war::March leaderOf(const World& world, const Rally& rally);
// With the speed that it has by now.
void reckonWay(const Config& config, war::March& march);

// --- Telling ---

void sendToAttackers(World& world, const Rally& rally, MsgCode code, JsonWriter content,
                     std::int64_t except = 0);
void sendToDefenders(World& world, const Rally& rally, MsgCode code, JsonWriter content);
// How many rallies his alliance has, and how many threaten him.
void tellCounts(const Player& lord);

// --- For the kinds of marches: see MarchKind ---

std::int64_t checkTarget(const Player& leader, const war::March& march);
[[nodiscard]] bool guardsThrone(const Player& leader, const Cell& cell);
void setOff(Player& leader, war::March& own);
bool tellMembersWhy(const Player& leader, const war::March& own, const Refusal& why);
void leave(const Player& player, war::March& march);
void tellLine(const Player& viewer, const war::March& march, JsonWriter& line);

} // namespace realm::rally
