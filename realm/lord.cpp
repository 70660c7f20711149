#include "realm/lord.hpp"

#include "data/stock.hpp"
#include "realm/tickets.hpp"

namespace realm {
namespace {

constexpr Stock FIRST_STOCK{.food = 1000, .wood = 1000, .stone = 300, .gold = 100};
constexpr std::int64_t FIRST_DIAMONDS = 300; // enough for the second crew of builders
constexpr double FIRST_MARCH = 500;          // soldiers in one march

std::int64_t number(const Player& player, std::string_view query)
{
    return player.db().integer(query, player.id());
}

void describeLord(Player& player, JsonWriter& record)
{
    DbRows rows =
        player.db().query("SELECT name, country, created, level, exp, gem, power, food, wood, stone, gold"
                          " FROM lord WHERE id = ?",
                          player.id());
    const DbRow* lord = rows.first();
    if (!lord)
        throw Refusal{"NOT_FOUND_PLAYER"};
    record.member("uid", player.id())
        .member("sid", SERVER_ID)
        .member("name", lord->text(0))
        .member("country", lord->integer(1))
        .member("roleCreateTime", lord->integer(2) / 1000)
        .member("level", lord->integer(3))
        .member("exp", lord->integer(4))
        .member("gem", lord->integer(5))
        .member("fightPower", lord->integer(6))
        .member("food", lord->integer(7))
        .member("wood", lord->integer(8))
        .member("stone", lord->integer(9))
        .member("gold", lord->integer(10))
        .member("sysTime", player.now().count());
}

void grantBeginnings(Player& player, Properties& properties)
{
    properties[std::string(PROPERTYVALUE_BINGLIADD)] += FIRST_MARCH;
    properties["BingliAddPct"] += 0;
    addTo(properties, player.config()[countryOf(player)].extPer);
}

const Feature lord({
    .name = "lord",
    .tables = {"CREATE TABLE IF NOT EXISTS lord (id INTEGER PRIMARY KEY, account INTEGER UNIQUE, name TEXT,"
               " country INTEGER, created INTEGER, level INTEGER, exp INTEGER, gem INTEGER, power INTEGER,"
               " food INTEGER, wood INTEGER, stone INTEGER, gold INTEGER)",
               // Commas part the fields of many lists. Nobody can name himself so any more.
               "UPDATE lord SET name = trim(replace(name, ',', ' ')) WHERE instr(name, ',')"
               " AND trim(replace(name, ',', ' ')) NOT IN (SELECT name FROM lord)",
               // The commas of a Chinese keyboard part the names of those to whom a letter goes.
               "UPDATE lord SET name = replace(replace(name, '，', '·'), '、', '·')"
               " WHERE id IN (SELECT min(id) FROM lord GROUP BY"
               " replace(replace(name, '，', '·'), '、', '·') COLLATE NOCASE HAVING count(*) = 1)"},
    .describe = describeLord,
    .grant = grantBeginnings,
    .comesFirst = 100,
});

} // namespace

std::int64_t playerOf(const World& world, std::int64_t account)
{
    return world.db().integer("SELECT id FROM lord WHERE account = ?", account);
}

std::int64_t createLord(World& world, std::int64_t account, CountryId country)
{
    world.db().run(
        "INSERT INTO lord (account, country, created, level, exp, gem, power, food, wood, stone, gold)"
        " VALUES (?, ?, ?, 1, 0, ?, 0, ?, ?, ?, ?)",
        account, country.number(), world.now().count(), FIRST_DIAMONDS, FIRST_STOCK.food, FIRST_STOCK.wood,
        FIRST_STOCK.stone, FIRST_STOCK.gold);
    world.db().run("UPDATE lord SET name = 'Lord' || (1000 + id) WHERE account = ?", account);
    return playerOf(world, account);
}

std::vector<Player> allLords(World& world)
{
    return lordsFrom(world, "SELECT id FROM lord ORDER BY id");
}

std::int64_t findLord(const World& world, std::string_view name)
{
    return world.db().integer("SELECT id FROM lord WHERE name = ?1 COLLATE NOCASE ORDER BY name = ?1 DESC",
                              trim(name));
}

CountryId countryOf(const Player& player)
{
    return CountryId(number(player, "SELECT country FROM lord WHERE id = ?"));
}

int levelOf(const Player& player)
{
    return int(number(player, "SELECT level FROM lord WHERE id = ?"));
}

std::int64_t powerOf(const Player& player)
{
    return number(player, "SELECT power FROM lord WHERE id = ?");
}

std::string nameOf(const Player& player)
{
    DbRows rows = player.db().query("SELECT name FROM lord WHERE id = ?", player.id());
    return rows.first() ? std::string(rows.first()->text(0)) : "";
}

} // namespace realm
