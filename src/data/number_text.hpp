// Amounts as players read them, in the signs of their language.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

[[nodiscard]] std::string numberText(std::int64_t number); // "12,500"; in German "12.500"
// The same of a number that a server has written; any other text stays as it is.
[[nodiscard]] std::string numberText(std::string_view told);
// For small places: "9,120", "15.0 K", "1.2 M", "2.5 B", to the nearest tenth.
[[nodiscard]] std::string shortNumber(std::int64_t number);
// The same for the corner of a cell, which has no room for more than three digits: "15.0 K", but "250 K".
[[nodiscard]] std::string cellNumber(std::int64_t number);
// "1,200.5", without the noise of reckoning: 0.07 × 100 is "7".
[[nodiscard]] std::string decimalText(double number);
[[nodiscard]] std::string fixedText(double number, int decimals);    // "2.50"
[[nodiscard]] std::string percentText(double percent);               // "7%"; in German "7 %", in Turkish "%7"
[[nodiscard]] std::string percentText(double percent, int decimals); // "66.67%"

// A store's price with its currency mark before or behind it: "US$4.99", "4,99 €".
struct PriceText
{
    double price = 0;
    std::string mark;
};
[[nodiscard]] std::optional<PriceText> subIAPPrice(std::string_view text);
