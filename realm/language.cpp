#include "realm/language.hpp"

namespace realm {
namespace {

const Feature feature({
    .name = "language",
    .tables = {"CREATE TABLE language (id INTEGER PRIMARY KEY, spoken INTEGER)"},
});

} // namespace

void noteLanguage(const World& world, std::int64_t language)
{
    world.db().run("INSERT OR REPLACE INTO language VALUES (1, ?)", language);
}

std::int64_t spokenLanguage(const World& world)
{
    DbRows rows = world.db().query("SELECT spoken FROM language");
    return rows.first() ? rows.first()->integer(0) : 0;
}

} // namespace realm
