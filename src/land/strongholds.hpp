// What the screens of the lord's strongholds share.
#pragma once

#include "model/strongholds.hpp"
#include "rules/land.hpp"

namespace land {

// "(2/3)": how many he has, and may have.
[[nodiscard]] std::string strongholdCountText();

// The row of the tile on the shown map.
[[nodiscard]] const LandRow& landAt(Tile tile);

void openUpgrade(const BastionData& stronghold);

} // namespace land
