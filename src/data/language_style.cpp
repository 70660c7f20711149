#include "data/language_style.hpp"

#include "engine/base/text.hpp"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

namespace {

std::string grouped(std::string_view whole, const LanguageStyle& style)
{
    const std::size_t first = whole.starts_with('-') ? 1 : 0;
    std::string text;
    for (std::size_t i = 0; i < whole.size(); ++i) {
        if (i > first && (whole.size() - i) % 3 == 0)
            text += style.thousands;
        text += whole[i];
    }
    return text;
}

} // namespace

const LanguageStyle& styleOf(std::string_view language)
{
    static constexpr LanguageStyle ENGLISH;
    static constexpr std::array<std::pair<std::string_view, LanguageStyle>, 7> OTHERS{{
        {"hans", {",", ".", "", "%", "y/m/d", 0}},
        {"de", {".", ",", "", "\u00A0%", "d.m.y", 0}},
        {"fr", {"\u00A0", ",", "", "\u00A0%", "d/m/y", 2}},
        {"pt", {".", ",", "", "%", "d/m/y", 0}},
        {"ru", {"\u00A0", ",", "", "\u00A0%", "d.m.y", 0}},
        {"tr", {".", ",", "%", "", "d.m.y", 0}},
        {"vi", {".", ",", "", "%", "d/m/y", 0}},
    }};
    const auto* const found =
        std::ranges::find(OTHERS, language, [](const auto& other) { return other.first; });
    return found == OTHERS.end() ? ENGLISH : found->second;
}

std::string writtenNumber(std::int64_t number, const LanguageStyle& style)
{
    return grouped(concat(number), style);
}

std::string writtenNumber(double number, const LanguageStyle& style)
{
    const std::string plain = plainNumber(number);
    const std::size_t point = std::min(plain.find('.'), plain.size());
    std::string text = grouped(std::string_view(plain).substr(0, point), style);
    if (point < plain.size())
        text += concat(style.decimal, std::string_view(plain).substr(point + 1));
    return text;
}

std::string translatedNumber(std::string_view english, const LanguageStyle& style)
{
    std::string text;
    for (const char character : english) {
        if (character == ',')
            text += style.thousands;
        else if (character == '.')
            text += style.decimal;
        else
            text += character;
    }
    return text;
}

std::string inPercent(std::string_view number, const LanguageStyle& style)
{
    const std::size_t sign = number.starts_with('-') || number.starts_with('+') ? 1 : 0;
    return concat(number.substr(0, sign), style.beforePercent, number.substr(sign), style.behindPercent);
}

std::string twoDigits(std::int64_t number)
{
    return concat(number < 10 ? "0" : "", number);
}

std::string writtenDate(int year, int month, int day, const LanguageStyle& style)
{
    std::string text;
    for (const char part : style.date) {
        if (part == 'y')
            text += concat(year);
        else if (part == 'm' || part == 'd')
            text += twoDigits(part == 'm' ? month : day);
        else
            text += part;
    }
    return text;
}

std::string_view formFor(double number, std::string_view forms, const LanguageStyle& style)
{
    const std::vector<std::string_view> all = split(forms, '|');
    const double size = std::abs(number);
    if (all.size() < 3)
        return size == 1 || size < style.pluralFrom ? all.front() : all.back();
    if (size != std::floor(size))
        return all[1];
    const auto count = std::int64_t(std::fmod(size, 100));
    const std::int64_t units = count % 10;
    return all[count / 10 == 1 || units == 0 || units > 4 ? 2 : units == 1 ? 0 : 1];
}

double readNumber(std::string_view written, const LanguageStyle& style)
{
    const std::string whole = replaced(std::string(trim(written)), style.thousands, "");
    return parseNumber(replaced(whole, style.decimal, ".")).value_or(0);
}
