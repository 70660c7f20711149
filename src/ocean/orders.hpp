// What the player tells his lines to do.
#pragma once

#include "model/ocean.hpp"

namespace ocean {

// Sail on, attack, or come home.
void command(const OceanLineData& line, FleetState state, Tile point = {});
// The expedition screen: it puts the fleet to sea, or sends soldiers to a stronghold.
void embark(FleetState state, Tile point);

} // namespace ocean
