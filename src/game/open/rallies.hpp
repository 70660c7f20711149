// Ways to the rallies. The board with the tower's research is openConvergeView (backpack.hpp).
#pragma once

#include "game/open/marches.hpp"

// The board without the tower's research, in any scene.
inline constinit Opener<> openAllianceRallies;
// One that the lord's alliance has called.
inline constinit Opener<RallyId> openRallyDetail;
// Asks how long it shall wait, and opens the expedition screen; a captive gets a tip. The status is TEAM_WAIT
// or THRONE_TEAM_WAIT.
inline constinit Opener<Tile, MarchStatus, TeamType> callRally;
