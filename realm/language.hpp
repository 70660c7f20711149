// The languages of those who sign in, by the numbers of `languageCode`.
#pragma once

#include "realm/player.hpp"

namespace realm {

void noteLanguage(const World& world, std::int64_t account, std::int64_t language);
[[nodiscard]] std::int64_t languageOf(const Player& player);
// A text of a table, as he reads it.
[[nodiscard]] std::string inLanguageOf(const Player& player, std::string_view english);
// For one text that all hear, such as what neighbours say: that of who has signed in last.
[[nodiscard]] std::int64_t spokenLanguage(const World& world);
[[nodiscard]] std::string inSpokenLanguage(const World& world, std::string_view english);

} // namespace realm
