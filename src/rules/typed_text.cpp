#include "rules/typed_text.hpp"

#include "engine/base/text.hpp"

#include <algorithm>

namespace {

constexpr bool isLetter(char c)
{
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}

bool holdsOnly(std::string_view text, bool (*allowed)(char))
{
    return !text.empty() && std::ranges::all_of(text, allowed);
}

} // namespace

int getStringLength(std::string_view text)
{
    const auto ascii = std::ranges::count_if(text, [](unsigned char c) { return c < 128; });
    return int(ascii + (std::ssize(text) - ascii) / 3 * 2);
}

bool isTooShort(std::string_view text, int shortest)
{
    return getStringLength(text) < shortest && int(countCharacters(text)) < shortest;
}

bool haveIllegalCharacter(std::string_view text)
{
    return !holdsOnly(text, [](char c) { return isDigit(c) || isLetter(c) || c == '_'; });
}

bool isPureNumber(std::string_view text)
{
    return holdsOnly(text, isDigit);
}

bool isNotIDNumber(std::string_view text)
{
    return !holdsOnly(text, [](char c) { return isDigit(c) || c == 'x' || c == 'X'; });
}

static bool isUnseen(char32_t c)
{
    constexpr std::pair<char32_t, char32_t> RANGES[]{
        {0, 0x1F},        {0x7F, 0xA0},     {0xAD, 0xAD},     {0x115F, 0x1160}, {0x1680, 0x1680},
        {0x2000, 0x200F}, {0x2028, 0x202F}, {0x205F, 0x206F}, {0x2800, 0x2800}, {0x3000, 0x3000},
        {0x3164, 0x3164}, {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0}};
    return std::ranges::any_of(RANGES,
                               [c](const auto& range) { return c >= range.first && c <= range.second; });
}

bool hasUnseenCharacter(std::string_view text)
{
    return std::ranges::any_of(fromUtf8(text), isUnseen);
}

std::string withPlainCommas(std::string_view text)
{
    return replaced(replaced(std::string(text), "，", ","), "、", ",");
}

bool isSameName(std::string_view name, std::string_view other)
{
    const auto lowered = [](char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; };
    return std::ranges::equal(name, other, {}, lowered, lowered);
}
