/*
 * Finds a font for each character, shapes text into glyphs and keeps drawn glyphs on texture
 * pages. Faces asks fontconfig for files and opens each for HarfBuzz, which shapes, and for
 * FreeType, which draws, on the same bytes in memory. shape() gives glyph numbers and places as
 * parts of the font size; glyphImage() draws a glyph at its real size when first asked and later
 * answers from Pages. Faces stay for good, but tidyGlyphPages() can drop all pages, so whoever
 * keeps a GlyphImage has to watch glyphPagesAge().
 */
#include "engine/draw/faces.hpp"

#include "engine/base/log.hpp"
#include "engine/base/text.hpp"
#include "engine/draw/texture.hpp"

#include <array>
#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include <hb-ot.h>
#include <hb.h>
#include <memory>
#include <string>
#include <unicode/uscript.h>
#include <unordered_map>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

// One font in two views: `font` knows the characters and shapes them, `drawn` renders. `drawn`
// stays null if FreeType can't open the file, and its glyphs then come out empty.
struct Face
{
    std::string file;
    int index = 0;
    // Place in Faces::all_; tells faces apart in the key of the glyph cache.
    std::uint32_t number = 0;
    hb_font_t* font = nullptr;
    FT_Face drawn = nullptr;
    float unitsPerEm = 1000;
    bool coloured = false; // has pictures of one size instead of outlines

    Face() = default;
    Face(const Face&) = delete;
    Face& operator=(const Face&) = delete;
    ~Face()
    {
        FT_Done_Face(drawn); // before the font, which keeps the file in memory
        hb_font_destroy(font);
    }
};

namespace {

constexpr int PAGE_SIDE = 1024;
constexpr std::size_t MOST_PAGES = 16;

// The platform's name of each font.
constexpr std::array<const char*, 3> FAMILIES{"Lato:bold", "Lato:black", "Vollkorn:black"};
constexpr const char* CHINESE = "Noto Sans CJK SC:bold";
constexpr const char* EMOJI = "Noto Color Emoji";

// All faces that were ever needed. They are kept until the program ends.
class Faces
{
public:
    Faces() { FT_Init_FreeType(&library_); }
    Faces(const Faces&) = delete;
    Faces& operator=(const Faces&) = delete;
    ~Faces()
    {
        all_.clear();
        FT_Done_FreeType(library_);
    }

    const Face& own(Font font)
    {
        const Face*& face = own_[std::size_t(font)];
        if (!face)
            face = &open(FAMILIES[std::size_t(font)]);
        return *face;
    }
    const Face& find(Font font, char32_t character, bool asEmoji);
    [[nodiscard]] FT_Library library() const { return library_; }

private:
    const Face& open(const std::string& pattern, char32_t character = 0);
    const Face& other(char32_t character);

    FT_Library library_ = nullptr;
    // Held by pointer, so that a Face keeps its address while the vector grows: own_, others_ and
    // shaped glyphs refer to it.
    std::vector<std::unique_ptr<Face>> all_;
    std::array<const Face*, FAMILIES.size()> own_{};
    std::unordered_map<char32_t, const Face*> others_;
};

Faces& faces()
{
    static Faces& all = *new Faces; // never freed: whatever else ends with the program may still write
    return all;
}

bool has(const Face& face, char32_t character)
{
    hb_codepoint_t glyph = 0;
    return hb_font_get_nominal_glyph(face.font, character, &glyph) != 0;
}

// An emoji that the emoji font lacks goes on like any other character. The fallback doesn't depend
// on `font`, and it is remembered even if that face lacks the character too, so the search runs
// once for each character.
const Face& Faces::find(Font font, char32_t character, bool asEmoji)
{
    if (asEmoji) {
        static const Face& emoji = open(EMOJI);
        if (has(emoji, character))
            return emoji;
    }
    const Face& face = own(font);
    if (has(face, character))
        return face;
    const auto known = others_.find(character);
    if (known != others_.end())
        return *known->second;
    return *others_.emplace(character, &other(character)).first->second;
}

// The Chinese font comes first, which spares a search for each of its many characters. Otherwise
// the Unicode script names the family: a Thai letter leads to `Noto Sans Thai,Noto Sans:bold`,
// with the second family as a substitute.
const Face& Faces::other(char32_t character)
{
    static const Face& chinese = open(CHINESE);
    if (has(chinese, character))
        return chinese;
    UErrorCode error = U_ZERO_ERROR;
    const char* script = uscript_getName(uscript_getScript(UChar32(character), &error));
    return open(concat("Noto Sans ", script ? script : "", ",Noto Sans:bold"), character);
}

// The installed font that comes nearest to the pattern and, if one is named, has the character.
const Face& Faces::open(const std::string& pattern, char32_t character)
{
    FcPattern* wanted = FcNameParse(reinterpret_cast<const FcChar8*>(pattern.c_str()));
    if (character != 0) {
        FcCharSet* set = FcCharSetCreate();
        FcCharSetAddChar(set, character);
        FcPatternAddCharSet(wanted, FC_CHARSET, set);
        FcCharSetDestroy(set);
    }
    // Both have to come before the match: they apply the system's configuration and fill in what
    // the pattern leaves open.
    FcConfigSubstitute(nullptr, wanted, FcMatchPattern);
    FcDefaultSubstitute(wanted);
    FcResult result = FcResultMatch;
    FcPattern* found = FcFontMatch(nullptr, wanted, &result);
    FcChar8* file = nullptr;
    int index = 0;
    if (found) {
        FcPatternGetString(found, FC_FILE, 0, &file);
        FcPatternGetInteger(found, FC_INDEX, 0, &index);
    }
    auto face = std::make_unique<Face>();
    // Copied, because the string belongs to `found`, which is destroyed below.
    face->file = file ? reinterpret_cast<const char*>(file) : "";
    face->index = index & 0xFFFF; // what lies above names a variation
    FcPatternDestroy(wanted);
    if (found)
        FcPatternDestroy(found);

    // Different patterns can lead to the same file. Sharing its face saves opening it again and
    // drawing its glyphs twice.
    for (const auto& known : all_)
        if (known->file == face->file && known->index == face->index)
            return *known;
    hb_blob_t* blob = hb_blob_create_from_file(face->file.c_str());
    hb_face_t* shapes = hb_face_create(blob, unsigned(face->index));
    face->number = std::uint32_t(all_.size());
    face->font = hb_font_create(shapes);
    face->unitsPerEm = float(hb_face_get_upem(shapes));
    hb_face_destroy(shapes);
    unsigned length = 0;
    const char* data = hb_blob_get_data(blob, &length); // the face keeps the blob alive
    // FreeType makes no copy and reads from this memory as long as the face lives. After a failure
    // the face is kept all the same, so the next request for this file finds it and doesn't try
    // again.
    if (FT_New_Memory_Face(library_, reinterpret_cast<const FT_Byte*>(data), FT_Long(length), face->index,
                           &face->drawn) != 0)
        logError("there is no font for ", pattern);
    face->coloured = face->drawn && !FT_IS_SCALABLE(face->drawn);
    hb_blob_destroy(blob);
    return *all_.emplace_back(std::move(face));
}

// --- Pages ---

struct Drawing // one glyph, drawn
{
    int width = 0;
    int height = 0;
    std::vector<std::uint8_t> pixels;
    // In pixels from the glyph's origin, with y upwards: it starts at the lower left corner and
    // includes the rim.
    Rect box;
};

// Cache of drawn glyphs. Pages fill up in rows and are dropped only all together. Until then pages
// and map entries keep their addresses, so references from find() survive the adding of more
// glyphs.
class Pages
{
public:
    const GlyphImage& find(const Face& face, std::uint32_t glyph, float pixels, float outline, int shift);
    void clear();
    [[nodiscard]] int age() const { return age_; }
    [[nodiscard]] bool full() const { return pages_.size() > MOST_PAGES; }

private:
    struct Page
    {
        Texture texture;
        bool coloured;
        int x = 0; // where the next glyph goes
        int y = 0;
        int rowHeight = 0;

        Page(bool colour, int side)
            : texture(colour ? Texture::Format::Colour : Texture::Format::Coverage, side, side),
              coloured(colour)
        {}
        // Finds room, or says that there is none.
        bool place(int width, int height);
    };
    GlyphImage put(const Drawing& drawing, bool coloured);
    Page& pageFor(const Drawing& drawing, bool coloured);

    std::unordered_map<std::uint64_t, GlyphImage> images_;
    std::vector<std::unique_ptr<Page>> pages_;
    int age_ = 0;
};

Pages& pages()
{
    static Pages all;
    return all;
}

// Starts a new row below the tallest glyph of this one when the width is used up: at x = 1010 a
// glyph 20 wide passes 1024, so x becomes 0 and y grows by rowHeight. Only the height is reserved
// here; Pages::put() moves x on afterwards.
bool Pages::Page::place(int width, int height)
{
    if (x + width > texture.width()) {
        x = 0;
        y += rowHeight;
        rowHeight = 0;
    }
    if (x + width > texture.width() || y + height > texture.height())
        return false;
    rowHeight = std::max(rowHeight, height);
    return true;
}

Pages::Page& Pages::pageFor(const Drawing& drawing, bool coloured)
{
    for (auto page = pages_.rbegin(); page != pages_.rend(); ++page)
        if ((*page)->coloured == coloured && (*page)->place(drawing.width, drawing.height))
            return **page;
    // A glyph larger than a normal page gets a page of its own size, so placing it there can't
    // fail.
    const int side = std::max({PAGE_SIDE, drawing.width, drawing.height});
    Page& page = *pages_.emplace_back(std::make_unique<Page>(coloured, side));
    (void)page.place(drawing.width, drawing.height);
    return page;
}

GlyphImage Pages::put(const Drawing& drawing, bool coloured)
{
    if (drawing.width == 0)
        return {};
    Page& page = pageFor(drawing, coloured);
    page.texture.put(page.x, page.y, drawing.width, drawing.height, drawing.pixels.data());
    const auto side = float(page.texture.width());
    // Begins at the glyph's lowest row and has a negative height, because the box counts upwards
    // while rows run down. A glyph of 20 × 30 at (100, 200) on a side of 1024 gets v = 230/1024
    // and height -30/1024.
    const Rect uv{float(page.x) / side, float(page.y + drawing.height) / side, float(drawing.width) / side,
                  -float(drawing.height) / side};
    page.x += drawing.width;
    return {&page.texture, uv, drawing.box, coloured};
}

// Images point to the textures of the pages, so both go together, and the new age marks references
// to them as dead.
void Pages::clear()
{
    images_.clear();
    pages_.clear();
    ++age_;
}

// The glyph's coverage with a clear rim of one pixel, so that neighbours on the page don't shine in.
Drawing withRim(const FT_Bitmap& bitmap, int left, int top)
{
    if (bitmap.width == 0 || bitmap.rows == 0)
        return {};
    Drawing drawing{int(bitmap.width) + 2, int(bitmap.rows) + 2, {}, {}};
    drawing.pixels.resize(std::size_t(drawing.width) * std::size_t(drawing.height));
    for (unsigned row = 0; row < bitmap.rows; ++row)
        std::copy_n(bitmap.buffer + std::ptrdiff_t(row) * bitmap.pitch, bitmap.width,
                    &drawing.pixels[(row + 1) * std::size_t(drawing.width) + 1]);
    // `top` is how far the upper edge lies above the line. A bitmap of 10 × 12 with left 1 and top
    // 12 gives a box of 12 × 14 at (0, -1).
    drawing.box = {float(left - 1), float(top + 1 - drawing.height), float(drawing.width),
                   float(drawing.height)};
    return drawing;
}

Drawing drawOutlines(const Face& face, std::uint32_t glyph, float pixels, float outline, int shift)
{
    // The size is state of the face, so each drawing sets it anew. It counts 64ths of a point, and
    // at 72 dpi a point is a pixel: 20.5 pixels are 1312.
    FT_Set_Char_Size(face.drawn, 0, FT_F26Dot6(pixels * 64), 72, 72);
    if (FT_Load_Glyph(face.drawn, glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0 ||
        face.drawn->glyph->format != FT_GLYPH_FORMAT_OUTLINE)
        return {};
    // Shift 3 of 4 moves the outline by 48 64ths, three quarters of a pixel. A finished bitmap
    // could move by whole pixels only.
    FT_Outline_Translate(&face.drawn->glyph->outline, 64 * shift / GLYPH_SHIFTS, 0);
    FT_Glyph shape = nullptr;
    FT_Get_Glyph(face.drawn->glyph, &shape);
    if (outline > 0) {
        FT_Stroker stroker = nullptr;
        FT_Stroker_New(faces().library(), &stroker);
        FT_Stroker_Set(stroker, FT_Fixed(outline * 64), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND,
                       0);
        // Replaces the shape with its outer border: the letter grown by `outline` and filled, not
        // a hollow line.
        FT_Glyph_StrokeBorder(&shape, stroker, false, true);
        FT_Stroker_Done(stroker);
    }
    Drawing drawing;
    // On success `shape` becomes the bitmap glyph and the outline is freed, otherwise it stays as
    // it was. One FT_Done_Glyph fits both cases.
    if (FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
        const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(shape);
        drawing = withRim(drawn->bitmap, drawn->left, drawn->top);
    }
    FT_Done_Glyph(shape);
    return drawing;
}

// Each target pixel is the mean of the source pixels that it covers.
Drawing shrink(const FT_Bitmap& bitmap, float scale)
{
    const int width = std::max(1, int(std::lround(float(bitmap.width) * scale)));
    const int height = std::max(1, int(std::lround(float(bitmap.rows) * scale)));
    Drawing drawing{width + 2, height + 2, {}, {}};
    drawing.pixels.resize(std::size_t(drawing.width) * std::size_t(drawing.height) * 4);
    // Where the source pixels of a target pixel begin. From 100 to 30 the edges are 0, 3, 6, 10:
    // neighbours share them, so no source pixel is skipped or counted twice.
    const auto edge = [](int at, unsigned source, int target) {
        return std::size_t(at) * source / std::size_t(target);
    };
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            std::array<unsigned, 4> sum{};
            unsigned count = 0;
            for (std::size_t sy = edge(y, bitmap.rows, height); sy < edge(y + 1, bitmap.rows, height); ++sy) {
                for (std::size_t sx = edge(x, bitmap.width, width); sx < edge(x + 1, bitmap.width, width);
                     ++sx) {
                    const unsigned char* from = bitmap.buffer + std::ptrdiff_t(sy) * bitmap.pitch + sx * 4;
                    for (std::size_t channel = 0; channel < 4; ++channel)
                        sum[channel] += from[channel];
                    ++count;
                }
            }
            std::uint8_t* to =
                &drawing.pixels[(std::size_t(y + 1) * std::size_t(drawing.width) + std::size_t(x + 1)) * 4];
            // Channels 0, 1, 2 go to 2, 1, 0. The plain mean is right because FreeType's colours
            // are already multiplied by alpha. An empty source leaves count at 0 and the pixel
            // clear.
            for (std::size_t channel = 0; channel < 4 && count > 0; ++channel)
                to[channel == 3 ? 3 : 2 - channel] = std::uint8_t(sum[channel] / count); // blue comes first
        }
    }
    return drawing;
}

Drawing drawPicture(const Face& face, std::uint32_t glyph, float pixels)
{
    if (FT_Select_Size(face.drawn, 0) != 0 || FT_Load_Glyph(face.drawn, glyph, FT_LOAD_COLOR) != 0 ||
        face.drawn->glyph->bitmap.pixel_mode != FT_PIXEL_MODE_BGRA)
        return {};
    const FT_GlyphSlot slot = face.drawn->glyph;
    // With stored pictures of 100 pixels, a size of 25 shrinks them to a quarter and stretch is 1.
    // A size of 200 gives scale 2: the picture is kept as it is, and the box becomes twice as
    // large, with a rim of 2.
    const float scale = pixels / float(face.drawn->size->metrics.y_ppem);
    const float stored = std::min(1.f, scale); // what is larger is stretched by the card
    Drawing drawing = shrink(slot->bitmap, stored);
    const float stretch = scale / stored;
    const float rim = stretch;
    drawing.box = {float(slot->bitmap_left) * scale - rim,
                   float(slot->bitmap_top) * scale + rim - float(drawing.height) * stretch,
                   float(drawing.width) * stretch, float(drawing.height) * stretch};
    return drawing;
}

const GlyphImage& Pages::find(const Face& face, std::uint32_t glyph, float pixels, float outline, int shift)
{
    const auto part = [](float value, int steps) { return std::uint64_t(std::lround(value * float(steps))); };
    // From the top: 8 bits of face, 20 of glyph, 20 of size in eighths, 12 of outline in
    // sixteenths, 4 of shift. Each part has to keep to its bits, or keys would mix. Sizes that
    // round alike share one image: 20.03 gives 160, just as 20 does.
    const std::uint64_t key = std::uint64_t(face.number) << 56 | std::uint64_t(glyph) << 36 |
                              part(pixels, 8) << 16 | part(outline, 16) << 4 | std::uint64_t(shift);
    const auto known = images_.find(key);
    if (known != images_.end())
        return known->second;
    Drawing drawing;
    if (face.drawn && face.coloured && outline <= 0)
        drawing = drawPicture(face, glyph, pixels);
    else if (face.drawn && !face.coloured)
        drawing = drawOutlines(face, glyph, pixels, outline, shift);
    // Empty drawings are stored too, such as the outline of a coloured glyph, so they aren't tried
    // again before the next clear().
    return images_.emplace(key, put(drawing, face.coloured)).first->second;
}

} // namespace

const Face& faceOf(Font font)
{
    return faces().own(font);
}

const Face& faceFor(Font font, char32_t character, bool asEmoji)
{
    return faces().find(font, character, asEmoji);
}

// No scale was set on the font, so HarfBuzz answers in font units: 1400 of 2000 are 0.7 of the
// font size.
float capHeight(const Face& face)
{
    hb_position_t height = 0;
    hb_ot_metrics_get_position(face.font, HB_OT_METRICS_TAG_CAP_HEIGHT, &height);
    return float(height) / face.unitsPerEm;
}

void shape(std::string_view text, const TextRun& run, std::vector<ShapedGlyph>& out)
{
    // One buffer serves all calls, so they must not overlap.
    static hb_buffer_t* const buffer = hb_buffer_create();
    // Digits that stand like capitals.
    static constexpr hb_feature_t FEATURES[]{
        {HB_TAG('l', 'n', 'u', 'm'), 1, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END}};
    hb_buffer_clear_contents(buffer);
    // The whole text goes in, with the run marked as a part of it: letters at the run's ends can
    // join their neighbours, and clusters count bytes from the start of the text, as
    // ShapedGlyph::byte needs.
    hb_buffer_add_utf8(buffer, text.data(), int(text.size()), unsigned(run.from), int(run.to - run.from));
    unsigned count = 0;
    hb_glyph_info_t* const letters = hb_buffer_get_glyph_infos(buffer, &count);
    for (unsigned i = 0; i < count; ++i)
        if (letters[i].codepoint == '\t') // players paste them, and fonts would draw a box
            letters[i].codepoint = ' ';
    // Guesses script and language from the letters. The direction is set afterwards, so that the
    // run's level wins over the guess.
    hb_buffer_guess_segment_properties(buffer);
    hb_buffer_set_direction(buffer, run.level % 2 != 0 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_shape(run.face->font, buffer, FEATURES, std::size(FEATURES));
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &count);
    const float em = run.face->unitsPerEm;
    for (unsigned i = 0; i < count; ++i)
        out.push_back({run.face,
                       infos[i].codepoint,
                       infos[i].cluster,
                       float(places[i].x_advance) / em,
                       {float(places[i].x_offset) / em, float(places[i].y_offset) / em}});
}

const GlyphImage& glyphImage(const Face& face, std::uint32_t glyph, float pixels, float outline, int shift)
{
    return pages().find(face, glyph, pixels, outline, shift);
}

int glyphPagesAge()
{
    return pages().age();
}

bool tidyGlyphPages()
{
    // Full from the 17th page on. Glyphs are then drawn again when next asked for.
    if (!pages().full())
        return false;
    pages().clear();
    return true;
}
