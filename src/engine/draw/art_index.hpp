#pragma once

// The game's pictures as artpack leaves them: a folder of textures, and `index.txt`, which says where in them
// each picture lies. This header is the whole format, with its reader.
//
// index.txt is UTF-8, one entry a line, fields parted by single blanks:
//
//   cairnhold-art 1
//   texture <file> <width> <height>
//   frame <name> <x> <y> <w> <h> <left> <top> <width> <height> <scale> [air=<n>] [slice=<x>,<y>] [mask=<hex>]
//
// A frame belongs to the texture above it. Names are paths without ending, such as `ui/button-gold`,
// `icon/food` or `building/market-2-west`; several names may share one place. They are sorted within a
// texture only.
//
//   x y w h        rectangle in the texture, in its pixels
//   left top       where that rectangle lies in the whole picture, in the same pixels: clear rims are cut off
//   width height   the whole picture in units (one unit is one pixel of a 1280 × 720 screen)
//   scale          pixels of the texture for one unit
//   air            clear border around the widget's rectangle, for shadow and lip: draw the picture this much
//                  larger on every side than the widget
//   slice          what stays unstretched, from the left and right edge and from the top and bottom, in units
//                  and counted from the whole picture's edge (air included). Such pictures keep their clear
//                  rims (left = top = 0). Without it a picture is never stretched, only scaled as a whole
//   mask           what can be tapped: one bit for each cell of 4 × 4 units of the whole picture, rows from
//                  the top, each row filled up to whole bytes, the highest bit first
//
// Textures ending in .png have straight (not premultiplied) alpha, and clear pixels carry the colour of their
// neighbours. Those ending in .jpg are opaque. Frames lie on multiples of 4 and at least 4 pixels apart, so
// the first two mipmaps are clean too: switch them on (GL_TEXTURE_MAX_LEVEL 2), icons are drawn down to a
// fifth.

#include <charconv>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace art {

inline constexpr std::string_view HEADER = "cairnhold-art 1";
inline constexpr int MASK_CELL = 4;

struct Texture
{
    std::string file;
    int width = 0;
    int height = 0;
};

struct Frame
{
    std::string name;
    int texture = 0;
    int x = 0, y = 0, w = 0, h = 0;
    int left = 0, top = 0;
    float width = 0, height = 0;
    float scale = 1;
    float air = 0;
    bool sliced = false;
    float sliceX = 0, sliceY = 0;
    std::vector<std::uint8_t> mask;

    // Whether a tap at this place hits the picture; in units from its upper left corner. Without a mask all
    // of it does.
    [[nodiscard]] bool hit(float px, float py) const
    {
        if (px < 0 || py < 0 || px >= width || py >= height)
            return false;
        if (mask.empty())
            return true;
        const auto column = static_cast<std::size_t>(px) / MASK_CELL;
        const auto row = static_cast<std::size_t>(py) / MASK_CELL;
        return (mask[row * maskStride(width) + column / 8] >> (7 - column % 8) & 1) != 0;
    }

    [[nodiscard]] static std::size_t maskStride(float width)
    {
        const auto cells = (static_cast<std::size_t>(width) + MASK_CELL - 1) / MASK_CELL;
        return (cells + 7) / 8;
    }
};

struct Index
{
    std::vector<Texture> textures;
    std::vector<Frame> frames;
};

namespace detail {

// One line, taken apart from the left.
class Fields
{
public:
    explicit Fields(std::string_view line) : rest_(line) {}

    std::string_view next(char end = ' ')
    {
        const auto at = rest_.find(end);
        const std::string_view field = rest_.substr(0, at);
        rest_ = at == std::string_view::npos ? std::string_view{} : rest_.substr(at + 1);
        return field;
    }

    template<class Number>
    void read(Number& value, char end = ' ')
    {
        const std::string_view field = next(end);
        good_ = good_ && std::from_chars(field.data(), field.data() + field.size(), value).ec == std::errc{};
    }

    [[nodiscard]] bool good() const { return good_; }
    [[nodiscard]] bool empty() const { return rest_.empty(); }

private:
    std::string_view rest_;
    bool good_ = true;
};

inline std::vector<std::uint8_t> readHex(std::string_view text)
{
    std::vector<std::uint8_t> bytes(text.size() / 2);
    for (std::size_t i = 0; i < bytes.size(); ++i)
        std::from_chars(text.data() + 2 * i, text.data() + 2 * i + 2, bytes[i], 16);
    return bytes;
}

inline bool readFrame(Fields fields, Frame& frame)
{
    frame.name = fields.next();
    for (int* value : {&frame.x, &frame.y, &frame.w, &frame.h, &frame.left, &frame.top})
        fields.read(*value);
    for (float* value : {&frame.width, &frame.height, &frame.scale})
        fields.read(*value);
    while (!fields.empty()) {
        const std::string_view key = fields.next('=');
        if (key == "air") {
            fields.read(frame.air);
        } else if (key == "slice") {
            frame.sliced = true;
            fields.read(frame.sliceX, ',');
            fields.read(frame.sliceY);
        } else if (key == "mask") {
            frame.mask = readHex(fields.next());
        } else {
            fields.next();
        }
    }
    const std::size_t rows = (static_cast<std::size_t>(frame.height) + MASK_CELL - 1) / MASK_CELL;
    return fields.good() &&
           (frame.mask.empty() || frame.mask.size() == rows * Frame::maskStride(frame.width));
}

} // namespace detail

// Nothing, if the text isn't an index of this version or a line of it is damaged.
[[nodiscard]] inline std::optional<Index> readIndex(std::string_view text)
{
    detail::Fields lines(text);
    if (lines.next('\n') != HEADER)
        return std::nullopt;
    Index index;
    while (!lines.empty()) {
        detail::Fields fields(lines.next('\n'));
        const std::string_view kind = fields.next();
        if (kind == "texture") {
            Texture& texture = index.textures.emplace_back();
            texture.file = fields.next();
            fields.read(texture.width);
            fields.read(texture.height);
            if (!fields.good())
                return std::nullopt;
        } else if (kind == "frame") {
            Frame& frame = index.frames.emplace_back();
            frame.texture = static_cast<int>(index.textures.size()) - 1;
            if (frame.texture < 0 || !detail::readFrame(fields, frame))
                return std::nullopt;
        }
    }
    return index;
}

} // namespace art
