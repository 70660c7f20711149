#pragma once

#include <vector>

struct Size
{
    int width = 0, height = 0;
};

struct Place
{
    int page = 0, x = 0, y = 0;
};

struct Packing
{
    std::vector<Size> pages;
    std::vector<Place> places; // in the order of the sizes
};

// Lays rectangles on as few pages as it can, with GAP between them and corners on multiples of GAP. A page is
// at most MAX_PAGE wide and high; one larger rectangle gets a page of its own size.
inline constexpr int GAP = 4;
inline constexpr int MAX_PAGE = 2048;

[[nodiscard]] Packing pack(const std::vector<Size>& sizes);
