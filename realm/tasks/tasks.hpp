// What the kinds of tasks have in common.
#pragma once

#include "data/config/tasks.hpp"
#include "realm/deeds.hpp"

namespace realm::tasks {

// In place of the same task, if the lord has it.
void begin(const Player& player, const TaskRow& row);
[[nodiscard]] Progress progressOf(const Player& player, const TaskRow& row);
// Until he claims it.
[[nodiscard]] bool hasTask(const Player& player, const TaskRow& row);
// As messages carry it. One that the lord doesn't have counts as claimed.
[[nodiscard]] JsonWriter describe(const Player& player, const TaskRow& row);
// How much of what a goal asks for he did on those days.
[[nodiscard]] std::int64_t doneFor(const Player& player, const Goal& goal, Days days = {});

} // namespace realm::tasks
