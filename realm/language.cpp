#include "realm/language.hpp"

#include "data/table_words.hpp"
#include "data/texts.hpp"
#include "engine/io/files.hpp"

namespace realm {
namespace {

const Feature feature({
    .name = "language",
    .tables = {"CREATE TABLE language (id INTEGER PRIMARY KEY, spoken INTEGER)",
               "CREATE TABLE own_language (account INTEGER PRIMARY KEY, spoken INTEGER)"},
});

std::string translate(std::int64_t language, std::string_view english)
{
    static const std::shared_ptr<const TableWords> CHINESE = TableWords::load("hans", resources());
    return language == languageCode("hans") ? CHINESE->translate(english) : std::string(english);
}

} // namespace

void noteLanguage(const World& world, std::int64_t account, std::int64_t language)
{
    world.db().run("INSERT OR REPLACE INTO language VALUES (1, ?)", language);
    world.db().run("INSERT OR REPLACE INTO own_language VALUES (?, ?)", account, language);
}

std::int64_t languageOf(const Player& player)
{
    DbRows rows = player.db().query("SELECT spoken FROM own_language l JOIN lord ON lord.account = l.account"
                                    " WHERE lord.id = ?",
                                    player.id());
    return rows.first() ? rows.first()->integer(0) : spokenLanguage(player.world());
}

std::string inLanguageOf(const Player& player, std::string_view english)
{
    return translate(languageOf(player), english);
}

std::int64_t spokenLanguage(const World& world)
{
    DbRows rows = world.db().query("SELECT spoken FROM language");
    return rows.first() ? rows.first()->integer(0) : 0;
}

std::string inSpokenLanguage(const World& world, std::string_view english)
{
    return translate(spokenLanguage(world), english);
}

} // namespace realm
