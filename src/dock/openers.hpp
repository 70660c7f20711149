// What the harbour opens of the dock's screens.
#pragma once

namespace dock {

void openRepair();
// The way to the sea for who takes part in a war that is under way; else the choice of sides.
void openSignUp();

} // namespace dock
