// What is paid of a price, in shops that take something off.
#pragma once

#include <cmath>
#include <cstdint>

// Rounded up, but not for the noise of binary fractions: 25 × 0.88 is 22.
[[nodiscard]] inline std::int64_t rebated(double price, double factor)
{
    constexpr double NOISE = 1e-6;
    return std::int64_t(std::ceil(price * factor - NOISE));
}
