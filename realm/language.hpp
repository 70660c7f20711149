// The realm's own words, each lord in his language. Whatever it writes with `inEachLanguage` may lie in
// records and go to many; each who gets it reads it in his own words:
//
//     line.member("titleName", inEachLanguage(post->name));
//     say(speaker, inEachLanguage("Well met, %s!", nameOf(lord)));
//
// The English texts stand in the tables, or as here in the source; their translations in
// res/text/de/tables.txt.
#pragma once

#include "realm/player.hpp"

namespace realm {

// Up to two values fill its %s.
[[nodiscard]] std::string inEachLanguage(std::string_view english, std::string_view first = {},
                                         std::string_view second = {});
// For pages, which aren't sent to a lord.
[[nodiscard]] std::string inLanguageOf(const Player& player, std::string_view english);

// Such as "de"; what his client has said when he signed in.
void noteLanguage(const World& world, std::int64_t account, std::string_view language);
[[nodiscard]] std::string languageOf(const Player& player);
// A message as it goes out to him.
void speakTo(const Player& player, std::string& message);

} // namespace realm
