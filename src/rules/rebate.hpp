// What is paid of a price, in shops that take something off.
#pragma once

#include <cmath>
#include <cstdint>

// Rounded up, but not for the noise of binary fractions: 25 × 0.88 is 22.
[[nodiscard]] inline std::int64_t rebated(double price, double factor)
{
    constexpr double NOISE = 1e-6, MOST = 9e18;
    const double paid = std::ceil(price * factor - NOISE);
    return std::abs(paid) < MOST ? std::int64_t(paid) : INT64_MAX; // whatever else a server may say
}
