// How a language writes numbers and dates, and which form a word has behind a number.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// As the servers number them; the others have no number.
inline constexpr std::string_view NUMBERED_LANGUAGES[] = {"en", "hans", "ru", "de", "vi"};

struct LanguageStyle
{
    std::string_view thousands = ",", decimal = ".";
    std::string_view beforePercent, behindPercent = "%"; // around the number: "5%", "5 %", "%5"
    std::string_view date = "m/d/y";
    double pluralFrom = 0; // "1,5 jour"; 0 where only 1 is singular
};

[[nodiscard]] const LanguageStyle& styleOf(std::string_view language);

[[nodiscard]] std::string writtenNumber(std::int64_t number, const LanguageStyle& style); // "12,500"
// Without the noise of reckoning: 0.1 + 0.2 is "0.3".
[[nodiscard]] std::string writtenNumber(double number, const LanguageStyle& style);
// "12,500.5" in the signs of another language.
[[nodiscard]] std::string translatedNumber(std::string_view english, const LanguageStyle& style);
// A written number as a share: "5%", "-5%"; in Turkish "-%5".
[[nodiscard]] std::string inPercent(std::string_view number, const LanguageStyle& style);
[[nodiscard]] std::string twoDigits(std::int64_t number); // "07"
[[nodiscard]] std::string writtenDate(int year, int month, int day, const LanguageStyle& style);

// Of "one|many", or of "one|few|many" as Russian has them, the form behind this number.
[[nodiscard]] std::string_view formFor(double number, std::string_view forms, const LanguageStyle& style);
// What a text written in this style says; 0 if that is no number.
[[nodiscard]] double readNumber(std::string_view written, const LanguageStyle& style);
