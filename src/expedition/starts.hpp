// Where a march can leave from, and the way from there to the expedition screen.
#pragma once

#include "game/open/marches.hpp"

namespace expedition {

struct Start
{
    std::string name;
    Tile ori;
    SoldierCounts army;                      // without traps
    std::optional<BastionData> stronghold{}; // none for the city
};
[[nodiscard]] Start cityStart();
[[nodiscard]] Start startAt(const BastionData& stronghold);

// The plan has its target and its status. Most marches ask the server for their path first.
void leaveFrom(const Start& start, MarchPlan plan);
void openStartPicker(const MarchPlan& plan);

// The dialog that leads to another slot, or a tip where nothing would add one.
void showSlotsAreFull();

} // namespace expedition
