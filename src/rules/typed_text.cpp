#include "rules/typed_text.hpp"

#include <algorithm>

namespace {

constexpr bool isDigit(char c)
{
    return c >= '0' && c <= '9';
}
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
