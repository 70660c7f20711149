// How a language writes numbers.
#pragma once

#include <string>
#include <string_view>

struct NumberSigns
{
    std::string_view thousands = ",", decimal = ".";
    std::string_view beforePercent, behindPercent = "%"; // around the number: "5%", "5 %", "%5"
};

[[nodiscard]] const NumberSigns& numberSigns(std::string_view language);
// A number in English, such as "1,200.5", as the language writes it.
[[nodiscard]] std::string localNumber(std::string_view english, const NumberSigns& signs);
