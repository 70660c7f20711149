// What the screens of the lord's strongholds share.
#pragma once

#include "rules/land.hpp"

namespace land {

// Of the shown map.
[[nodiscard]] const std::map<std::int64_t, BastionData>& strongholds();
// nullptr unless one of the lord's stands there.
[[nodiscard]] const BastionData* strongholdAt(Tile tile);
// "(2/3)": how many he has, and may have.
[[nodiscard]] std::string strongholdCountText();

// The row of the tile on the shown map.
[[nodiscard]] const LandRow& landAt(Tile tile);

void openUpgrade(const BastionData& stronghold);

} // namespace land
