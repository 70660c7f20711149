// A text laid out in lines, painted as often as one likes. Label and the measuring functions stand on it.
#pragma once

#include "engine/draw/faces.hpp"
#include "engine/scene/canvas.hpp"

// Where each character ends for a reader: letters with their accents, flags and families are one.
[[nodiscard]] std::vector<std::size_t> characterEnds(std::string_view text);

class TextBlock
{
public:
    struct Line
    {
        std::size_t from = 0; // bytes of the text, without the blanks that end the line
        std::size_t to = 0;
        float width = 0;
        float shift = 0; // from the left edge, by the alignment
        std::size_t firstGlyph = 0;
        std::size_t lastGlyph = 0;
    };

    // `firstWidth`: how much room the first line has; below 0 as much as all.
    void set(std::string_view text, const TextStyle& style, const TextFlow& flow, float firstWidth = -1);
    // Moves each line within that width: 0 to its left end, 1 to its right end.
    void align(float width, float share);

    [[nodiscard]] Size size() const { return size_; }
    [[nodiscard]] const std::vector<Line>& lines() const { return lines_; }
    // A word was wider than the whole line, or text was left out.
    [[nodiscard]] bool squeezed() const { return squeezed_; }
    // How far from the left a cursor before that byte stands, in a text of one line.
    [[nodiscard]] float cursorAt(std::size_t byte) const;

    // `corner` is where the upper left corner goes. Only the colours of the style are used here.
    void paint(Canvas& canvas, const Transform& place, Vec2 corner, const TextStyle& style,
               Colour colour) const;

private:
    struct Glyph
    {
        const Face* face;
        std::uint32_t number;
        std::uint32_t byte;
        Vec2 place; // on its line, in units
        float advance;
        bool leftwards;
    };
    // The glyphs as they look at one size on the screen.
    struct Raster
    {
        float scale = 0; // pixels for one unit
        int pagesAge = -1;
        struct Quad
        {
            const GlyphImage* fill;
            const GlyphImage* outline; // or nullptr
            float x, y;                // whole pixels
        };
        std::vector<Quad> quads;
    };
    void addParagraph(std::string_view text, std::size_t offset, const TextStyle& style, const TextFlow& flow,
                      float firstWidth);
    [[nodiscard]] bool tooMuch(const TextFlow& flow) const;
    void shorten(std::string_view text, const TextStyle& style, const TextFlow& flow, float firstWidth);
    void drawGlyphs(float scale) const;

    std::vector<Glyph> glyphs_;
    std::vector<Line> lines_;
    Size size_;
    float fontSize_ = 0;
    float outline_ = 0;
    float baseline_ = 0; // of the first line, below the top
    bool squeezed_ = false;
    mutable Raster raster_;
    mutable float lastScale_ = 0;
};
