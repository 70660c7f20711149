#include "artpack/drawing.hpp"

#include <cairo.h>
#include <librsvg/rsvg.h>

#include <cmath>
#include <cstdlib>
#include <memory>
#include <stdexcept>

namespace {

struct Release
{
    void operator()(gpointer object) const { g_object_unref(object); }
    void operator()(GError* error) const { g_error_free(error); }
};
template<class Type>
using Owned = std::unique_ptr<Type, Release>;

[[noreturn]] void fail(const std::filesystem::path& file, GError* error)
{
    const Owned<GError> owned(error);
    throw std::runtime_error(file.string() + ": " + owned->message);
}

// Hides everything but one group.
std::string styleFor(const std::string& layer)
{
    return layer.empty() ? "" : "svg > :not(#" + layer + "):not(defs) { display: none }";
}

// What a piece of the interface says of itself in its first line: data-air="20" data-slice="46 46".
void readStretching(const std::string& head, art::Frame& frame)
{
    const auto value = [&](const std::string& name) -> const char* {
        const std::size_t at = head.find(name + "=\"");
        return at == std::string::npos ? nullptr : head.c_str() + at + name.size() + 2;
    };
    if (const char* air = value("data-air"))
        frame.air = std::strtof(air, nullptr);
    if (const char* slice = value("data-slice")) {
        char* second = nullptr;
        frame.sliced = true;
        frame.sliceX = std::strtof(slice, &second);
        frame.sliceY = std::strtof(second, nullptr);
    }
}

std::vector<Picture> cut(const Picture& whole, int tiles)
{
    std::vector<Picture> pictures;
    const int width = whole.image.width() / tiles, height = whole.image.height() / tiles;
    for (int tile = 0; tile < tiles * tiles; ++tile) {
        Picture& picture = pictures.emplace_back();
        picture.frame = whole.frame;
        picture.frame.name += std::to_string(tile + 1);
        picture.frame.width /= static_cast<float>(tiles);
        picture.frame.height /= static_cast<float>(tiles);
        picture.image = Image(width, height);
        picture.image.copyFrom(whole.image, {tile % tiles * width, tile / tiles * height, width, height}, 0,
                               0);
    }
    return pictures;
}

} // namespace

std::string drawingVersion()
{
    return std::string(ARTPACK_VERSION) + " librsvg " + std::to_string(rsvg_major_version) + "." +
           std::to_string(rsvg_minor_version) + "." + std::to_string(rsvg_micro_version);
}

Drawing drawSvg(const std::filesystem::path& file, float scale, const std::string& style,
                const std::optional<Rect>& crop)
{
    const Owned<GFile> source(g_file_new_for_path(file.c_str()));
    GError* error = nullptr;
    const Owned<RsvgHandle> svg(
        rsvg_handle_new_from_gfile_sync(source.get(), RSVG_HANDLE_FLAG_UNLIMITED, nullptr, &error));
    if (!svg)
        fail(file, error);
    if (!style.empty() && !rsvg_handle_set_stylesheet(
                              svg.get(), reinterpret_cast<const guint8*>(style.data()), style.size(), &error))
        fail(file, error);

    double width = 0, height = 0;
    if (!rsvg_handle_get_intrinsic_size_in_pixels(svg.get(), &width, &height))
        return {};
    const Rect part = crop.value_or(Rect{0, 0, static_cast<int>(width), static_cast<int>(height)});
    const auto pixels = [=](int units) {
        return static_cast<int>(std::ceil(static_cast<float>(units) * scale));
    };
    Image image(pixels(part.w), pixels(part.h));
    image.paint([&](cairo_t* pen) {
        const RsvgRectangle place{-part.x * scale, -part.y * scale, width * scale, height * scale};
        if (!rsvg_handle_render_document(svg.get(), pen, &place, &error))
            fail(file, error);
    });
    return {std::move(image), part.w, part.h};
}

std::vector<Picture> drawSource(const Source& source)
{
    if (source.file.extension() == ".txt")
        return drawIcons(source.file);
    Picture picture;
    picture.frame.name = source.name;
    picture.frame.scale = source.scale;
    picture.whole = source.whole;
    Drawing drawing = drawSvg(source.file, source.scale, styleFor(source.layer), source.crop);
    if (drawing.width == 0)
        return {};
    picture.image = std::move(drawing.image);
    picture.frame.width = static_cast<float>(drawing.width);
    picture.frame.height = static_cast<float>(drawing.height);
    const std::string text = readFile(source.file);
    readStretching(text.substr(0, text.find('>')), picture.frame);
    if (source.mask)
        picture.frame.mask = tapMask(picture.image, source.scale);
    if (source.tiles > 0)
        return cut(picture, source.tiles);
    std::vector<Picture> one;
    one.push_back(std::move(picture));
    return one;
}
