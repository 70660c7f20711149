/*
 * Holds the pixel work between drawing and files: cairo paints straight into an image's own
 * memory, and finished images are measured, copied, turned into tap masks or written as PNG or
 * JPEG. In memory the colours are multiplied by alpha. The PNG path first makes a copy with plain
 * colours and then spreads those into clear pixels, while the JPEG path hands over the rows as
 * they are. Faults in painting, opening and closing are thrown as runtime_error.
 */
#include "artpack/image.hpp"

#include <algorithm>
#include <cairo.h>
#include <cstdio>
#include <memory>
#include <png.h>
#include <stdexcept>
#include <utility>
// The C library's types have to be known before this one.
#include <jpeglib.h>

namespace {

constexpr int JPEG_QUALITY = 93;
constexpr int BLEED_STEPS = 4; // as wide as the gap between two frames

// Closes the file when a fault is thrown on the way; unique_ptr doesn't call it for null.
struct Close
{
    void operator()(std::FILE* file) const { std::fclose(file); }
};
using File = std::unique_ptr<std::FILE, Close>;

File openForWriting(const std::filesystem::path& path)
{
    File file(std::fopen(path.c_str(), "wb"));
    if (!file)
        throw std::runtime_error("can't write " + path.string());
    return file;
}

// Buffered data may reach the disk only at the close, so a full disk can show up here and nowhere
// earlier. The file is released first, since it is closed even when fclose reports a fault and
// mustn't be closed again.
void closeChecked(File file, const std::filesystem::path& path)
{
    if (std::fclose(file.release()) != 0)
        throw std::runtime_error("can't write " + path.string());
}

// From cairo's form to red, green, blue, alpha in memory order, with colours that no longer hold the alpha.
std::uint32_t straight(std::uint32_t pixel)
{
    const std::uint32_t alpha = pixel >> 24;
    // Besides avoiding a division by zero, this gives clear pixels the value 0, by which bleed
    // knows those that still need a colour.
    if (alpha == 0)
        return 0;
    const auto channel = [=](int shift) {
        // Half the alpha is added to round to the nearest: a channel of 64 at alpha 128 gives 128.
        // The limit catches a colour larger than its alpha.
        return std::min(255U, ((pixel >> shift & 255) * 255 + alpha / 2) / alpha);
    };
    return channel(16) | channel(8) << 8 | channel(0) << 16 | alpha << 24;
}

// Smooth scaling mixes in the colours of clear pixels, so each gets the colour of a neighbour that has one.
void bleed(std::vector<std::uint32_t>& pixels, int width, int height)
{
    // Collected first and written after the whole pass; otherwise a colour found at the left would
    // run along the entire row in one step.
    std::vector<std::pair<std::size_t, std::uint32_t>> found;
    for (int step = 0; step < BLEED_STEPS; ++step) {
        found.clear();
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x) {
                const std::size_t at = static_cast<std::size_t>(y) * width + x;
                // Pixels filled by an earlier step have a colour but no alpha, so they count as
                // coloured here and pass it on: four steps reach four pixels out.
                if (pixels[at] != 0)
                    continue;
                std::uint32_t colour = x > 0 ? pixels[at - 1] : 0;
                if (colour == 0 && x + 1 < width)
                    colour = pixels[at + 1];
                if (colour == 0 && y > 0)
                    colour = pixels[at - width];
                if (colour == 0 && y + 1 < height)
                    colour = pixels[at + width];
                // The alpha is cut off, so the pixel stays invisible. From a black neighbour this
                // leaves 0, which it was before.
                if (colour != 0)
                    found.emplace_back(at, colour & 0xFFFFFF);
            }
        }
        for (const auto& [at, colour] : found)
            pixels[at] = colour;
    }
}

} // namespace

// Starts out wholly clear, as the vector fills itself with zeros. The cast comes before the
// product, so that a large picture doesn't overflow int.
Image::Image(int width, int height)
    : width_(width), height_(height), pixels_(static_cast<std::size_t>(width) * height)
{}

// The pen writes directly into pixels_, so the image mustn't be moved or given other pixels until
// end() has been called.
_cairo* Image::begin()
{
    cairo_surface_t* surface = cairo_image_surface_create_for_data(
        reinterpret_cast<unsigned char*>(pixels_.data()), CAIRO_FORMAT_ARGB32, width_, height_, width_ * 4);
    cairo_t* pen = cairo_create(surface);
    // The pen holds its own reference, so the surface lives on until the pen is destroyed.
    cairo_surface_destroy(surface);
    return pen;
}

void Image::end(_cairo* pen)
{
    // Brings any drawing still pending into the pixels before they are read.
    cairo_surface_flush(cairo_get_target(pen));
    // Cairo keeps the first error in the pen and ignores later drawing, so one check covers
    // everything painted; it has to be read before the pen is gone.
    const cairo_status_t status = cairo_status(pen);
    cairo_destroy(pen);
    if (status != CAIRO_STATUS_SUCCESS)
        throw std::runtime_error(cairo_status_to_string(status));
}

void Image::drawOn(_cairo* pen, double x, double y, double width, double height) const
{
    // cairo reads these pixels only; its interface has no const.
    auto* data = reinterpret_cast<unsigned char*>(const_cast<std::uint32_t*>(pixels_.data()));
    cairo_surface_t* surface =
        cairo_image_surface_create_for_data(data, CAIRO_FORMAT_ARGB32, width_, height_, width_ * 4);
    // Position, scale and source are put back afterwards, so that callers can draw several
    // pictures with one pen.
    cairo_save(pen);
    // Moved before scaling, so that x and y count in the pen's units and not in pixels of this
    // picture.
    cairo_translate(pen, x, y);
    cairo_scale(pen, width / width_, height / height_);
    cairo_set_source_surface(pen, surface, 0, 0);
    // The filter belongs to the source pattern, so it can be set only after the source.
    cairo_pattern_set_filter(cairo_get_source(pen), CAIRO_FILTER_BEST);
    cairo_paint(pen);
    cairo_restore(pen);
    cairo_surface_destroy(surface);
}

Rect Image::visiblePart() const
{
    // Right and bottom lie one past the last visible pixel: columns 3 to 5 give left 3, right 6
    // and a width of 3.
    int left = width_, top = height_, right = 0, bottom = 0;
    for (int y = 0; y < height_; ++y) {
        for (int x = 0; x < width_; ++x) {
            if (row(y)[x] >> 24 == 0)
                continue;
            left = std::min(left, x);
            right = std::max(right, x + 1);
            top = std::min(top, y);
            bottom = y + 1;
        }
    }
    // If nothing is visible, one pixel is returned, so that callers don't get a rectangle without
    // area.
    return right == 0 ? Rect{0, 0, 1, 1} : Rect{left, top, right - left, bottom - top};
}

// Replaces pixels without blending and checks no bounds: the part must lie inside the other image
// and its target inside this one.
void Image::copyFrom(const Image& other, Rect part, int x, int y)
{
    for (int line = 0; line < part.h; ++line)
        std::copy_n(other.row(part.y + line) + part.x, part.w, row(y + line) + x);
}

// One bit a cell, decided by the single pixel in the middle of it; detail that misses the middles
// has no effect.
std::vector<std::uint8_t> tapMask(const Image& image, float scale)
{
    constexpr unsigned SOLID = 128; // ground shadows are fainter and take no taps
    const auto cells = [&](int pixels) {
        // Pixels become units, then cells, rounded up so that a remainder of one unit or more
        // still gets a cell.
        return static_cast<int>((static_cast<float>(pixels) / scale + art::MASK_CELL - 1) / art::MASK_CELL);
    };
    const int columns = cells(image.width()), rows = cells(image.height());
    const std::size_t stride = art::Frame::maskStride(static_cast<float>(image.width()) / scale);
    std::vector<std::uint8_t> mask(stride * rows);
    for (int row = 0; row < rows; ++row) {
        for (int column = 0; column < columns; ++column) {
            // The last cell may reach past the edge, so its middle is held at the last pixel.
            const auto middle = [&](int cell, int end) {
                return std::min(end - 1,
                                static_cast<int>((static_cast<float>(cell) + .5F) * art::MASK_CELL * scale));
            };
            // The leftmost cell is the highest bit: column 10 sets 0x20 in the second byte of its
            // row.
            if (image.row(middle(row, image.height()))[middle(column, image.width())] >> 24 >= SOLID)
                mask[row * stride + column / 8] |= 0x80 >> column % 8;
        }
    }
    return mask;
}

void writePng(const Image& image, const std::filesystem::path& file)
{
    std::vector<std::uint32_t> pixels;
    pixels.reserve(static_cast<std::size_t>(image.width()) * image.height());
    for (int y = 0; y < image.height(); ++y)
        std::transform(image.row(y), image.row(y) + image.width(), std::back_inserter(pixels), straight);
    // Needs the plain colours, where clear pixels are 0, so it follows the conversion. It works on
    // the copy and leaves the image untouched.
    bleed(pixels, image.width(), image.height());

    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.format = PNG_FORMAT_RGBA;
    png.flags = PNG_IMAGE_FLAG_FAST; // no filters: flat drawings get smaller by that, and load twice as fast
    png.width = static_cast<png_uint_32>(image.width());
    png.height = static_cast<png_uint_32>(image.height());
    File out = openForWriting(file);
    // A row length of 0 tells libpng that the rows follow one another without gaps.
    if (png_image_write_to_stdio(&png, out.get(), 0, pixels.data(), 0, nullptr) == 0)
        throw std::runtime_error(file.string() + ": " + png.message);
    closeChecked(std::move(out), file);
}

void writeJpeg(const Image& image, const std::filesystem::path& file)
{
    File out = openForWriting(file);
    jpeg_compress_struct jpeg{};
    jpeg_error_mgr errors{};
    // Set before the compressor is created, since that call may already report errors through it.
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_compress(&jpeg);
    jpeg_stdio_dest(&jpeg, out.get());
    jpeg.image_width = static_cast<JDIMENSION>(image.width());
    jpeg.image_height = static_cast<JDIMENSION>(image.height());
    jpeg.input_components = 4;
    // Takes cairo's bytes as they lie in memory and skips the fourth. The alpha is lost, so clear
    // parts come out as if they lay on black.
    jpeg.in_color_space = JCS_EXT_BGRX;
    // Fills in all settings according to the colour space, so that is given before, and quality
    // and sampling come after or they would be overwritten.
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, JPEG_QUALITY, TRUE);
    jpeg.comp_info[0].h_samp_factor = 1; // full colour detail: roofs and flowers are small
    jpeg.comp_info[0].v_samp_factor = 1;
    jpeg_start_compress(&jpeg, TRUE);
    while (jpeg.next_scanline < jpeg.image_height) {
        auto* line = reinterpret_cast<JSAMPROW>(
            const_cast<std::uint32_t*>(image.row(static_cast<int>(jpeg.next_scanline))));
        jpeg_write_scanlines(&jpeg, &line, 1);
    }
    // Writes what is still buffered and the end mark, so it must come before the file is closed.
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    closeChecked(std::move(out), file);
}
