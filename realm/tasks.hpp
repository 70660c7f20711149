// The tasks that lead a lord: one line of them, each with a goal, a reward and a next one.
#pragma once

#include "realm/player.hpp"

namespace realm {

// Something of that kind was done, which a running task may ask for.
void countForTasks(const Player& player, std::string_view kind);

} // namespace realm
