/*
 * Answers questions about the layout of text by laying it out in a temporary TextBlock and asking
 * that; nothing is kept between calls.
 */
#include "engine/draw/fonts.hpp"

#include "engine/draw/text_block.hpp"

#include <limits>

Size measureText(std::string_view text, const TextStyle& style, const TextFlow& flow)
{
    TextBlock block;
    block.set(text, style, flow);
    return block.size();
}

float lineHeight(const TextStyle& style)
{
    return measureText("", style).height;
}

std::vector<TextLine> breakText(std::string_view text, const TextStyle& style, const TextFlow& flow,
                                float firstWidth)
{
    TextBlock block;
    // maxLines isn't passed on, so no line is held back. The resulting views point into the
    // caller's text, which has to outlive them.
    block.set(text, style, {.width = flow.width, .wrap = flow.wrap}, firstWidth);
    std::vector<TextLine> lines;
    for (const TextBlock::Line& line : block.lines())
        lines.push_back({text.substr(line.from, line.to - line.from), line.width});
    return lines;
}

float cursorOffset(std::string_view line, const TextStyle& style, std::size_t byte)
{
    TextBlock block;
    block.set(line, style, {});
    return block.cursorAt(byte);
}

std::size_t byteAt(std::string_view line, const TextStyle& style, float offset)
{
    TextBlock block;
    block.set(line, style, {});
    std::size_t best = 0;
    float least = std::numeric_limits<float>::max();
    // Tries each place, the end of the line included. Of two equally near ones the earlier byte
    // wins.
    for (std::size_t byte = 0; byte <= line.size(); ++byte) {
        // Bytes of the form 10xxxxxx continue a UTF-8 character: in `é` (C3 A9) the cursor can't
        // stand before A9.
        const bool insideCharacter = byte < line.size() && (line[byte] & 0xC0) == 0x80;
        const float distance = std::abs(block.cursorAt(byte) - offset);
        if (!insideCharacter && distance < least) {
            least = distance;
            best = byte;
        }
    }
    return best;
}
