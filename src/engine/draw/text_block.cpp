/*
 * Lays out a text once and draws it many times. TextBlock::set splits it into paragraphs;
 * addParagraph cuts these into runs of one font, writing and direction, shapes them, breaks lines
 * by the measured widths and stores glyphs in units that don't depend on the screen. Should the
 * result exceed the flow's limits, shorten calls set again with a shorter text. paint turns the
 * glyphs into quads of pixel images through drawGlyphs and keeps these in raster_ until the scale,
 * the layout or the glyph pages change. Places in the text are byte offsets into UTF-8 throughout.
 */
#include "engine/draw/text_block.hpp"

#include "engine/base/text.hpp"

#include <algorithm>
#include <memory>
#include <unicode/ubidi.h>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>
#include <unicode/utext.h>

namespace {

constexpr float LINE_HEIGHT = 1.25f; // of the font size
constexpr std::string_view ELLIPSIS = "…";
constexpr float TOLERANCE = 0.01f; // what was measured once must fit there again, however it is summed up

// Whether a text may hold writing from right to left; true too often does no harm.
bool mayRunLeft(char32_t character)
{
    return (character >= 0x590 && character < 0x900) || (character >= 0x200F && character < 0x2070) ||
           (character >= 0xFB1D && character < 0xFF00) || (character >= 0x10800 && character < 0x1F000);
}

// Breaks a text where ICU allows it: before words, or between any two characters.
class Breaks
{
public:
    explicit Breaks(UBreakIteratorType kind)
    {
        UErrorCode error = U_ZERO_ERROR;
        iterator_ = ubrk_open(kind, "", nullptr, 0, &error);
    }
    // All places where a line may end, the text's own end last.
    std::vector<std::size_t> find(std::string_view text)
    {
        UErrorCode error = U_ZERO_ERROR;
        // Handing back the old text_ lets ICU use it again; the first call, with nullptr, creates
        // it. Opened as UTF-8, it makes the iterator count in bytes, as the callers do.
        text_ = utext_openUTF8(text_, text.data(), std::int64_t(text.size()), &error);
        ubrk_setUText(iterator_, text_, &error);
        std::vector<std::size_t> places;
        // The first ubrk_next already goes past the beginning, so 0 isn't among the places, and an
        // empty text has none. The places rise, which the binary searches in LineBreaker rely on.
        for (auto at = ubrk_next(iterator_); at != UBRK_DONE && U_SUCCESS(error); at = ubrk_next(iterator_))
            places.push_back(std::size_t(at));
        return places;
    }

private:
    UBreakIterator* iterator_ = nullptr;
    UText* text_ = nullptr;
};

Breaks& wordBreaks()
{
    static Breaks breaks(UBRK_LINE);
    return breaks;
}

Breaks& characterBreaks()
{
    static Breaks breaks(UBRK_CHARACTER);
    return breaks;
}

// The direction of every byte; empty where all runs to the right.
std::vector<UBiDiLevel> findLevels(std::string_view text)
{
    std::u16string wide;
    std::vector<std::size_t> bytes; // where each unit of `wide` comes from
    bool needed = false;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t from = at;
        const char32_t character = nextCodePoint(text, at);
        needed = needed || mayRunLeft(character);
        char16_t units[2];
        int length = 0;
        U16_APPEND_UNSAFE(units, length, character);
        wide.append(units, std::size_t(length));
        bytes.insert(bytes.end(), std::size_t(length), from);
    }
    // Text without such characters is spared the work of ICU; findRuns takes an empty result as
    // level 0 everywhere.
    if (!needed)
        return {};
    UErrorCode error = U_ZERO_ERROR;
    const std::unique_ptr<UBiDi, void (*)(UBiDi*)> bidi(ubidi_open(), ubidi_close);
    // The first character with a direction of its own decides that of the paragraph; without one
    // it runs to the right.
    ubidi_setPara(bidi.get(), wide.data(), std::int32_t(wide.size()), UBIDI_DEFAULT_LTR, nullptr, &error);
    const UBiDiLevel* found = ubidi_getLevels(bidi.get(), &error);
    if (U_FAILURE(error))
        return {};
    std::vector<UBiDiLevel> levels(text.size());
    for (std::size_t i = 0; i < bytes.size(); ++i) {
        // ICU counts in UTF-16 units, the callers in bytes. For "éa" `bytes` is {0, 2}, so the
        // first level fills bytes 0 and 1. Two units of one character share their place: the first
        // fills nothing, the second all four bytes.
        const std::size_t end = i + 1 < bytes.size() ? bytes[i + 1] : text.size();
        std::fill(levels.begin() + std::ptrdiff_t(bytes[i]), levels.begin() + std::ptrdiff_t(end), found[i]);
    }
    return levels;
}

// Combining marks and the zero width joiner stay in the run of the character before them, whatever
// face or script they would get alone. Otherwise the shaper would see an accent without its
// letter.
bool joinsTheLast(char32_t character)
{
    return character == 0x200D || u_hasBinaryProperty(UChar32(character), UCHAR_GRAPHEME_EXTEND);
}

// Cuts the text wherever font, writing or direction change.
std::vector<TextRun> findRuns(std::string_view text, Font font)
{
    const Face& own = faceOf(font);
    // Printable ASCII needs neither ICU nor another face. An empty text comes here too and gets
    // one empty run.
    if (std::ranges::all_of(text, [](char c) { return c >= ' ' && c <= '~'; }))
        return {{0, text.size(), &own, 0}};
    const std::vector<UBiDiLevel> levels = findLevels(text);
    std::vector<TextRun> runs;
    UScriptCode runScript = USCRIPT_COMMON;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t from = at;
        const char32_t character = nextCodePoint(text, at);
        const std::uint8_t level = levels.empty() ? 0 : levels[from];
        if (!runs.empty() && joinsTheLast(character)) {
            runs.back().to = at;
            continue;
        }
        std::size_t behind = at;
        // 0xFE0F behind a character asks for its coloured form. The look ahead moves `behind` and
        // leaves `at` alone, so the selector is still read in the next round, where it joins this
        // run.
        const bool asEmoji = u_hasBinaryProperty(UChar32(character), UCHAR_EMOJI_PRESENTATION) ||
                             (at < text.size() && nextCodePoint(text, behind) == 0xFE0F);
        const Face& face = faceFor(font, character, asEmoji);
        UErrorCode error = U_ZERO_ERROR;
        const UScriptCode script = uscript_getScript(UChar32(character), &error);
        const bool neutral = script == USCRIPT_COMMON || script == USCRIPT_INHERITED;
        // Blanks, digits and stops have no script of their own and go with whatever surrounds
        // them. A run that begins with "12 " takes the script of the first letter behind it; after
        // that a letter of another script starts a new run, even in the same face.
        if (!runs.empty() && runs.back().face == &face && runs.back().level == level &&
            (neutral || runScript == USCRIPT_COMMON || script == runScript)) {
            runs.back().to = at;
        } else {
            runs.push_back({from, at, &face, level});
            runScript = USCRIPT_COMMON;
        }
        if (!neutral)
            runScript = script;
    }
    return runs;
}

// Half-open ranges of bytes. "one two", broken after the blank, gives {0, 3, 4} and {4, 7, 7}.
struct Cut
{
    std::size_t from;
    std::size_t to;   // without the blanks where the line was broken
    std::size_t next; // where the next line begins
};

// Puts as much on each line as fits.
class LineBreaker
{
public:
    // `ends[i]` is how far the text reaches before byte i.
    LineBreaker(std::string_view text, const std::vector<float>& ends) : text_(text), ends_(ends) {}
    std::vector<Cut> cut(Wrap wrap, float firstWidth, float width);
    [[nodiscard]] bool brokeWord() const { return brokeWord_; }

private:
    [[nodiscard]] std::size_t withoutBlanks(std::size_t from, std::size_t to) const
    {
        while (to > from && (text_[to - 1] == ' ' || text_[to - 1] == '\t'))
            --to;
        return to;
    }
    // Whether a line that ended there would part an abbreviation from its number, as in "Lv. 20".
    [[nodiscard]] bool partsNumber(std::size_t place) const;
    // … or a word at its hyphen.
    [[nodiscard]] bool partsWord(std::size_t place) const
    {
        // Reads the byte before `place`, which must therefore be above 0; cut asks only when the
        // line holds something.
        return place < text_.size() && text_[place - 1] == '-' && text_[place] != ' ';
    }
    // The last of the places behind `from` up to which the line fits; `from` if there is none.
    [[nodiscard]] std::size_t furthest(const std::vector<std::size_t>& places, std::size_t from,
                                       float width) const;

    std::string_view text_;
    // A reference: the caller's list has to outlive the breaker.
    const std::vector<float>& ends_;
    bool brokeWord_ = false;
};

std::size_t LineBreaker::furthest(const std::vector<std::size_t>& places, std::size_t from, float width) const
{
    std::size_t best = from;
    // Blanks at a line's end don't count towards its width, so a word still fits when only the
    // blank behind it would stick out.
    for (auto place = std::ranges::upper_bound(places, from); place != places.end(); ++place) {
        if (ends_[withoutBlanks(from, *place)] - ends_[from] > width + TOLERANCE)
            break;
        best = *place;
    }
    return best;
}

bool LineBreaker::partsNumber(std::size_t place) const
{
    constexpr std::size_t LONGEST = 5; // with its full stop, in bytes
    const std::string_view line = text_.substr(0, withoutBlanks(0, place)), rest = text_.substr(place);
    // Without a blank rfind gives npos, and adding 1 wraps to 0: the word then begins with the
    // text.
    const std::string_view before = line.substr(line.rfind(' ') + 1);
    const std::string_view behind = rest.substr(0, rest.find(' '));
    const auto abbreviates = [](std::string_view word) {
        return word.size() > 1 && word.size() <= LONGEST && word.back() == '.';
    };
    // Works both ways round: at place 4 of "Lv. 20" the words are "Lv." and "20", at place 3 of
    // "20 Lv." they are "20" and "Lv.".
    return !before.empty() && !behind.empty() &&
           ((abbreviates(before) && isDigit(behind.front())) ||
            (isDigit(before.back()) && abbreviates(behind)));
}

std::vector<Cut> LineBreaker::cut(Wrap wrap, float firstWidth, float width)
{
    const std::vector<std::size_t> words =
        wrap == Wrap::Anywhere ? characterBreaks().find(text_) : wordBreaks().find(text_);
    std::vector<std::size_t> characters;
    std::vector<Cut> lines;
    float room = firstWidth;
    // The narrower or wider first line counts for one round; from then on `room` is the full
    // width.
    for (std::size_t from = 0; from < text_.size(); room = width) {
        std::size_t next = furthest(words, from, room);
        // Goes back by one place, provided that something stays on the line. If "Reach Lv. 20"
        // fits up to byte 10, the line ends at 6 instead and "Lv. 20" moves down together.
        if (wrap == Wrap::Words && next > from && (partsNumber(next) || partsWord(next)))
            if (const auto place = std::ranges::lower_bound(words, next);
                place != words.begin() && *std::prev(place) > from)
                next = *std::prev(place);
        // Where the first line is narrower than the rest and takes no word, it stays empty and the
        // word is tried whole on the next. That happens once at most, since `lines` is no longer
        // empty then.
        const bool moreRoomBelow = lines.empty() && firstWidth < width;
        if (next == from && !moreRoomBelow) {
            if (characters.empty())
                characters = characterBreaks().find(text_);
            brokeWord_ = true;
            next = furthest(characters, from, room);
            // Each round has to move on, or the loop would not end. The list holds the text's end,
            // so there is a place behind `from`.
            if (next == from) // not even one character fits; it goes there all the same
                next = *std::ranges::upper_bound(characters, from);
        }
        // Blanks at the very end of the text stay, and so count towards the last line's width.
        lines.push_back({from, next < text_.size() ? withoutBlanks(from, next) : next, next});
        from = next;
    }
    return lines;
}

// The first line break in the text: its place and the place behind it.
std::pair<std::size_t, std::size_t> findParagraphEnd(std::string_view text, std::size_t from)
{
    const std::size_t end = text.find_first_of("\r\n", from);
    if (end == text.npos)
        return {text.size(), text.npos};
    // "\r\n" is one break of two bytes, not two breaks with an empty line between.
    return {end, end + (text.substr(end, 2) == "\r\n" ? 2 : 1)};
}

// The order in which runs stand on the screen, from the left.
std::vector<std::int32_t> visualOrder(const std::vector<TextRun>& runs)
{
    std::vector<UBiDiLevel> levels;
    for (const TextRun& run : runs)
        levels.push_back(run.level);
    std::vector<std::int32_t> order(runs.size());
    // Fills order[i] with the index of the run that stands i-th from the left: the levels 0, 1, 1,
    // 0 give 0, 2, 1, 3.
    ubidi_reorderVisual(levels.data(), std::int32_t(levels.size()), order.data());
    return order;
}

} // namespace

std::vector<std::size_t> characterEnds(std::string_view text)
{
    return characterBreaks().find(text);
}

void TextBlock::set(std::string_view text, const TextStyle& style, const TextFlow& flow, float firstWidth)
{
    constexpr std::size_t LONGEST = 20'000; // bytes: a server's longer one would hold up the game
    text = text.substr(0, LONGEST);
    glyphs_.clear();
    lines_.clear();
    squeezed_ = false;
    // 0 marks the raster as out of date: paint asks for scales above 0, so the next one collects
    // the quads anew.
    raster_.scale = 0;
    fontSize_ = style.size;
    outline_ = style.outline;
    // From the line's top down to the baseline, with the capitals in the middle: a cap height of
    // 0.7 gives 0.975 of the size, which leaves 0.275 above and below them.
    baseline_ = (LINE_HEIGHT + capHeight(faceOf(style.font))) / 2 * style.size;
    float room = firstWidth < 0 ? flow.width : firstWidth;
    // An empty text still makes one line, and a break at the very end adds an empty one: after
    // "a\n" `from` is 2, which isn't npos yet.
    for (std::size_t from = 0; from != text.npos;) {
        const auto [end, next] = findParagraphEnd(text, from);
        addParagraph(text.substr(from, end - from), from, style, flow, room);
        from = next;
        room = flow.width;
    }
    if (tooMuch(flow))
        shorten(text, style, flow, firstWidth);
    size_ = {0, float(lines_.size()) * LINE_HEIGHT * style.size};
    for (const Line& line : lines_)
        size_.width = std::max(size_.width, line.width);
}

// Shapes in the order of reading, breaks by the widths that gives, and then places the glyphs in
// the order of the screen. `offset` is where the paragraph begins in the whole text; it is added
// to whatever is stored, while the ranges in here count from the paragraph's start.
void TextBlock::addParagraph(std::string_view text, std::size_t offset, const TextStyle& style,
                             const TextFlow& flow, float firstWidth)
{
    const std::vector<TextRun> runs = findRuns(text, style.font);
    // Kept between calls to save allocations, hence the clear.
    static thread_local std::vector<ShapedGlyph> shaped;
    shaped.clear();
    std::vector<std::size_t> runEnds; // in `shaped`
    for (const TextRun& run : runs) {
        shape(text, run, shaped);
        runEnds.push_back(shaped.size());
    }
    float whole = 0;
    for (const ShapedGlyph& glyph : shaped)
        whole += glyph.advance * style.size;

    // One line with everything, unless the text is too wide and may be wrapped.
    std::vector<Cut> cuts{{0, text.size(), text.size()}};
    if (flow.width > 0 && flow.wrap != Wrap::Never && whole > firstWidth + TOLERANCE) {
        std::vector<float> ends(text.size() + 1);
        for (const ShapedGlyph& glyph : shaped)
            ends[glyph.byte + 1] += glyph.advance * style.size;
        for (std::size_t i = 1; i < ends.size(); ++i)
            ends[i] += ends[i - 1];
        LineBreaker breaker(text, ends);
        cuts = breaker.cut(flow.wrap, firstWidth, flow.width);
        squeezed_ = squeezed_ || breaker.brokeWord();
    }

    const std::vector<std::int32_t> order = visualOrder(runs);
    for (const Cut& cut : cuts) {
        Line line{offset + cut.from, offset + cut.to, 0, 0, glyphs_.size(), 0};
        for (const std::int32_t index : order) {
            const auto run = std::size_t(index);
            for (std::size_t i = run == 0 ? 0 : runEnds[run - 1]; i < runEnds[run]; ++i) {
                const ShapedGlyph& glyph = shaped[i];
                // The runs are walked whole for every line, since one run may reach over several;
                // the byte tells which glyphs belong here. Blanks dropped at the break fall out as
                // well.
                if (glyph.byte < cut.from || glyph.byte >= cut.to)
                    continue;
                // line.width serves as the pen: it is where this glyph begins, and grows by the
                // advance afterwards. An odd level means right to left.
                glyphs_.push_back({glyph.face, glyph.glyph, std::uint32_t(offset) + glyph.byte,
                                   Vec2{line.width, 0} + glyph.offset * style.size,
                                   glyph.advance * style.size, runs[run].level % 2 != 0});
                line.width += glyph.advance * style.size;
            }
        }
        line.lastGlyph = glyphs_.size();
        lines_.push_back(line);
    }
}

bool TextBlock::tooMuch(const TextFlow& flow) const
{
    if (flow.maxLines <= 0)
        return false;
    const auto allowed = std::size_t(flow.maxLines);
    return lines_.size() > allowed ||
           (flow.wrap == Wrap::Never && flow.width > 0 && lines_[allowed - 1].width > flow.width + TOLERANCE);
}

// The last line that is allowed takes as many characters as leave room for "…".
void TextBlock::shorten(std::string_view text, const TextStyle& style, const TextFlow& flow, float firstWidth)
{
    const std::size_t from = lines_[std::size_t(flow.maxLines) - 1].from;
    // Reaches to the end of the paragraph, not of the line, so that the "…" can follow part of a
    // word that had been moved down.
    const std::string_view rest = text.substr(from, findParagraphEnd(text, from).first - from);
    std::size_t kept = rest.size();
    if (flow.width > 0) {
        const float room = flow.width - measureText(ELLIPSIS, style).width;
        kept = 0;
        // Measures every beginning anew, because shaping can make a text narrower or wider than
        // the sum of its characters. If none fits, "…" stands alone.
        for (const std::size_t place : characterBreaks().find(rest)) {
            if (measureText(rest.substr(0, place), style).width > room)
                break;
            kept = place;
        }
    }
    const std::string shortened = concat(text.substr(0, from), trim(rest.substr(0, kept)), ELLIPSIS);
    set(shortened, style, {.width = flow.width, .wrap = flow.wrap}, firstWidth);
    // Has to come after set, which resets it.
    squeezed_ = true;
}

void TextBlock::align(float width, float share)
{
    // A share of 0 puts lines to the left, 1 to the right; with 0.5 a line of 60 in a width of 100
    // moves by 20. The quads contain the shift, so they are given up below.
    for (Line& line : lines_)
        line.shift = (width - line.width) * share;
    raster_.scale = 0;
}

float TextBlock::cursorAt(std::size_t byte) const
{
    // The last one, as the text is read, that does not begin behind the cursor.
    const Glyph* nearest = nullptr;
    for (const Glyph& glyph : glyphs_)
        if (glyph.byte <= byte && (!nearest || glyph.byte >= nearest->byte))
            nearest = &glyph;
    if (!nearest)
        return 0;
    // Before a glyph the cursor stands at the edge where reading begins, behind it at the other.
    // With x 10 and advance 8 that is 10 and then 18, but 18 and then 10 if the glyph runs
    // leftwards.
    const bool behind = nearest->byte < byte;
    return nearest->place.x + (behind != nearest->leftwards ? nearest->advance : 0);
}

void TextBlock::drawGlyphs(float scale) const
{
    raster_.scale = scale;
    // Noted before the images are fetched: should fetching change the age, the next paint sees a
    // difference and collects again. The quads point to these images.
    raster_.pagesAge = glyphPagesAge();
    raster_.quads.clear();
    const float pixels = fontSize_ * scale;
    float baseline = -baseline_;
    for (const Line& line : lines_) {
        for (std::size_t i = line.firstGlyph; i < line.lastGlyph; ++i) {
            const Glyph& glyph = glyphs_[i];
            // Splits x into whole pixels and a fraction for which a glyph image of its own exists.
            // With 4 shifts, 10.3 becomes 41 steps: pixel 10, shift 1. The second modulo keeps the
            // shift positive left of zero: -1 step is shift 3 of pixel -1.
            const auto steps = int(std::floor((line.shift + glyph.place.x) * scale * GLYPH_SHIFTS + 0.5f));
            const int shift = (steps % GLYPH_SHIFTS + GLYPH_SHIFTS) % GLYPH_SHIFTS;
            const GlyphImage& fill = glyphImage(*glyph.face, glyph.number, pixels, 0, shift);
            if (!fill.page)
                continue;
            const GlyphImage* outline =
                outline_ > 0 ? &glyphImage(*glyph.face, glyph.number, pixels, outline_ * scale, shift)
                             : nullptr;
            raster_.quads.push_back({&fill, outline && outline->page ? outline : nullptr,
                                     float((steps - shift) / GLYPH_SHIFTS),
                                     std::round((baseline + glyph.place.y) * scale)});
        }
        // y points up, so the next line has a smaller one.
        baseline -= LINE_HEIGHT * fontSize_;
    }
}

void TextBlock::paint(Canvas& canvas, const Transform& place, Vec2 corner, const TextStyle& style,
                      Colour colour) const
{
    const float density = canvas.density();
    // The length of the transformed y axis, in pixels of the screen: a turned text keeps its
    // scale.
    const float scale = std::hypot(place.c, place.d) * density;
    if (scale <= 0)
        return;
    // A text that grows or shrinks isn't drawn anew for each frame, but is taken from the next size of a few.
    const bool rests = lastScale_ == 0 || lastScale_ == scale;
    lastScale_ = scale;
    // Rounds up to the next half power of two, 1.5 to 2 for example, so that images are shrunk
    // rather than enlarged. Once two paints in a row have the same scale, the exact size is used.
    const float wanted = rests ? scale : std::exp2(std::ceil(std::log2(scale) * 2) / 2);
    if (raster_.scale != wanted || raster_.pagesAge != glyphPagesAge())
        drawGlyphs(wanted);

    // The quads are measured in pixels at `wanted`; this brings them back to the node's units,
    // with `corner` as the text's upper left.
    Transform pixels = place * Transform{1 / wanted, 0, 0, 1 / wanted, corner.x, corner.y};
    // Holds for upright text of even scale. At density 2 and a view that begins at 0, a place of
    // 10.3 is 20.6 pixels, is rounded to 21 and becomes 10.5; without that the images would be
    // blurred between pixels.
    if (rests && place.b == 0 && place.c == 0 && place.a == place.d && place.a > 0) {
        // Each pixel of the glyph meets one of the screen.
        const Rect& view = canvas.view();
        pixels = {1 / density,
                  0,
                  0,
                  1 / density,
                  std::round((pixels.tx - view.x) * density) / density + view.x,
                  std::round((pixels.ty - view.y) * density) / density + view.y};
    }
    const auto draw = [&](const GlyphImage& image, Vec2 at, Colour tint) {
        canvas.quad(image.page, pixels,
                    {at.x + image.box.x, at.y + image.box.y, image.box.width, image.box.height}, image.uv,
                    tint);
    };
    if (style.shadow != Vec2{}) {
        const Vec2 fall{std::round(style.shadow.x * wanted), std::round(style.shadow.y * wanted)};
        // Shadows, outlines and fills each go over the whole text before the next layer starts, so
        // that no glyph's outline covers the fill of its neighbour. An outlined glyph casts the
        // shadow of its outline.
        for (const Raster::Quad& quad : raster_.quads)
            if (!quad.fill->coloured)
                draw(quad.outline ? *quad.outline : *quad.fill, Vec2{quad.x, quad.y} + fall,
                     colour * style.shadowColour);
    }
    if (outline_ > 0)
        for (const Raster::Quad& quad : raster_.quads)
            if (quad.outline)
                draw(*quad.outline, {quad.x, quad.y}, colour * style.outlineColour);
    const Colour fill = colour * style.colour;
    // Coloured glyphs such as emoji keep their own colours and take just the alpha of the style.
    const Colour picture = colour * WHITE.withAlpha(style.colour.a);
    for (const Raster::Quad& quad : raster_.quads)
        draw(*quad.fill, {quad.x, quad.y}, quad.fill->coloured ? picture : fill);
}
