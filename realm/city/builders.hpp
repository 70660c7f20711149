// New buildings and higher levels, and the two queues of builders that make them.
#pragma once

#include "data/config/buildings.hpp"
#include "realm/player.hpp"

namespace realm {

[[nodiscard]] bool isPlotFor(const Player& player, PlotId plot, const BuildingRow& building);
// That level stands there now, whatever stood before.
void raise(const Player& player, PlotId plot, const BuildingRow& target);

void tellQueues(const Player& player);
// The queues and what they are at. Clients need the list of buildings before it.
void tellJobs(const Player& player);
// Builders who are the city's own workers; the second queue brings its first ones along.
[[nodiscard]] int hiredBuilders(const Player& player);
[[nodiscard]] int buildersAt(const Player& player, PlotId plot);
// Takes up to so many off the queues, which keep their fewest; how many it were.
int recallBuilders(const Player& player, int wanted);

} // namespace realm
