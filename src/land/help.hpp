// The panels that explain the list of lands and the ways to move a city.
#pragma once

namespace land {

void openLandListHelp();

} // namespace land
