// The two ranks of the ocean war. Each asks the server first.
#pragma once

namespace ocean {

void openForceRank();
// Of the player's own force.
void openMemberRank();

} // namespace ocean
