// The realm's own words, each lord in his language. The English texts stand in the tables, or as here in the
// source; their translations in res/text/de/tables.txt.
//
// A page or a message for one lord is written in his language. What lies in records or goes to many holds
// Wordings, of which each who gets them reads his own:
//
//     line.member("titleName", inEachLanguage(post->name));
//     say(speaker, inEachLanguage("Well met, %s!", nameOf(lord)));
#pragma once

#include "realm/player.hpp"

namespace realm {

// A value of a message or a record: what somebody has typed, which stays as it is, or the realm's own words.
class Wording : public Json
{
public:
    Wording(std::string_view typed);
    Wording(const std::string& typed) : Wording(std::string_view(typed)) {}
    Wording(const char* typed) : Wording(std::string_view(typed)) {}

private:
    friend Wording inEachLanguage(std::string_view, std::string_view, std::string_view);
    explicit Wording(Json words) : Json(std::move(words)) {}
};

// Up to two values fill its %s.
[[nodiscard]] Wording inEachLanguage(std::string_view english, std::string_view first = {},
                                     std::string_view second = {});
[[nodiscard]] std::string inLanguageOf(const Player& player, std::string_view english);

// Such as "de"; what his client has said when he signed in.
void noteLanguage(const World& world, std::int64_t account, std::string_view language);
[[nodiscard]] std::string languageOf(const Player& player);
// Puts the Wordings of a message into his language, as it goes out to him.
void speakTo(const Player& player, std::string& message);

} // namespace realm
