#pragma once

#include "engine/draw/art_index.hpp"

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

struct _cairo;

struct Rect
{
    int x = 0, y = 0, w = 0, h = 0;
};

// Pixels while a picture is made: ARGB with the colours multiplied by alpha, as cairo draws them.
class Image
{
public:
    Image() = default;
    Image(int width, int height);

    [[nodiscard]] int width() const { return width_; }
    [[nodiscard]] int height() const { return height_; }
    [[nodiscard]] std::uint32_t* row(int y) { return pixels_.data() + static_cast<std::size_t>(y) * width_; }
    [[nodiscard]] const std::uint32_t* row(int y) const
    {
        return pixels_.data() + static_cast<std::size_t>(y) * width_;
    }

    // Calls draw(cairo_t*) on these pixels.
    template<class Draw>
    void paint(Draw draw)
    {
        _cairo* pen = begin();
        draw(pen);
        end(pen);
    }

    // Draws this picture into a rectangle of what the pen draws on.
    void drawOn(_cairo* pen, double x, double y, double width, double height) const;

    // The smallest rectangle that holds everything visible.
    [[nodiscard]] Rect visiblePart() const;
    void copyFrom(const Image& other, Rect part, int x, int y);

private:
    _cairo* begin();
    static void end(_cairo* pen);

    int width_ = 0, height_ = 0;
    std::vector<std::uint32_t> pixels_;
};

// A finished picture with its place in the index; the same one may be known by more names.
struct Picture
{
    art::Frame frame;
    std::vector<std::string> otherNames;
    bool whole = false; // keeps its clear rims
    Image image;
};

// What can be tapped, as art_index.hpp describes it.
[[nodiscard]] std::vector<std::uint8_t> tapMask(const Image& image, float scale);

void writePng(const Image& image, const std::filesystem::path& file);
void writeJpeg(const Image& image, const std::filesystem::path& file);
