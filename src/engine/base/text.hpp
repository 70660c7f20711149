// Small helpers for text: joining values, UTF-8, cutting apart.
#pragma once

#include <charconv>
#include <concepts>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace detail {
inline void append(std::string& out, std::string_view part)
{
    out += part;
}
inline void append(std::string& out, char part)
{
    out += part;
}
template<std::integral Number>
void append(std::string& out, Number part)
{
    char digits[32];
    out.append(digits, std::to_chars(digits, digits + sizeof digits, part).ptr);
}
template<std::floating_point Number>
void append(std::string& out, Number part) = delete; // its form depends on who reads it
} // namespace detail

// concat("row ", 12, " of ", name). Fractions need a form of their own: plainNumber, or one for players.
template<class... Parts>
[[nodiscard]] std::string concat(const Parts&... parts)
{
    std::string out;
    (detail::append(out, parts), ...);
    return out;
}

// joined(names, ", "), or of anything else: joined(rows, ", ", &Row::name).
template<class List, class TextOf = std::identity>
[[nodiscard]] std::string joined(const List& list, std::string_view separator, TextOf textOf = {})
{
    std::string text;
    std::string_view between;
    for (const auto& entry : list) {
        text += between;
        detail::append(text, std::invoke(textOf, entry));
        between = separator;
    }
    return text;
}

// "2.5", "200000": without an exponent, and without the noise of reckoning (0.1 + 0.2 is "0.3").
[[nodiscard]] std::string plainNumber(double number);

// numbered("Image_TaxRes_", 3) is "Image_TaxRes_3": how layouts name what recurs.
[[nodiscard]] inline std::string numbered(std::string_view stem, int number)
{
    return concat(stem, number);
}

// The code point at `position`, which moves behind it. A damaged byte reads as U+FFFD and is one byte long.
[[nodiscard]] char32_t nextCodePoint(std::string_view text, std::size_t& position);
[[nodiscard]] std::u32string fromUtf8(std::string_view text);
[[nodiscard]] std::string toUtf8(std::u32string_view text);
void appendUtf8(std::string& out, char32_t codePoint);
[[nodiscard]] std::size_t countCharacters(std::string_view text);

[[nodiscard]] constexpr bool isDigit(char character)
{
    return character >= '0' && character <= '9';
}
[[nodiscard]] std::string replaced(std::string text, std::string_view old, std::string_view fresh);
[[nodiscard]] std::string_view trim(std::string_view text);
// "a,,b" at ',' gives "a", "", "b"; an empty text gives nothing.
[[nodiscard]] std::vector<std::string_view> split(std::string_view text, char separator);
// The whole text must be a number.
[[nodiscard]] std::optional<std::int64_t> parseInt(std::string_view text);
[[nodiscard]] std::optional<double> parseNumber(std::string_view text);
