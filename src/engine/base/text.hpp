// Small helpers for text: joining values, UTF-8, cutting apart.
#pragma once

#include <charconv>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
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
template<class Number>
requires std::is_arithmetic_v<Number>
void append(std::string& out, Number part)
{
    char digits[32];
    out.append(digits, std::to_chars(digits, digits + sizeof digits, part).ptr);
}
} // namespace detail

// concat("row ", 12, " of ", name): numbers in their shortest form.
template<class... Parts>
[[nodiscard]] std::string concat(const Parts&... parts)
{
    std::string out;
    (detail::append(out, parts), ...);
    return out;
}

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

[[nodiscard]] std::string_view trim(std::string_view text);
// "a,,b" at ',' gives "a", "", "b"; an empty text gives nothing.
[[nodiscard]] std::vector<std::string_view> split(std::string_view text, char separator);
// The whole text must be a number.
[[nodiscard]] std::optional<std::int64_t> parseInt(std::string_view text);
[[nodiscard]] std::optional<double> parseNumber(std::string_view text);
