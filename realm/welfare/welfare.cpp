#include "realm/welfare/welfare.hpp"

#include "data/texts.hpp"
#include "realm/language.hpp"

namespace realm::welfare {
namespace {

constexpr std::string_view WHITE_WORDS = "<txt0012,fff6e0>", GOLDEN_WORDS = "<txt0014,ffe07a>";

} // namespace

bool speaksChinese(const Player& player)
{
    return languageOf(player) == languageCode("hans");
}

std::string diamondLine(const Player& player)
{
    return concat(GOLDEN_WORDS, speaksChinese(player) ? "立得|钻石" : "| diamonds at once", '&');
}

std::string worthLine(const Player& player)
{
    return concat(WHITE_WORDS, speaksChinese(player) ? "另赠价值|钻石的道具" : "and items worth |", '&');
}

} // namespace realm::welfare
