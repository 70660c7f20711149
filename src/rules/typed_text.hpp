// What players may write: names, accounts, numbers. Client and realm ask the same functions.
#pragma once

#include <string_view>

// The measure of all limits on names, announcements and letters: an ASCII character counts 1, three bytes of
// others count 2. So a Chinese character is as long as two letters.
[[nodiscard]] int getStringLength(std::string_view text);

// Accounts, passwords and codes hold letters, digits and "_" only; an empty one is no better.
[[nodiscard]] bool haveIllegalCharacter(std::string_view text);
[[nodiscard]] bool isPureNumber(std::string_view text);
// An identity card's number may end in an X.
[[nodiscard]] bool isNotIDNumber(std::string_view text);
// Controls, and blanks other than the usual one, would let two names look alike.
[[nodiscard]] bool hasUnseenCharacter(std::string_view text);

inline constexpr int SHORTEST_LORD_NAME = 4, LONGEST_LORD_NAME = 20; // by getStringLength
