// What the tasks ask of the tutorial. The client leads through it; the realm keeps how far it has come.
#pragma once

#include "data/ids.hpp"
#include "realm/player.hpp"

namespace realm {

// The task is told as acceptable, which makes the client begin its chain, until that has been played.
[[nodiscard]] bool awaitsLesson(const Player& player, TaskId task);
// For a task that begins: the lord gets what its lesson is shown with, whether he follows it or not.
void prepareLesson(const Player& player, TaskId task);

} // namespace realm
