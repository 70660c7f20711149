// The wheel for points.
#pragma once

#include <cstdint>

inline constexpr std::int64_t POINTS_OF_A_SPIN = 200;
inline constexpr int TOO_FEW_POINTS = 568; // `alertId` of the answer to a spin
