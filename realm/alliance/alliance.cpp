// Alliances and their members, as they are kept.
#include "data/config/currencies.hpp"
#include "realm/alliance/changes.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/lord.hpp"
#include "realm/map/cells.hpp"

namespace realm::alliance {
namespace {

constexpr std::string_view COLUMNS =
    "id, name, short_name, notice, flag, free_flags, level, exp, activity,"
    " recruits, min_level, min_power, needs_pack, heir, handed_over, dissolved";

Alliance read(const DbRow& row)
{
    return {.id = row.integer(0),
            .name = std::string(row.text(1)),
            .shortName = std::string(row.text(2)),
            .notice = std::string(row.text(3)),
            .flag = int(row.integer(4)),
            .freeFlags = int(row.integer(5)),
            .level = int(row.integer(6)),
            .exp = row.integer(7),
            .activity = row.integer(8),
            .recruits = row.integer(9) != 0,
            .minLevel = int(row.integer(10)),
            .minPower = row.integer(11),
            .needsPack = row.integer(12) != 0,
            .heir = row.integer(13),
            .handedOverAt = Millis(row.integer(14)),
            .dissolvedAt = Millis(row.integer(15))};
}

// --- What other features ask ---

std::optional<OccState> relation(const Player& viewer, std::int64_t holder)
{
    return areAllies(viewer, {viewer.world(), holder}) ? std::optional(OCC_STATE_ALLIED) : std::nullopt;
}

void countContribution(const Player& player, const Deed& deed)
{
    if (deed.kind != GAINED || deed.subject != CONTRIBUTION.number() || idOf(player) == 0)
        return;
    player.db().run("UPDATE alliance_member SET contribution = contribution + ? WHERE lord = ?", deed.count,
                    player.id());
    did(player, "contributeToAlliance", deed.count);
}

Progress measureBelonging(const Player& player, const Goal&)
{
    return {.value = idOf(player) != 0};
}

const Feature feature({
    .name = "alliances",
    .tables =
        {"CREATE TABLE alliance (id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT COLLATE NOCASE,"
         " short_name TEXT COLLATE NOCASE, notice TEXT, flag INTEGER, free_flags INTEGER, level INTEGER,"
         " exp INTEGER, activity INTEGER, recruits INTEGER, min_level INTEGER, min_power INTEGER,"
         " needs_pack INTEGER, heir INTEGER, handed_over INTEGER, dissolved INTEGER)",
         "CREATE TABLE alliance_member (lord INTEGER PRIMARY KEY, alliance INTEGER, degree INTEGER,"
         " contribution INTEGER, joined INTEGER)",
         "CREATE INDEX alliance_members ON alliance_member (alliance)"},
    .hooks = {Relation{relation}, Hears{countContribution},
              Measure{"joinUnions", measureBelonging, {"NOT_HAVE_FAMILY"}}},
    .comesFirst = 10,
});

} // namespace

std::int64_t idOf(const Player& player)
{
    return player.db().integer("SELECT alliance FROM alliance_member WHERE lord = ?", player.id());
}

std::optional<Alliance> of(const Player& player)
{
    return find(player.world(), idOf(player));
}

std::string tagOf(const Player& player)
{
    return of(player).value_or(Alliance()).shortName;
}

std::optional<Alliance> find(const World& world, std::int64_t id)
{
    DbRows rows = world.db().query(concat("SELECT ", COLUMNS, " FROM alliance WHERE id = ?"), id);
    return rows.first() ? std::optional(read(*rows.first())) : std::nullopt;
}

std::optional<Alliance> findByName(const World& world, std::string_view name)
{
    DbRows rows = world.db().query(concat("SELECT ", COLUMNS, " FROM alliance WHERE name = ?"), name);
    return rows.first() ? std::optional(read(*rows.first())) : std::nullopt;
}

std::vector<Alliance> all(const World& world)
{
    std::vector<Alliance> alliances;
    for (const DbRow& row : world.db().query(concat("SELECT ", COLUMNS, " FROM alliance ORDER BY id")))
        alliances.push_back(read(row));
    return alliances;
}

Degree degreeOf(const Player& player)
{
    return Degree(player.db().integer("SELECT degree FROM alliance_member WHERE lord = ?", player.id()));
}

std::int64_t contributionOf(const Player& player)
{
    return player.db().integer("SELECT contribution FROM alliance_member WHERE lord = ?", player.id());
}

bool areAllies(const Player& one, const Player& other)
{
    const std::int64_t id = idOf(one);
    return id != 0 && id == idOf(other);
}

std::vector<Player> membersOf(World& world, std::int64_t id)
{
    return lordsFrom(world,
                     "SELECT lord FROM alliance_member WHERE alliance = ? ORDER BY degree, joined, lord", id);
}

std::vector<Player> presentMembers(World& world, std::int64_t id)
{
    std::vector<Player> present;
    for (const std::int64_t lord : world.signedIn())
        if (idOf({world, lord}) == id)
            present.emplace_back(world, lord);
    return present;
}

Player leaderOf(World& world, std::int64_t id)
{
    return {world,
            world.db().integer("SELECT lord FROM alliance_member WHERE alliance = ? AND degree = 1", id)};
}

std::int64_t powerOf(const World& world, std::int64_t id)
{
    return world.db().integer(
        "SELECT sum(power) FROM alliance_member JOIN lord ON id = lord WHERE alliance = ?", id);
}

const AllianceLevelRow& levelOf(const World& world, const Alliance& alliance)
{
    const auto& levels = world.config().all<AllianceLevelRow>();
    return *levels.find(std::clamp(alliance.level, 1, int(levels.size())));
}

Alliance require(const Player& player)
{
    if (std::optional<Alliance> alliance = of(player))
        return *std::move(alliance);
    throw Refusal{"NOT_HAVE_FAMILY"};
}

Alliance require(const Player& player, AllianceRight right)
{
    Alliance alliance = require(player);
    if (!hasRight(degreeOf(player), right))
        throw Refusal{hasRight(DEGREE_DEPUTY, right) ? "FAMILY_NOT_DEGREE" : "NOT_FAMILY_OWNER"};
    return alliance;
}

void keep(const World& world, Alliance& alliance)
{
    for (const DbRow& row : world.db().query(
             concat("INSERT OR REPLACE INTO alliance (", COLUMNS,
                    ") VALUES (nullif(?, 0), ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?) RETURNING id"),
             alliance.id, alliance.name, alliance.shortName, alliance.notice, alliance.flag,
             alliance.freeFlags, alliance.level, alliance.exp, alliance.activity, alliance.recruits,
             alliance.minLevel, alliance.minPower, alliance.needsPack, alliance.heir,
             alliance.handedOverAt.count(), alliance.dissolvedAt.count()))
        alliance.id = row.integer(0);
}

} // namespace realm::alliance
