#include "realm/welfare/welfare.hpp"

#include "realm/language.hpp"

namespace realm::welfare {
namespace {

constexpr std::string_view WHITE_WORDS = "<txt0012,fff6e0>", GOLDEN_WORDS = "<txt0014,ffe07a>";

} // namespace

std::string diamondLine()
{
    return concat(GOLDEN_WORDS, inEachLanguage("| diamonds at once"), '&');
}

std::string worthLine()
{
    return concat(WHITE_WORDS, inEachLanguage("and items worth |"), '&');
}

} // namespace realm::welfare
