/*
 * Holds a colour as four 8-bit channels that start out as opaque white, which leaves the other
 * colour unchanged in the product below.
 */
#pragma once

#include <cstdint>

struct Colour
{
    std::uint8_t r = 255;
    std::uint8_t g = 255;
    std::uint8_t b = 255;
    std::uint8_t a = 255;

    // 0xRRGGBB, fully opaque.
    [[nodiscard]] static constexpr Colour hex(std::uint32_t rgb)
    {
        return {std::uint8_t(rgb >> 16), std::uint8_t(rgb >> 8), std::uint8_t(rgb), 255};
    }
    [[nodiscard]] constexpr Colour withAlpha(std::uint8_t alpha) const { return {r, g, b, alpha}; }

    // Each channel of one scaled by the other's: how a tint works.
    friend constexpr Colour operator*(Colour x, Colour y)
    {
        // Adding 127 rounds to the nearest: 128 and 128 give (16384 + 127) / 255 = 64.
        const auto scale = [](int p, int q) { return std::uint8_t((p * q + 127) / 255); };
        return {scale(x.r, y.r), scale(x.g, y.g), scale(x.b, y.b), scale(x.a, y.a)};
    }
    friend constexpr bool operator==(Colour a, Colour b) = default;
};

inline constexpr Colour WHITE{};
