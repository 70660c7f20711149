/*
 * Builds two lines of text for a pack's card, each from a style tag, the words in the reader's
 * language and a closing ampersand.
 */
#include "realm/welfare/welfare.hpp"

#include "realm/language.hpp"

namespace realm::welfare {
namespace {

constexpr std::string_view WHITE_WORDS = "<txt0012,fff6e0>", GOLDEN_WORDS = "<txt0014,ffe07a>";

} // namespace

std::string diamondLine(const Player& reader)
{
    return concat(GOLDEN_WORDS, inLanguageOf(reader, "| diamonds at once"), '&');
}

std::string worthLine(const Player& reader)
{
    return concat(WHITE_WORDS, inLanguageOf(reader, "and items worth |"), '&');
}

} // namespace realm::welfare
