/*
 * Turns PNG and JPEG data into RGBA pixels with premultiplied alpha, and such pixels back into a
 * PNG file. The first two bytes choose the decoder; both decoders check the size from the head
 * before they reserve memory for pixels, and stop there if only the size is wanted. A failure on
 * the way gives nothing rather than a partly filled picture.
 */
#include "engine/draw/bitmap.hpp"

#include "engine/io/files.hpp"

#include <memory>
#include <png.h>
#include <turbojpeg.h>

namespace {

// At this limit a picture takes 8192 × 8192 × 4 bytes, which is 256 MiB.
constexpr int LARGEST_SIDE = 8192;

void premultiply(std::vector<std::uint8_t>& rgba)
{
    for (std::size_t i = 0; i < rgba.size(); i += 4) {
        const unsigned alpha = rgba[i + 3];
        // Times 257 and shifted by 16 stands in for a rounded division by 255: 200 at alpha 128
        // gives 6611968 >> 16 = 100. The largest sum still fits 32 bits.
        for (std::size_t channel = i; channel < i + 3; ++channel)
            rgba[channel] = std::uint8_t((rgba[channel] * alpha * 257u + 32768u) >> 16);
    }
}

bool reasonable(int width, int height)
{
    return width > 0 && height > 0 && width <= LARGEST_SIDE && height <= LARGEST_SIDE;
}

std::optional<Bitmap> readPng(std::string_view file, bool withPixels)
{
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    const std::unique_ptr<png_image, void (*)(png_image*)> freed(&png, png_image_free);
    if (!png_image_begin_read_from_memory(&png, file.data(), file.size()) ||
        !reasonable(int(png.width), int(png.height)))
        return std::nullopt;
    Bitmap image{int(png.width), int(png.height), {}};
    if (!withPixels)
        return image;
    // Has to be asked before the format is overwritten. Files without alpha get 255 everywhere and
    // need no multiplying.
    const bool clear = (png.format & PNG_FORMAT_FLAG_ALPHA) != 0;
    png.format = PNG_FORMAT_RGBA;
    image.rgba.resize(PNG_IMAGE_SIZE(png));
    if (!png_image_finish_read(&png, nullptr, image.rgba.data(), 0, nullptr))
        return std::nullopt;
    if (clear)
        premultiply(image.rgba);
    return image;
}

std::optional<Bitmap> readJpeg(std::string_view file, bool withPixels)
{
    const std::unique_ptr<void, int (*)(tjhandle)> reader(tjInitDecompress(), tjDestroy);
    const auto* bytes = reinterpret_cast<const unsigned char*>(file.data());
    Bitmap image;
    int sampling = 0;
    int space = 0;
    if (tjDecompressHeader3(reader.get(), bytes, file.size(), &image.width, &image.height, &sampling,
                            &space) != 0 ||
        !reasonable(image.width, image.height))
        return std::nullopt;
    if (!withPixels)
        return image;
    image.rgba.resize(std::size_t(image.width) * std::size_t(image.height) * 4);
    if (tjDecompress2(reader.get(), bytes, file.size(), image.rgba.data(), image.width, 0, image.height,
                      TJPF_RGBA, 0) != 0)
        return std::nullopt;
    return image;
}

std::optional<Bitmap> read(std::string_view file, bool withPixels)
{
    return file.starts_with("\xFF\xD8") ? readJpeg(file, withPixels) : readPng(file, withPixels);
}

} // namespace

std::optional<Bitmap> readBitmap(std::string_view file)
{
    return read(file, true);
}
std::optional<Bitmap> readBitmapSize(std::string_view file)
{
    return read(file, false);
}

bool writePng(const Bitmap& image, const std::filesystem::path& path, std::string* problem)
{
    // PNG keeps colours as they are before they are multiplied by their alpha.
    std::vector<std::uint8_t> straight = image.rgba;
    for (std::size_t i = 0; i < straight.size(); i += 4) {
        const unsigned alpha = straight[i + 3];
        // At alpha 0 there is nothing to divide by, and at 255 nothing would change. Rounding
        // loses a little: 200 at alpha 128 was stored as 100 and returns as (25500 + 64) / 128 =
        // 199.
        for (std::size_t channel = i; channel < i + 3 && alpha != 0 && alpha != 255; ++channel)
            straight[channel] = std::uint8_t(std::min(255u, (straight[channel] * 255u + alpha / 2) / alpha));
    }
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = png_uint_32(image.width);
    png.height = png_uint_32(image.height);
    png.format = PNG_FORMAT_RGBA;
    png.flags = PNG_IMAGE_FLAG_FAST;
    png_alloc_size_t length = PNG_IMAGE_PNG_SIZE_MAX(png);
    std::string file(length, '\0');
    if (!png_image_write_to_memory(&png, file.data(), &length, 0, straight.data(), 0, nullptr)) {
        if (problem)
            *problem = png.message;
        return false;
    }
    // The buffer was made for the worst case; length now holds the bytes really written.
    file.resize(length);
    return writeFile(path, file, FileAccess::Everybody, problem);
}
