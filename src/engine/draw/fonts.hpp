// How text looks, and how much room it takes. Every writing that players use finds a font: what the chosen
// one lacks comes from others, and right-to-left text reads as it should.
#pragma once

#include "engine/base/colour.hpp"
#include "engine/base/geometry.hpp"

#include <cstdint>
#include <string_view>
#include <vector>

enum class Font : std::uint8_t
{
    Text,
    Number, // also for buttons; all digits are equally wide
    Title,
};

struct TextStyle
{
    Font font = Font::Text;
    float size = 20;
    Colour colour = Colour::hex(0x4F2F18);
    float outline = 0; // how far it reaches beyond the letters
    Colour outlineColour = Colour::hex(0x4F2F18);
    Vec2 shadow{}; // where it falls; none at (0, 0)
    Colour shadowColour{0, 0, 0, 110};

    friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

enum class Wrap : std::uint8_t
{
    Words,    // within a word only where one is wider than a line
    Anywhere, // between any two characters
    Never,
};

struct TextFlow
{
    float width = 0; // where lines end; 0: only where the text has a line break
    Wrap wrap = Wrap::Words;
    int maxLines = 0; // the last one ends in "…" if there was more; 0: no limit

    friend bool operator==(const TextFlow&, const TextFlow&) = default;
};

[[nodiscard]] Size measureText(std::string_view text, const TextStyle& style, const TextFlow& flow = {});
[[nodiscard]] float lineHeight(const TextStyle& style);

// The same text cut into lines, for who places them himself. `firstWidth` is what is left of the line on
// which the text begins; a first line that is empty means that not even one word fits there. All lines are
// given, however many.
struct TextLine
{
    std::string_view text; // without the blanks and breaks that end it
    float width = 0;
};
[[nodiscard]] std::vector<TextLine> breakText(std::string_view text, const TextStyle& style,
                                              const TextFlow& flow, float firstWidth);

// For a text cursor in a single line: how far from its left end the cursor before that byte stands, and
// before which byte a point lies.
[[nodiscard]] float cursorOffset(std::string_view line, const TextStyle& style, std::size_t byte);
[[nodiscard]] std::size_t byteAt(std::string_view line, const TextStyle& style, float offset);
