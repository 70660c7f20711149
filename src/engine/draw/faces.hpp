// Font files, the shapes of their glyphs, and the pages on which drawn glyphs wait for the graphics card.
// Only for this folder; fonts.hpp and label.hpp are what others use.
#pragma once

#include "engine/base/geometry.hpp"
#include "engine/draw/fonts.hpp"

#include <cstdint>
#include <string_view>
#include <vector>

class Texture;
struct Face; // one font file, opened

struct ShapedGlyph
{
    const Face* face;
    std::uint32_t glyph;
    std::uint32_t byte; // where its character begins in the text
    float advance;      // all lengths as parts of the font size
    Vec2 offset;
};

// A stretch of text that one face can show in one direction.
struct TextRun
{
    std::size_t from;
    std::size_t to;
    const Face* face;
    std::uint8_t level; // odd: from right to left
};

[[nodiscard]] const Face& faceOf(Font font);
// The font's own face, if it has that character, or else another that has it.
[[nodiscard]] const Face& faceFor(Font font, char32_t character, bool asEmoji);
[[nodiscard]] float capHeight(const Face& face);
// Adds the run's glyphs as they stand from left to right.
void shape(std::string_view text, const TextRun& run, std::vector<ShapedGlyph>& out);

// A glyph as it lies on a page.
struct GlyphImage
{
    Texture* page = nullptr; // none: nothing to be seen
    Rect uv;
    Rect box; // in pixels, from where the glyph stands on its line
    bool coloured = false;
};
inline constexpr int GLYPH_SHIFTS = 4; // glyphs begin at quarters of a pixel

// `outline` in pixels; 0 for the glyph itself. References stay good until the pages are cleared.
[[nodiscard]] const GlyphImage& glyphImage(const Face& face, std::uint32_t glyph, float pixels, float outline,
                                           int shift);
// Counts how often the pages were cleared.
[[nodiscard]] int glyphPagesAge();
// Between frames: starts afresh when the pages take too much memory. True if it did.
bool tidyGlyphPages();
