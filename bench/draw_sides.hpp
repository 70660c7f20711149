// The same moving picture, drawn in several ways: small turned and tinted sprites from one sheet, into
// memory.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

inline constexpr int SPRITES = 20'000;
inline constexpr int SPRITE_SIDE = 8;
inline constexpr int SHEET_SIDE = 64;
inline constexpr int WIDTH = 1280;
inline constexpr int HEIGHT = 720;

// Where a sprite is at a time, from the lower left.
struct Flight
{
    float x, y;
    float degrees; // clockwise
    std::uint8_t red, green, blue;
    int frame; // which square of the sheet, row by row
};

[[nodiscard]] inline Flight flightOf(int sprite, int time)
{
    const auto wrapped = [](int value, int limit) { return float(value % limit); };
    return {wrapped(sprite * 131 + time * (1 + sprite % 5), WIDTH),
            wrapped(sprite * 71 + time * (1 + sprite % 3), HEIGHT),
            wrapped(sprite * 37 + time * 3, 360),
            std::uint8_t(255 - sprite % 128),
            std::uint8_t(128 + sprite % 127),
            std::uint8_t(255 - sprite % 64),
            sprite % (SHEET_SIDE / SPRITE_SIDE * SHEET_SIDE / SPRITE_SIDE)};
}

// The sheet's pixels, rows from the top, four bytes each.
[[nodiscard]] std::vector<std::uint8_t> sheetPixels();

class Drawer
{
public:
    virtual ~Drawer() = default;
    // Moves all sprites to where they are at that time, draws them and waits until that is done.
    virtual void draw(int time) = 0;
};

[[nodiscard]] std::unique_ptr<Drawer> drawByHand();
[[nodiscard]] std::unique_ptr<Drawer> drawWithSfml();
[[nodiscard]] std::unique_ptr<Drawer> drawWithSdl();
