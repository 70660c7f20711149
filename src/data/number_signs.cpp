#include "data/number_signs.hpp"

#include <algorithm>
#include <array>
#include <utility>

const NumberSigns& numberSigns(std::string_view language)
{
    static constexpr NumberSigns ENGLISH;
    static constexpr std::array<std::pair<std::string_view, NumberSigns>, 6> OTHERS{{
        {"de", {".", ",", "", "\u00A0%"}},
        {"fr", {"\u00A0", ",", "", "\u00A0%"}},
        {"pt", {".", ",", "", "%"}},
        {"ru", {"\u00A0", ",", "", "\u00A0%"}},
        {"tr", {".", ",", "%", ""}},
        {"vi", {".", ",", "", "%"}},
    }};
    const auto* const found = std::ranges::find(OTHERS, language, &decltype(OTHERS)::value_type::first);
    return found == OTHERS.end() ? ENGLISH : found->second;
}

std::string localNumber(std::string_view english, const NumberSigns& signs)
{
    std::string text;
    for (const char character : english) {
        if (character == ',')
            text += signs.thousands;
        else if (character == '.')
            text += signs.decimal;
        else
            text += character;
    }
    return text;
}
