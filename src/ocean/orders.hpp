// What the player tells his lines to do.
#pragma once

#include "model/ocean.hpp"

namespace ocean {

// The one at sea, or else that in the dock. nullptr while he has none.
[[nodiscard]] const ShipRow* fleetShip();

// Sail on, attack, or come home.
void command(const OceanLineData& line, FleetState state, Tile point = {});
// The expedition screen: it puts the fleet to sea, or sends soldiers to a stronghold.
void embark(FleetState state, Tile point);

} // namespace ocean
