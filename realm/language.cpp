#include "realm/language.hpp"

#include "data/table_words.hpp"
#include "data/texts.hpp"
#include "engine/io/files.hpp"

#include <map>

namespace realm {
namespace {

// Around such a text, and between it and its values. No other text has them; JSON writes them as below.
constexpr char MARK = '\x01', NEXT = '\x02';
constexpr std::string_view MARK_IN_JSON = "\\u0001";

const Feature feature({
    .name = "language",
    .tables = {"CREATE TABLE language (id INTEGER PRIMARY KEY, spoken INTEGER)",
               "CREATE TABLE own_language (account INTEGER PRIMARY KEY, spoken INTEGER)",
               "DROP TABLE language", "DROP TABLE own_language",
               "CREATE TABLE language (account INTEGER PRIMARY KEY, name TEXT)"},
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

std::string translated(const TableWords& words, std::string_view text)
{
    const std::vector<std::string_view> parts = split(text, NEXT);
    const std::string line = words.translate(parts.front());
    return parts.size() < 3 ? line : formatText(line, {parts[1], parts[2]});
}

// Up to the quote that ends this text in JSON.
std::size_t lengthOfText(std::string_view json)
{
    std::size_t length = 0;
    while (length < json.size() && json[length] != '"')
        length += json[length] == '\\' ? 2 : 1;
    return length;
}

std::string fromJson(std::string_view inQuotes)
{
    return Json::parse(concat("[\"", inQuotes, "\"]")).value_or(Json()).at(0).toText();
}

std::string asJson(std::string_view text)
{
    constexpr std::string_view BEFORE = R"({"":")", BEHIND = R"("})";
    const std::string object = JsonWriter().member("", text).text();
    return object.substr(BEFORE.size(), object.size() - BEFORE.size() - BEHIND.size());
}

} // namespace

std::string inEachLanguage(std::string_view english, std::string_view first, std::string_view second)
{
    std::string text = concat(MARK, english);
    if (!first.empty() || !second.empty())
        text += concat(NEXT, first, NEXT, second);
    return text + MARK;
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
    std::string_view rest = message;
    if (rest.find(MARK_IN_JSON) == rest.npos)
        return;
    const TableWords& words = wordsOf(languageOf(player));
    std::string spoken;
    for (std::size_t begin; (begin = rest.find(MARK_IN_JSON)) != rest.npos;) {
        spoken += rest.substr(0, begin);
        rest.remove_prefix(begin + MARK_IN_JSON.size());
        const std::size_t end = rest.find(MARK_IN_JSON);
        if (end > lengthOfText(rest))
            continue; // a single sign that somebody has typed
        spoken += asJson(translated(words, fromJson(rest.substr(0, end))));
        rest.remove_prefix(end + MARK_IN_JSON.size());
    }
    message = spoken.append(rest);
}

} // namespace realm
