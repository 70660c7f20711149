// The lord's own strongholds on the shown map.
#pragma once

#include "data/map/forts.hpp"

[[nodiscard]] const std::map<std::int64_t, BastionData>& strongholds();
// nullptr unless one of them stands there.
[[nodiscard]] const BastionData* strongholdAt(Tile tile);
