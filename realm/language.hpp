// What neighbours say is one text for all who listen: it is in the language of who has signed in last.
#pragma once

#include "realm/player.hpp"

namespace realm {

// By the numbers of `languageCode`.
void noteLanguage(const World& world, std::int64_t language);
[[nodiscard]] std::int64_t spokenLanguage(const World& world);
// A text of a table in that language.
[[nodiscard]] std::string inSpokenLanguage(const World& world, std::string_view english);

} // namespace realm
