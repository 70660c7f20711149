// What players may write: names, accounts, numbers. Client and realm ask the same functions.
#pragma once

#include <string>
#include <string_view>

// The measure of all limits on names, announcements and letters: an ASCII character counts 1, three bytes of
// others count 2. So a Chinese character is as long as two letters.
[[nodiscard]] int getStringLength(std::string_view text);
// By that measure an accented letter alone is nothing, so whoever has typed enough characters passes too.
[[nodiscard]] bool isTooShort(std::string_view text, int shortest);

// Accounts, passwords and codes hold letters, digits and "_" only; an empty one is no better.
[[nodiscard]] bool haveIllegalCharacter(std::string_view text);
[[nodiscard]] bool isPureNumber(std::string_view text);
// An identity card's number may end in an X.
[[nodiscard]] bool isNotIDNumber(std::string_view text);
// Controls, and blanks other than the usual one, would let two names look alike.
[[nodiscard]] bool hasUnseenCharacter(std::string_view text);
// Commas part the names in a list; a Chinese keyboard types others than ",".
[[nodiscard]] std::string withPlainCommas(std::string_view text);
// "Oak" and "OAK" name the same: the realm compares the letters from A to Z so.
[[nodiscard]] bool isSameName(std::string_view name, std::string_view other);

inline constexpr int SHORTEST_LORD_NAME = 4, LONGEST_LORD_NAME = 20; // by getStringLength
