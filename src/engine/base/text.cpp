/*
 * Converts between UTF-8 and code points, formats and parses numbers, and cuts text apart.
 * Decoding and counting both step through nextCodePoint(), so they agree on what a damaged byte
 * counts for. What trim() and split() return are views into the caller's text, which must outlive
 * them.
 */
#include "engine/base/text.hpp"

#include <array>

std::string plainNumber(double number)
{
    constexpr int DIGITS = 14; // what lies beyond is noise
    std::array<char, 400> text{};
    char* const begin = text.data();
    char* const end = begin + text.size();
    // Rounds to 14 significant digits, reads that back and writes the shortest fixed form of the
    // result: 0.30000000000000004 becomes 0.3. The largest doubles have 309 digits before the
    // point, hence the long buffer.
    const char* const rounded = std::to_chars(begin, end, number, std::chars_format::general, DIGITS).ptr;
    const double clean = parseNumber({begin, rounded}).value_or(0) + 0.0; // and no "-0"
    return {begin, std::to_chars(begin, end, clean, std::chars_format::fixed).ptr};
}

// `position` must lie within the text, as its byte is read unchecked.
char32_t nextCodePoint(std::string_view text, std::size_t& position)
{
    constexpr char32_t DAMAGED = 0xFFFD;
    const auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
    const unsigned char first = byte(position);
    // Bytes 0x80 to 0xBF only continue a character, and 0xC0 and 0xC1 could only start an overlong
    // one; neither can come first.
    const int length = first < 0x80 ? 1 : first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : first >= 0xC2 ? 2 : 0;
    if (length == 0 || first > 0xF4 || position + length > text.size()) {
        ++position;
        return DAMAGED;
    }
    // Keeps the payload of the first byte; each further byte adds six bits. E2 82 AC gives 0x2,
    // then 0x82, then 0x20AC.
    char32_t point = length == 1 ? first : first & (0x7F >> length);
    for (int i = 1; i < length; ++i) {
        if ((byte(position + i) & 0xC0) != 0x80) {
            // One byte only, so that a sound character right after a broken one is still read.
            ++position;
            return DAMAGED;
        }
        point = (point << 6) | (byte(position + i) & 0x3F);
    }
    constexpr char32_t SMALLEST[] = {0, 0, 0x80, 0x800, 0x10000};
    const bool surrogate = point >= 0xD800 && point < 0xE000;
    // Refuses values written longer than needed, such as E0 80 80 for 0, and the halves of UTF-16
    // pairs.
    if (point < SMALLEST[length] || point > 0x10FFFF || surrogate) {
        ++position;
        return DAMAGED;
    }
    position += length;
    return point;
}

std::u32string fromUtf8(std::string_view text)
{
    std::u32string out;
    out.reserve(text.size());
    for (std::size_t i = 0; i < text.size();)
        out += nextCodePoint(text, i);
    return out;
}

void appendUtf8(std::string& out, char32_t point)
{
    if (point < 0x80) {
        out += char(point);
        return;
    }
    // The number of bytes after the first. U+20AC has two: 0xE0 | 0x2 is E2, then follow 82 and
    // AC.
    const int tails = point < 0x800 ? 1 : point < 0x10000 ? 2 : 3;
    constexpr unsigned char MARKS[] = {0, 0xC0, 0xE0, 0xF0};
    out += char(MARKS[tails] | (point >> (6 * tails)));
    for (int i = tails - 1; i >= 0; --i)
        out += char(0x80 | ((point >> (6 * i)) & 0x3F));
}

std::string toUtf8(std::u32string_view text)
{
    std::string out;
    for (char32_t point : text)
        appendUtf8(out, point);
    return out;
}

std::size_t countCharacters(std::string_view text)
{
    std::size_t count = 0;
    for (std::size_t i = 0; i < text.size(); ++count)
        (void)nextCodePoint(text, i);
    return count;
}

std::string replaced(std::string text, std::string_view old, std::string_view fresh)
{
    // Goes on behind what was put in, so replacing "a" by "aa" ends. `old` must not be empty.
    for (std::size_t at = 0; (at = text.find(old, at)) != text.npos; at += fresh.size())
        text.replace(at, old.size(), fresh);
    return text;
}

std::string_view trim(std::string_view text)
{
    constexpr std::string_view BLANKS = " \t\r\n";
    const std::size_t begin = text.find_first_not_of(BLANKS);
    return begin == text.npos ? "" : text.substr(begin, text.find_last_not_of(BLANKS) - begin + 1);
}

std::vector<std::string_view> split(std::string_view text, char separator)
{
    std::vector<std::string_view> parts;
    if (text.empty())
        return parts;
    for (std::size_t begin = 0;;) {
        const std::size_t end = text.find(separator, begin);
        // At the last part `end` is npos, and substr() cuts the length to what is left. "a," gives
        // "a" and "".
        parts.push_back(text.substr(begin, end - begin));
        if (end == text.npos)
            return parts;
        begin = end + 1;
    }
}

template<class Number>
static std::optional<Number> parseWhole(std::string_view text)
{
    Number value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // Trailing characters, as in "12x", and numbers out of range give nothing. Leading blanks and
    // a plus sign fail too, so callers trim first.
    if (error != std::errc() || end != text.data() + text.size())
        return std::nullopt;
    return value;
}

std::optional<std::int64_t> parseInt(std::string_view text)
{
    return parseWhole<std::int64_t>(text);
}
std::optional<double> parseNumber(std::string_view text)
{
    return parseWhole<double>(text);
}
