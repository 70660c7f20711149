// A lord's stamina, the item ENERGY. It comes back point by point up to a limit, which gifts may exceed.
#pragma once

#include <cstdint>

namespace realm {

inline constexpr std::int64_t FULL_ENERGY = 100;

} // namespace realm
