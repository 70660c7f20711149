/*
 * Turns a table of names into icon pictures 64 units wide. The table is read whole first; then
 * each row's main picture comes from the emoji font or from a group of an SVG drawing, is tinted
 * if the row asks for it, is laid on a piece of the interface if one is named, and at last gets a
 * small second picture in its corner. That order matters: the tint reaches the main picture alone,
 * and the corner covers what lies below it. One open font serves the whole table, and a fault in
 * one row throws and ends the whole call.
 */
#include "artpack/drawing.hpp"

#include <cairo.h>
#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include <harfbuzz/hb-ft.h>

#include <algorithm>
#include <map>
#include <memory>
#include <sstream>
#include <stdexcept>

namespace {

constexpr int SIZE = 136;        // pixels of an icon: the font's own pictures are 136 wide, so none is scaled
constexpr float UNITS = 64;      // the same in units
constexpr double ON_PIECE = .62; // size of an icon that lies on a piece of the interface
constexpr double SMALL = .52;    // size of a second one in the lower right corner
constexpr double RIM = 5;        // pixels of light around it, which part it from the first
constexpr std::uint32_t CREAM = 0xFFFFF6E0;

// One row of the table, still as words: a picture that doesn't exist is noticed when it is drawn,
// not when it is read.
struct Icon
{
    // Not empty in any row that readTable returns; the first is the main name.
    std::vector<std::string> names;
    std::string main, corner; // an emoji, or a group of a drawing: "signs.svg#tick"
    std::string piece;
    // Red, green and blue as 0xRRGGBB; colour() ignores the bits above them.
    std::optional<std::uint32_t> tint;
};

// A row such as "yes ok = signs.svg#tick on=button.svg tint=ff0000" gives two names, a main
// picture, the piece button.svg and a red tint.
std::vector<Icon> readTable(const std::filesystem::path& table)
{
    std::vector<Icon> icons;
    std::istringstream lines(readFile(table));
    int number = 0;
    for (std::string line; std::getline(lines, line);) {
        // Counted before empty rows are skipped, so that the number in a message is that of the
        // line in the file.
        ++number;
        std::istringstream words(line);
        Icon icon;
        std::string word;
        while (words >> word && word != "=" && word.front() != '#')
            icon.names.push_back(word);
        // Blank lines and comments end up here, as no name came before their end or their #.
        if (icon.names.empty())
            continue;
        words >> icon.main;
        // These words may come in any order; of several without a known prefix, the last one
        // becomes the corner. A tint that doesn't start with a hexadecimal number makes stoul
        // throw.
        while (words >> word) {
            if (word.starts_with("on="))
                icon.piece = word.substr(3);
            else if (word.starts_with("tint="))
                icon.tint = static_cast<std::uint32_t>(std::stoul(word.substr(5), nullptr, 16));
            else
                icon.corner = word;
        }
        if (icon.main.empty())
            throw std::runtime_error(table.string() + ":" + std::to_string(number) +
                                     ": a name needs a picture");
        icons.push_back(std::move(icon));
    }
    return icons;
}

// Fontconfig answers with the nearest font it has, which may be another one than was asked for;
// the check for colour in EmojiFont turns away a plain substitute.
std::string emojiFile()
{
    const std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)> wanted(
        FcNameParse(reinterpret_cast<const FcChar8*>("Noto Color Emoji")), FcPatternDestroy);
    FcConfigSubstitute(nullptr, wanted.get(), FcMatchPattern);
    FcDefaultSubstitute(wanted.get());
    FcResult result = FcResultMatch;
    const std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)> found(
        FcFontMatch(nullptr, wanted.get(), &result), FcPatternDestroy);
    FcChar8* file = nullptr;
    if (!found || FcPatternGetString(found.get(), FC_FILE, 0, &file) != FcResultMatch)
        throw std::runtime_error("the font Noto Color Emoji isn't installed");
    // The text belongs to the pattern, so it is copied into the result before the pattern is
    // destroyed.
    return reinterpret_cast<const char*>(file);
}

// Owns the FreeType face and the HarfBuzz font made from it; both must stand at the same size, as
// one chooses the glyph and the other loads it.
class EmojiFont
{
public:
    EmojiFont()
    {
        const std::string file = emojiFile();
        // The pictures are bitmaps of fixed sizes, so a size is selected by its index instead of
        // being set freely. This comes before the shaper is made, which takes its scale from the
        // face.
        if (FT_Init_FreeType(&library_) != 0 || FT_New_Face(library_, file.c_str(), 0, &face_) != 0 ||
            !FT_HAS_COLOR(face_) || FT_Select_Size(face_, 0) != 0)
            throw std::runtime_error(file + " holds no coloured pictures");
        shaper_ = hb_ft_font_create_referenced(face_);
    }
    ~EmojiFont()
    {
        // The shaper refers to the face and the face to the library, so they go in the reverse
        // order of their making.
        hb_font_destroy(shaper_);
        FT_Done_Face(face_);
        FT_Done_FreeType(library_);
    }
    EmojiFont(const EmojiFont&) = delete;
    EmojiFont& operator=(const EmojiFont&) = delete;

    // One picture, in the middle of its square; several characters may join into one.
    [[nodiscard]] Image draw(const std::string& emoji)
    {
        const std::unique_ptr<hb_buffer_t, decltype(&hb_buffer_destroy)> text(hb_buffer_create(),
                                                                              hb_buffer_destroy);
        hb_buffer_add_utf8(text.get(), emoji.data(), static_cast<int>(emoji.size()), 0, -1);
        hb_buffer_guess_segment_properties(text.get());
        hb_shape(shaper_, text.get(), nullptr, 0);
        unsigned count = 0;
        const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(text.get(), &count);
        // Shaping has replaced the characters by glyph numbers: two letters of a flag, for
        // example, become one glyph. More than one means that they didn't join, and 0 is the
        // font's sign for a missing character. An empty text gives a count of 0 and stops before
        // glyphs is read.
        if (count != 1 || glyphs->codepoint == 0 ||
            FT_Load_Glyph(face_, glyphs->codepoint, FT_LOAD_COLOR) != 0)
            throw std::runtime_error("the emoji font has no single picture for " + emoji);
        // This bitmap lives in the face and is overwritten by the next glyph loaded, so its pixels
        // are copied out. They are already multiplied by alpha, as Image wants them.
        const FT_Bitmap& bitmap = face_->glyph->bitmap;
        if (bitmap.pixel_mode != FT_PIXEL_MODE_BGRA)
            throw std::runtime_error("the emoji font has no coloured picture for " + emoji);
        const int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
        Image glyph(width, height);
        // Rows are found by the pitch, which counts bytes and may be more than four times the
        // width.
        for (int y = 0; y < height; ++y)
            std::copy_n(reinterpret_cast<const std::uint32_t*>(bitmap.buffer + y * bitmap.pitch), width,
                        glyph.row(y));
        Image image(SIZE, SIZE);
        // A bitmap of 136 by 128 lands 4 pixels from the top; one that is too large loses its
        // right and lower parts, which keeps copyFrom inside both images.
        image.copyFrom(glyph, {0, 0, std::min(width, SIZE), std::min(height, SIZE)},
                       std::max(0, SIZE - width) / 2, std::max(0, SIZE - height) / 2);
        return image;
    }

private:
    FT_Library library_ = nullptr;
    FT_Face face_ = nullptr;
    hb_font_t* shaper_ = nullptr;
};

// Keeps light and shade, and takes the colour from the tint.
void colour(Image& image, std::uint32_t tint)
{
    for (int y = 0; y < image.height(); ++y) {
        for (std::uint32_t* pixel = image.row(y); pixel != image.row(y) + image.width(); ++pixel) {
            const std::uint32_t alpha = *pixel >> 24;
            // The weights add up to 256, so the shift brings the sum back to 0 to 255. As the
            // colours hold the alpha, light runs from 0 to alpha, and middle grey is half the
            // alpha.
            const std::uint32_t light =
                ((*pixel >> 16 & 255) * 77 + (*pixel >> 8 & 255) * 151 + (*pixel & 255) * 28) >> 8;
            std::uint32_t mixed = alpha << 24;
            for (const int shift : {0, 8, 16}) {
                // Middle grey becomes the tint itself, darker and lighter tones lead to its shade and to
                // white.
                const std::uint32_t wanted = tint >> shift & 255;
                const std::uint32_t half = alpha / 2;
                // With alpha 255 and a tint channel of 200, light 64 gives 100, light 127 gives
                // 199 and light 255 gives 255.
                const std::uint32_t value =
                    light <= half ? wanted * light * 2 / 255
                                  : wanted * alpha / 255 + (255 - wanted) * (light - half) * 2 / 255;
                // Rounding can pass the alpha: a tint channel of 0 with light and alpha at 255
                // gives 256, which would spill into the next channel.
                mixed |= std::min(value, alpha) << shift;
            }
            *pixel = mixed;
        }
    }
}

// The shape in one opaque colour with hard edges: faint pixels such as soft shadows drop out, so
// that they don't widen the rim.
Image outline(const Image& image)
{
    Image flat(image.width(), image.height());
    for (int y = 0; y < image.height(); ++y)
        std::transform(image.row(y), image.row(y) + image.width(), flat.row(y),
                       [](std::uint32_t pixel) { return pixel >> 24 >= 128 ? CREAM : 0; });
    return flat;
}

// The small picture is about 71 pixels wide and starts at about 63, which leaves 2.5 pixels at the
// right and below: half the rim fits there, the rest is cut off.
void addCorner(Image& image, const Image& corner)
{
    const double size = SIZE * SMALL, at = SIZE - size - RIM / 2;
    image.paint([&](cairo_t* pen) {
        const Image rim = outline(corner);
        // Eight shifted copies of the flat shape make the rim. The diagonal ones move by .7 both
        // ways, which is again about one RIM in length.
        for (const auto& [x, y] :
             {std::pair(-1., 0.), {1., 0.}, {0., -1.}, {0., 1.}, {-.7, -.7}, {.7, -.7}, {-.7, .7}, {.7, .7}})
            rim.drawOn(pen, at + x * RIM, at + y * RIM, size, size);
        corner.drawOn(pen, at, at, size, size);
    });
}

// A piece of the interface, as large as an icon without the clear border that its shadow needs.
Image ground(const std::filesystem::path& file)
{
    Source source;
    source.file = file;
    source.scale = 2;
    const Picture piece = std::move(drawSource(source).at(0));
    // For a piece 80 units wide with 8 of air, grown is 170 pixels; it starts at -17, so exactly
    // the air falls outside the icon. Width and height grow alike, so the piece has to be square.
    const double grown = SIZE * piece.frame.width / (piece.frame.width - 2 * piece.frame.air);
    Image image(SIZE, SIZE);
    image.paint(
        [&](cairo_t* pen) { piece.image.drawOn(pen, (SIZE - grown) / 2, (SIZE - grown) / 2, grown, grown); });
    return image;
}

Image drawGroup(const std::filesystem::path& folder, const std::string& what)
{
    // "signs.svg#tick" splits into the file "signs.svg" and the layer "tick". Without a # both
    // cuts are held at the end of the text, which leaves the layer empty instead of making substr
    // throw.
    const std::size_t mark = std::min(what.find('#'), what.size());
    Source source;
    source.file = folder / what.substr(0, mark);
    source.layer = what.substr(std::min(mark + 1, what.size()));
    source.scale = SIZE / UNITS;
    return std::move(drawSource(source).at(0).image);
}

} // namespace

std::vector<Picture> drawIcons(const std::filesystem::path& table)
{
    // Opened before the table is read, so the font is needed even if all rows use drawings.
    EmojiFont font;
    const auto draw = [&](const std::string& what) {
        return what.find(".svg") == std::string::npos ? font.draw(what)
                                                      : drawGroup(table.parent_path(), what);
    };
    std::map<std::string, Image> grounds;
    std::vector<Picture> pictures;
    for (const Icon& icon : readTable(table)) {
        Picture& picture = pictures.emplace_back();
        Image main = draw(icon.main);
        if (icon.tint)
            colour(main, *icon.tint);
        if (icon.piece.empty()) {
            picture.image = std::move(main);
        } else {
            if (!grounds.contains(icon.piece))
                grounds[icon.piece] = ground(table.parent_path() / icon.piece);
            // A copy, so that what is painted on it doesn't show up on the next icon with the same
            // piece.
            picture.image = grounds[icon.piece];
            picture.image.paint([&](cairo_t* pen) {
                constexpr double SIDE = SIZE * ON_PIECE;
                main.drawOn(pen, (SIZE - SIDE) / 2, (SIZE - SIDE) / 2, SIDE, SIDE);
            });
        }
        if (!icon.corner.empty())
            addCorner(picture.image, draw(icon.corner));
        picture.frame.width = picture.frame.height = UNITS;
        // 136 pixels over 64 units make 2.125 pixels a unit.
        picture.frame.scale = SIZE / UNITS;
        picture.frame.name = "icon/" + icon.names.front();
        picture.otherNames.assign(icon.names.begin() + 1, icon.names.end());
    }
    return pictures;
}
