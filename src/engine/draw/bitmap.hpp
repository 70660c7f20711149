// Pictures as pixels in memory: reading PNG and JPEG, writing PNG.
#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct Bitmap
{
    int width = 0;
    int height = 0;
    std::vector<std::uint8_t> rgba; // rows from the top; colours are already multiplied by their alpha

    [[nodiscard]] const std::uint8_t* at(int x, int y) const
    {
        return &rgba[(std::size_t(y) * std::size_t(width) + std::size_t(x)) * 4];
    }
};

// `file` is the content of a PNG or JPEG file. A damaged or unreasonably large one gives nothing.
[[nodiscard]] std::optional<Bitmap> readBitmap(std::string_view file);
// Only width and height are filled: reads the head of the file and no pixels.
[[nodiscard]] std::optional<Bitmap> readBitmapSize(std::string_view file);
[[nodiscard]] bool writePng(const Bitmap& image, const std::filesystem::path& path,
                            std::string* problem = nullptr);
