// What the list of tasks and the daily tasks show alike.
#pragma once

#include "data/player/tasks.hpp"
#include "kit/form.hpp"

namespace tasks {

// Its own, or the building that it is about, as the lord's people build it.
[[nodiscard]] std::string pictureOf(const TaskRow& row);
// Fills LoadingBar_goal and Text_progress: "3/5", or "Wood:3/5 Stone:0/5". A task without conditions has
// none.
void showProgress(const Form& form, const TaskData& task);

} // namespace tasks
