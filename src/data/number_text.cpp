#include "data/number_text.hpp"

#include "data/language_style.hpp"
#include "data/texts.hpp"

std::string numberText(std::int64_t number)
{
    return writtenNumber(number, styleOf(texts().language()));
}

std::string percentText(double percent)
{
    const LanguageStyle& style = styleOf(texts().language());
    return inPercent(writtenNumber(percent, style), style);
}
