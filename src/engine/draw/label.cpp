/*
 * Keeps a text laid out for its node. Setters store a value and mark the layout stale; the work is
 * put off until a size is asked for or the text is painted. A label with an open side is the
 * exception: it is measured at once, because the node's size has to follow. Laying out shrinks the
 * text until it fits, then evens out its lines, then aligns them, and each step works on the
 * shared block that the steps before it left behind.
 */
#include "engine/draw/label.hpp"

#include "engine/scene/canvas.hpp"

namespace {

constexpr float STEP = 1;    // by which a text gets smaller until it fits
constexpr int BALANCING = 5; // steps towards the narrowest lines
constexpr Colour STRIKE = Colour::hex(0xE64C36);
constexpr float STRIKE_DEPTH = 0.54f; // of a line, from its top: the middle of the digits

float share(Align align)
{
    return align == Align::Start ? 0 : align == Align::Middle ? 0.5f : 1;
}

bool partsWordAtHyphen(const TextBlock& block, std::string_view text)
{
    return std::ranges::any_of(block.lines(), [text](const TextBlock::Line& line) {
        // In "well-known" parted after the hyphen, the first line ends at 5 and character 4 is the
        // hyphen. A hyphen that ends the whole text parts nothing, and an empty line is passed
        // over before `line.to - 1` could reach below 0.
        return line.to > line.from && line.to < text.size() && text[line.to - 1] == '-';
    });
}

} // namespace

Label::Label(std::string_view text, const TextStyle& style) : text_(text), style_(style)
{
    changed();
}

void Label::setText(std::string_view text)
{
    if (text == text_)
        return;
    text_ = text;
    changed();
}

void Label::setStyle(const TextStyle& style)
{
    if (style == style_)
        return;
    style_ = style;
    changed();
}

void Label::setBox(Size box)
{
    box_ = box;
    changed();
}

void Label::setWidest(float width)
{
    widest_ = width;
    changed();
}

void Label::setAlign(Align across, Align down)
{
    across_ = across;
    down_ = down;
    stale_ = true;
}

void Label::setWrap(Wrap wrap)
{
    wrap_ = wrap;
    changed();
}

void Label::setMaxLines(int lines)
{
    maxLines_ = lines;
    changed();
}

void Label::setSmallestSize(float size)
{
    smallestSize_ = size;
    changed();
}

float Label::shownSize() const
{
    layOut();
    return shownSize_;
}

bool Label::isWhole() const
{
    layOut();
    return fits();
}

Size Label::textSize() const
{
    layOut();
    return block_.size();
}

Rect Label::textBounds() const
{
    const Size text = textSize();
    const float beside = std::max(0.f, size().width - text.width);
    // Heights count upwards, hence `1 - share`: with 100 of height and a text of 40, Start gives
    // 60, Middle 30 and End 0. A text that is too wide begins at the left edge, whereas one that
    // is too high may stick out.
    return {beside * share(across_), (size().height - text.height) * (1 - share(down_)), text.width,
            text.height};
}

void Label::changed()
{
    stale_ = true;
    // An outline of 2 with a shadow at (1, -3) reaches 5 beyond the letters.
    const float reach = style_.outline + std::max(std::abs(style_.shadow.x), std::abs(style_.shadow.y));
    Size wanted = box_;
    if (box_.width <= 0 || box_.height <= 0) {
        // Measuring lays the text out again, so `stale_` must be set before this or the old size
        // would come back.
        const Size text = textSize();
        wanted = {box_.width > 0 ? box_.width : text.width, box_.height > 0 ? box_.height : text.height};
    }
    // A text that is too large for its box is seen beyond it.
    setPaints(true, reach + style_.size);
    // While this is set, onResize ignores the new size. Otherwise a measured size would become a
    // fixed box, and the node would no longer follow its text.
    resizing_ = true;
    setSize(wanted);
    resizing_ = false;
}

void Label::onResize()
{
    if (!resizing_)
        setBox(size());
}

bool Label::fits() const
{
    // Half a unit is forgiven for rounding: in a box of 100 a text of 100.4 fits and one of 100.6
    // doesn't. A side without a limit can't be exceeded.
    const Size text = block_.size();
    return !block_.squeezed() && (room() <= 0 || text.width <= room() + 0.5f) &&
           (box_.height <= 0 || text.height <= box_.height + 0.5f);
}

void Label::place(const TextStyle& style, float width) const
{
    block_.set(text_, style, {.width = width, .wrap = wrap_, .maxLines = maxLines_});
}

// Lines below each other's middle look best when they are of similar length, without a single word in the
// last. So do the two lines of a name; only a paragraph fills its lines.
void Label::balance(const TextStyle& style) const
{
    constexpr int LINES_OF_A_NAME = 2;
    const std::size_t lines = block_.lines().size();
    const bool isParagraph = across_ != Align::Middle && maxLines_ != LINES_OF_A_NAME;
    if (isParagraph || lines < 2 || room() <= 0 || block_.squeezed())
        return;
    const bool mayPartWords = partsWordAtHyphen(block_, text_);
    // `enough` stays a width that is known to keep the number of lines. From 200 the first try is
    // 150; if that holds, the next is 125, and if that fails, 137.5. Five halvings bring the gap
    // from 100 down to about 3.
    float enough = block_.size().width;
    float tooNarrow = enough / 2;
    for (int halvings = 0; halvings < BALANCING; ++halvings) {
        const float width = (tooNarrow + enough) / 2;
        place(style, width);
        const bool same = block_.lines().size() == lines && !block_.squeezed() &&
                          (mayPartWords || !partsWordAtHyphen(block_, text_));
        (same ? enough : tooNarrow) = width;
    }
    // The last width tried may have been one that failed, so the block is set once more with the
    // one that holds.
    place(style, enough);
}

void Label::layOut() const
{
    if (!stale_)
        return;
    stale_ = false;
    TextStyle style = style_;
    place(style, room());
    // From 20 with a smallest size of 17.5 the tries are 19, 18 and 17.5. It stops there even if
    // the text still doesn't fit, and isWhole then says so.
    while (smallestSize_ > 0 && style.size > smallestSize_ && !fits()) {
        style.size = std::max(smallestSize_, style.size - STEP);
        place(style, room());
    }
    shownSize_ = style.size;
    balance(style);
    block_.align(box_.width > 0 ? box_.width : block_.size().width, share(across_));
}

void Label::paint(Canvas& canvas, const Transform& place, Colour colour) const
{
    layOut();
    const Rect text = textBounds();
    // The horizontal start is 0 because aligning has already shifted each line within the box.
    block_.paint(canvas, place, {0, text.y + text.height}, style_, colour);
    if (struck_)
        strike(canvas, place, colour);
}

void Label::strike(Canvas& canvas, const Transform& place, Colour colour) const
{
    const Rect text = textBounds();
    const float thickness = std::max(2.f, style_.size / 10);
    // Two lines that are 40 high together give a step of 20, so the strokes run 10.8 and 30.8
    // below the top. Counting at least one line avoids a division by zero.
    const float step = text.height / float(std::max<std::size_t>(1, block_.lines().size()));
    float height = text.top() - step * STRIKE_DEPTH;
    for (const TextBlock::Line& line : block_.lines()) {
        canvas.quad(nullptr, place,
                    {line.shift - thickness, height - thickness / 2, line.width + 2 * thickness, thickness},
                    {}, colour * STRIKE);
        height -= step;
    }
}
