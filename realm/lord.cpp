#include "realm/lord.hpp"

#include "realm/items.hpp"

#include <algorithm>

namespace realm {
namespace {

constexpr Stock FIRST_STOCK{.food = 1000, .wood = 1000, .stone = 300, .gold = 100};
constexpr std::int64_t FIRST_DIAMONDS = 300; // enough for the second crew of builders
constexpr double FIRST_MARCH = 500;          // soldiers in one march
constexpr int GUIDE_OFF = 0;

struct Resource
{
    std::int64_t Stock::*amount;
    const char* column;
    MsgCode update;
    const char* shortage;
};
constexpr Resource RESOURCES[] = {
    {&Stock::food, "food", MsgCode::ROLE_FOOD_UPDATE, "FOOD_NOT_ENOUGH"},
    {&Stock::wood, "wood", MsgCode::ROLE_WOOD_UPDATE, "WOOD_NOT_ENOUGH"},
    {&Stock::stone, "stone", MsgCode::ROLE_STONE_UPDATE, "STONE_NOT_ENOUGH"},
    {&Stock::gold, "gold", MsgCode::ROLE_GOLD_UPDATE, "GOLD_NOT_ENOUGH"},
};

void keep(const Player& player, const Stock& stock)
{
    player.db().run("UPDATE lord SET food = ?, wood = ?, stone = ?, gold = ? WHERE id = ?", stock.food,
                    stock.wood, stock.stone, stock.gold, player.id());
}

std::int64_t number(const Player& player, std::string_view query)
{
    DbRows rows = player.db().query(query, player.id());
    return rows.first() ? rows.first()->integer(0) : 0;
}

void keepDiamonds(const Player& player, std::int64_t amount, Process process)
{
    player.db().run("UPDATE lord SET gem = ? WHERE id = ?", amount, player.id());
    player.send(MsgCode::ROLE_GEM_UPDATE,
                JsonWriter().member("value", amount).member("process", int(process)));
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
        .member("sysTime", player.now().count())
        .member("skipGuideMark", GUIDE_OFF);
}

void grantBeginnings(Player& player, Properties& properties)
{
    properties[std::string(PROPERTYVALUE_BINGLIADD)] += FIRST_MARCH;
    properties["BingliAddPct"] += 0;
    for (const auto& [name, value] : player.config()[countryOf(player)].extPer)
        properties[name] += value;
}

const Feature lord({
    .name = "lord",
    .tables = {"CREATE TABLE IF NOT EXISTS lord (id INTEGER PRIMARY KEY, account INTEGER UNIQUE, name TEXT,"
               " country INTEGER, created INTEGER, level INTEGER, exp INTEGER, gem INTEGER, power INTEGER,"
               " food INTEGER, wood INTEGER, stone INTEGER, gold INTEGER)"},
    .describe = describeLord,
    .grant = grantBeginnings,
    .comesFirst = 100,
});

} // namespace

std::int64_t playerOf(const World& world, std::int64_t account)
{
    DbRows rows = world.db().query("SELECT id FROM lord WHERE account = ?", account);
    return rows.first() ? rows.first()->integer(0) : 0;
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

std::vector<std::int64_t> allLords(const World& world)
{
    std::vector<std::int64_t> lords;
    for (const DbRow& row : world.db().query("SELECT id FROM lord ORDER BY id"))
        lords.push_back(row.integer(0));
    return lords;
}

CountryId countryOf(const Player& player)
{
    return CountryId(number(player, "SELECT country FROM lord WHERE id = ?"));
}

Stock stockOf(const Player& player)
{
    DbRows rows = player.db().query("SELECT food, wood, stone, gold FROM lord WHERE id = ?", player.id());
    const DbRow* row = rows.first();
    return row ? Stock{row->integer(0), row->integer(1), row->integer(2), row->integer(3)} : Stock();
}

void pay(const Player& player, const Stock& price)
{
    if (price == Stock())
        return;
    const Stock left = stockOf(player) - price;
    for (const Resource& resource : RESOURCES)
        if (left.*resource.amount < 0)
            throw Refusal{resource.shortage};
    keep(player, left);
    player.send(MsgCode::ROLE_RESOURCE_UPDATE, JsonWriter()
                                                   .member("food", left.food)
                                                   .member("wood", left.wood)
                                                   .member("stone", left.stone)
                                                   .member("gold", left.gold)
                                                   .member("process", int(Process::Spent)));
}

void gain(const Player& player, const Stock& amount, Process process)
{
    const Stock owned = stockOf(player) + amount;
    keep(player, owned);
    for (const Resource& resource : RESOURCES)
        if (amount.*resource.amount != 0)
            player.send(resource.update,
                        JsonWriter().member("value", owned.*resource.amount).member("process", int(process)));
}

std::int64_t diamondsOf(const Player& player)
{
    return number(player, "SELECT gem FROM lord WHERE id = ?");
}

void payDiamonds(const Player& player, std::int64_t price)
{
    if (price <= 0)
        return;
    player.world().refuseDoubleTap();
    const std::int64_t owned = diamondsOf(player);
    if (owned < price)
        throw Refusal{"GEM_NOT_ENOUGH"};
    keepDiamonds(player, owned - price, Process::Spent);
}

void gainDiamonds(const Player& player, std::int64_t amount, Process process)
{
    keepDiamonds(player, diamondsOf(player) + amount, process);
}

// Experience fills the present level; what is too much goes on to the next.
void gainExperience(const Player& player, std::int64_t amount)
{
    std::int64_t level = number(player, "SELECT level FROM lord WHERE id = ?");
    std::int64_t exp = number(player, "SELECT exp FROM lord WHERE id = ?") + amount;
    ItemAmounts rewards;
    const std::int64_t before = level;
    const auto& levels = player.config().all<LevelRow>();
    for (const LevelRow* next = levels.find(level + 1); next && exp >= next->exp;
         next = levels.find(level + 1)) {
        exp -= next->exp;
        ++level;
        rewards.insert(rewards.end(), next->rewards.begin(), next->rewards.end());
    }
    player.db().run("UPDATE lord SET level = ?, exp = ? WHERE id = ?", level, exp, player.id());
    player.send(
        MsgCode::ROLE_EXP_UPDATE,
        JsonWriter().member("exp", exp).member("level", level).member("process", int(Process::Reward)));
    if (level == before)
        return;
    give(player, rewards, Process::Reward);
    player.send(
        MsgCode::ROLE_LEVELUPINFO,
        JsonWriter().member("oldLevel", before).member("level", level).member("awards", asPairs(rewards)));
}

} // namespace realm
