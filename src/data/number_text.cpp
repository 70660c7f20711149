#include "data/number_text.hpp"

#include "data/language_style.hpp"
#include "data/texts.hpp"
#include "engine/base/text.hpp"

#include <algorithm>
#include <array>
#include <charconv>
#include <limits>

namespace {

const LanguageStyle& style()
{
    return styleOf(texts().language());
}

// From `wholeFrom` of a unit on without its tenths.
std::string shortened(std::int64_t number, std::int64_t wholeFrom)
{
    if (number < 10'000)
        return numberText(number);
    struct Unit
    {
        std::int64_t size;
        char mark;
    };
    static constexpr std::array UNITS{Unit{1'000'000'000, 'B'}, Unit{1'000'000, 'M'}, Unit{1'000, 'K'}};
    // What would be rounded up to a thousand of one unit is one of the next.
    const Unit unit =
        *std::ranges::find_if(UNITS, [number](const Unit& u) { return number >= u.size - u.size / 20'000; });
    const std::int64_t tenths = (number / (unit.size / 100) + 5) / 10;
    std::string text = concat(tenths / 10);
    if (tenths / 10 < wholeFrom)
        text += concat(style().decimal, tenths % 10);
    return concat(text, ' ', unit.mark);
}

} // namespace

std::string numberText(std::int64_t number)
{
    return writtenNumber(number, style());
}

std::string numberText(std::string_view told)
{
    const std::optional<std::int64_t> number = parseInt(told);
    return number ? numberText(*number) : std::string(told);
}

std::string decimalText(double number)
{
    return writtenNumber(number, style());
}

std::string fixedText(double number, int decimals)
{
    std::array<char, 64> digits{};
    const char* const end =
        std::to_chars(digits.begin(), digits.end(), number, std::chars_format::fixed, decimals).ptr;
    return translatedNumber({digits.data(), end}, style());
}

std::string percentText(double percent)
{
    return inPercent(decimalText(percent), style());
}

std::string percentText(double percent, int decimals)
{
    return inPercent(fixedText(percent, decimals), style());
}

std::string shortNumber(std::int64_t number)
{
    return shortened(number, std::numeric_limits<std::int64_t>::max());
}

std::string cellNumber(std::int64_t number)
{
    return shortened(number, 100);
}

std::optional<PriceText> subIAPPrice(std::string_view text)
{
    static constexpr std::string_view DIGITS = "0123456789";
    const std::size_t begin = text.find_first_of(DIGITS);
    if (begin == text.npos)
        return std::nullopt;
    const std::size_t end = text.find_last_of(DIGITS) + 1;
    std::string number(text.substr(begin, end - begin));
    // Two digits behind the last sign are the fraction; every other sign only parts thousands.
    const std::size_t sign = number.find_last_not_of(DIGITS);
    const bool fraction = sign != number.npos && number.size() - sign <= 3;
    std::string plain;
    for (std::size_t i = 0; i < number.size(); ++i) {
        if (DIGITS.find(number[i]) != DIGITS.npos)
            plain += number[i];
        else if (fraction && i == sign)
            plain += '.';
    }
    const std::string_view mark = trim(begin > 0 ? text.substr(0, begin) : text.substr(end));
    return PriceText{parseNumber(plain).value_or(0), std::string(mark)};
}
