#include "kit/number_text.hpp"

#include "engine/base/text.hpp"

#include <algorithm>
#include <array>

std::string numberText(std::int64_t number)
{
    const std::string digits = concat(number);
    const std::size_t first = number < 0 ? 1 : 0;
    std::string text;
    for (std::size_t i = 0; i < digits.size(); ++i) {
        if (i > first && (digits.size() - i) % 3 == 0)
            text += ',';
        text += digits[i];
    }
    return text;
}

std::string shortNumber(std::int64_t number)
{
    if (number < 0)
        return concat('-', shortNumber(-number));
    if (number < 10'000)
        return numberText(number);
    struct Unit
    {
        std::int64_t size;
        char mark;
    };
    static constexpr std::array UNITS{Unit{1'000'000'000, 'B'}, Unit{1'000'000, 'M'}, Unit{1'000, 'K'}};
    const Unit unit = *std::ranges::find_if(UNITS, [number](const Unit& u) { return number >= u.size; });
    // Three digits, the rest cut off.
    const std::int64_t whole = number / unit.size;
    const int decimals = whole < 10 ? 2 : whole < 100 ? 1 : 0;
    std::string fraction =
        concat(number % unit.size * 100 / unit.size + 100).substr(1, std::size_t(decimals));
    fraction.erase(fraction.find_last_not_of('0') + 1);
    return concat(whole, fraction.empty() ? "" : ".", fraction, unit.mark);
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
