#include "realm/language.hpp"

#include "data/table_words.hpp"
#include "data/texts.hpp"
#include "engine/io/files.hpp"

#include <map>

namespace realm {
namespace {

// A member that only the realm's own words have. No typed text can be taken for it: the quotes in a text are
// escaped.
constexpr std::string_view WORDS = "inEachLanguage", OBJECT_OF_WORDS = R"({"inEachLanguage":)";

const Feature feature({
    .name = "language",
    .tables =
        {"CREATE TABLE language (id INTEGER PRIMARY KEY, spoken INTEGER)",
         "CREATE TABLE own_language (account INTEGER PRIMARY KEY, spoken INTEGER)", "DROP TABLE language",
         "DROP TABLE own_language", "CREATE TABLE language (account INTEGER PRIMARY KEY, name TEXT)",
         // The realm's own words once stood in texts, between marks.
         "UPDATE alliance SET notice = trim(notice, char(1))",
         "DELETE FROM chat_line WHERE instr(replace(line, '\\\\', ''), '\\u0001')",
         R"(UPDATE alliance_log SET info = replace(replace(replace(replace(replace(info, '\\', char(3)),)"
         R"( '"\u0001', '{"inEachLanguage":["'), '\u0001"', '"]}'), '\u0002', '","'), char(3), '\\'))"},
});

// Read when somebody first speaks it.
const TableWords& wordsOf(const std::string& language)
{
    static std::map<std::string, std::shared_ptr<const TableWords>> known;
    std::shared_ptr<const TableWords>& words = known[language];
    if (!words)
        words = TableWords::load(language, resources());
    return *words;
}

// The object that `json` begins with.
std::string_view firstObject(std::string_view json)
{
    bool isText = false;
    std::size_t end = 0;
    for (; end < json.size() && (isText || json[end] != '}'); ++end)
        if (json[end] == '"')
            isText = !isText;
        else if (json[end] == '\\')
            ++end;
    return json.substr(0, end + 1);
}

Json asJson(std::string_view text)
{
    return Json::parse(JsonWriter().member("", text).text()).value()[""];
}

std::string translated(const TableWords& words, const Json& wording)
{
    const Json parts = wording[WORDS];
    const std::string line = words.translate(parts.at(0).toText());
    return parts.size() < 3 ? line : formatText(line, {parts.at(1).toText(), parts.at(2).toText()});
}

} // namespace

Wording::Wording(std::string_view typed) : Json(asJson(typed)) {}

Wording inEachLanguage(std::string_view english, std::string_view first, std::string_view second)
{
    std::vector parts{std::string(english)};
    if (!first.empty() || !second.empty())
        parts.insert(parts.end(), {std::string(first), std::string(second)});
    return Wording(Json::parse(JsonWriter().member(WORDS, parts).text()).value());
}

std::string inLanguageOf(const Player& player, std::string_view english)
{
    return wordsOf(languageOf(player)).translate(english);
}

void noteLanguage(const World& world, std::int64_t account, std::string_view language)
{
    world.db().run("INSERT OR REPLACE INTO language VALUES (?, ?)", account, language);
}

std::string languageOf(const Player& player)
{
    DbRows rows = player.db().query(
        "SELECT language.name FROM language JOIN lord USING (account) WHERE lord.id = ?", player.id());
    return rows.first() ? std::string(rows.first()->text(0)) : "en";
}

void speakTo(const Player& player, std::string& message)
{
    std::size_t place = message.find(OBJECT_OF_WORDS);
    if (place == message.npos)
        return;
    const TableWords& words = wordsOf(languageOf(player));
    for (; place != message.npos; place = message.find(OBJECT_OF_WORDS, place)) {
        const std::string_view wording = firstObject(std::string_view(message).substr(place));
        const std::string spoken = asJson(translated(words, Json::parse(wording).value_or(Json()))).dump();
        message.replace(place, wording.size(), spoken);
        place += spoken.size();
    }
}

} // namespace realm
