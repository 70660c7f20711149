#include "realm/land/strongholds.hpp"

#include "net/codes.hpp"
#include "realm/army/army.hpp"
#include "realm/city/buildings.hpp"
#include "realm/city/prices.hpp"
#include "realm/land/holding.hpp"
#include "realm/mail/mail.hpp"
#include "realm/map/homes.hpp"
#include "realm/map/view.hpp"
#include "realm/setups.hpp"
#include "realm/war/marches.hpp"
#include "rules/typed_text.hpp"

namespace realm::land {
namespace {

constexpr std::string_view WORK_ENDS = "stronghold";
constexpr MailTemplateId GIVEN_UP{2801}, RAZED{2802};
constexpr std::size_t LONGEST_NAME = 32; // characters: a client makes one up from a word and the tile

// --- The save ---

std::vector<Stronghold> select(const World& world, std::string_view where, const auto&... values)
{
    std::vector<Stronghold> found;
    for (const DbRow& row : world.db().query(
             concat("SELECT id, lord, x, y, name, level, state, ends, damage FROM stronghold WHERE ", where),
             values...))
        found.push_back({.id = row.integer(0),
                         .lord = row.integer(1),
                         .tile = {int(row.integer(2)), int(row.integer(3))},
                         .name = std::string(row.text(4)),
                         .level = BastionId(row.integer(5)),
                         .state = BastionState(row.integer(6)),
                         .ends = Millis(row.integer(7)),
                         .damage = row.integer(8)});
    for (Stronghold& hold : found)
        for (const DbRow& row :
             world.db().query("SELECT kind, count FROM stronghold_soldier WHERE stronghold = ?", hold.id))
            hold.soldiers[SoldierId(row.integer(0))] = row.integer(1);
    return found;
}

void write(const World& world, const Stronghold& hold)
{
    world.db().run("INSERT OR REPLACE INTO stronghold VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)", hold.id, hold.lord,
                   hold.tile.x, hold.tile.y, hold.name, hold.level.number(), int(hold.state),
                   hold.ends.count(), hold.damage);
    world.db().run("DELETE FROM stronghold_soldier WHERE stronghold = ?", hold.id);
    for (const auto& [kind, count] : hold.soldiers)
        if (count > 0)
            world.db().run("INSERT INTO stronghold_soldier VALUES (?, ?, ?)", hold.id, kind.number(), count);
}

// --- Telling ---

Millis timeLeft(const World& world, const Stronghold& hold)
{
    return std::max(0ms, hold.ends - world.now());
}

std::int64_t durabilityOf(const Config& config, const Stronghold& hold)
{
    return config[hold.level].defense - hold.damage;
}

void writeName(const Stronghold& hold, JsonWriter& entry)
{
    entry.member("strongHoldId", hold.id)
        .member("strongHoldName", hold.name)
        .member("strongHoldLv", hold.level);
}

JsonWriter describe(const World& world, const Stronghold& hold)
{
    JsonWriter record = entryAt(hold.tile);
    writeName(hold, record);
    record.member("state", int(hold.state))
        .member("army", asPairs(hold.soldiers))
        .member("defense", durabilityOf(world.config(), hold))
        .member("strongHoldtime", timeLeft(world, hold).count());
    return record;
}

void tellAll(Player& player)
{
    std::vector<JsonWriter> list;
    for (const Stronghold& hold : strongholdsOf(player))
        list.push_back(describe(player.world(), hold));
    player.send(MsgCode::WORLD_STRONG_HOLD_LIST, JsonWriter().member("list", list));
}

void tellSite(const Player& viewer, const Cell& cell, JsonWriter& entry)
{
    const Stronghold hold = strongholdAt(viewer.world(), cell.place).value();
    writeName(hold, entry);
    entry.member("strongHoldNew", hold.state == BASTION_BUILDING)
        .member("strongHoldDef", durabilityOf(viewer.config(), hold))
        .member("strongHoldtime",
                std::chrono::ceil<std::chrono::seconds>(timeLeft(viewer.world(), hold)).count());
}

// --- Building ---

Stronghold ownStronghold(const Player& player, const Json& content)
{
    const std::optional<Stronghold> hold = strongholdAt(player.world(), placeNamedIn(player, content));
    if (!hold || hold->lord != player.id())
        throw Refusal{"STRONG_HOLD_NOT_FOUND"};
    return *hold;
}

const BastionRow& nextLevelOf(const Config& config, const Stronghold& hold)
{
    const BastionRow* const next = config.find(BastionId(hold.level.number() + 1));
    if (!next)
        throw Refusal{"STRONG_HOLD_THAN_MAX_LEVEL"};
    return *next;
}

// The one that is being built, if any is.
const BastionRow& levelInWork(const Config& config, const Stronghold& hold)
{
    return hold.state == BASTION_UPGRADING ? nextLevelOf(config, hold) : config[hold.level];
}

void rest(const Player& player, Stronghold& hold)
{
    hold.state = BASTION_NORMAL;
    hold.ends = 0ms;
    player.stopTimer(WORK_ENDS, hold.id);
    keepAndTell(player.world(), hold);
}

void finishWork(const Player& player, Stronghold& hold)
{
    hold.level = levelInWork(player.config(), hold).id;
    rest(player, hold);
}

void beginWork(const Player& player, Stronghold& hold, const BastionRow& level, bool atOnce)
{
    if (atOnce) {
        payAtOnce(player, asItems(costOf(level)), priceAtOnce(player.config(), level, stockOf(player)));
        return finishWork(player, hold);
    }
    pay(player, costOf(level));
    hold.ends = player.now() + level.time;
    player.setTimer(WORK_ENDS, hold.id, hold.ends);
    keepAndTell(player.world(), hold);
}

// Who gathers or digs there goes home first, with what he has.
Stronghold layOut(const Player& player, Place place, std::string name)
{
    World& world = player.world();
    for (war::March& march : war::marchesStayingAt(world, place))
        if (march.status != EXPED_STATE_STATIONED)
            sendAway(world, march);
    const Stronghold hold{
        .id = player.db().integer("INSERT INTO stronghold (lord) VALUES (?) RETURNING id", player.id()),
        .lord = player.id(),
        .tile = place.tile,
        .name = std::move(name)};
    write(world, hold);
    releaseLand(world, place);
    realm::keepAndTell(
        world, Cell{.place = place, .type = POINT_STRONG_HOLD, .centre = place.tile, .lord = player.id()});
    return hold;
}

void build(Player& player, const Json& content)
{
    const Cell cell = cellAt(player.world(), placeNamedIn(player, content));
    if (cell.place.map != HOME_MAP)
        throw Refusal{"CROSS_NO_STRONGHOLDS"};
    if (cell.lord != player.id() || cell.type != POINT_NORMAL)
        throw Refusal{"NOT_MINE_LAND"};
    const std::vector<Stronghold> own = strongholdsOf(player);
    if (std::ssize(own) >= allowedBuildings(centreOf(player), "city"))
        throw Refusal{"STRONG_HOLD_THAN_MAX"};
    const std::string name(trim(content["name"].toText()));
    if (name.empty() || fromUtf8(name).size() > LONGEST_NAME || hasUnseenCharacter(name) ||
        std::ranges::count(own, name, &Stronghold::name) > 0)
        throw Refusal{"STRONG_HOLD_NAME_NOT_VAILD"};
    Stronghold hold = layOut(player, cell.place, name);
    beginWork(player, hold, player.config()[FIRST_BASTION], content["quick"].toInt() == 1);
}

void upgrade(Player& player, const Json& content)
{
    Stronghold hold = ownStronghold(player, content);
    if (hold.state != BASTION_NORMAL || cellAt(player.world(), {hold.tile}).status == LAND_GIVEN_UP)
        throw Refusal{"STRONG_HOLD_NOT_UP_LEVEL"};
    hold.state = BASTION_UPGRADING;
    beginWork(player, hold, nextLevelOf(player.config(), hold), content["quick"].toInt() == 1);
    player.send(MsgCode::WORLD_STRONG_HOLD_UPlEVEL);
}

void finishAtOnce(Player& player, const Json& content)
{
    Stronghold hold = ownStronghold(player, content);
    if (hold.state == BASTION_NORMAL)
        throw Refusal{"STRONG_HOLD_IDLE"};
    payDiamonds(player, priceToFinish(player.config(), timeLeft(player.world(), hold)));
    finishWork(player, hold);
    player.send(MsgCode::WORLD_STRONG_HOLD_SPEEDUP);
}

void callOffUpgrade(Player& player, const Json& content)
{
    Stronghold hold = ownStronghold(player, content);
    if (hold.state != BASTION_UPGRADING)
        throw Refusal{"STRONG_HOLD_IDLE"};
    refundCalledOff(player, asItems(costOf(levelInWork(player.config(), hold))));
    rest(player, hold);
    player.send(MsgCode::WORLD_STRONG_HOLD_CANCELUP);
}

void whenWorkEnds(Player& player, std::int64_t id)
{
    for (Stronghold& hold : select(player.world(), "id = ?", id))
        finishWork(player, hold);
}

void setUpStronghold(Player& player, Words& words)
{
    const std::int64_t level = words.numberOr(1);
    const std::vector<Tile> free = freeLandBeside(player);
    if (free.empty() || !player.config().find(BastionId(level)))
        throw SetupMistake{"there is no free land, or no such level"};
    Stronghold hold = layOut(player, {free.back()}, concat("Outpost ", strongholdsOf(player).size() + 1));
    hold.level = BastionId(level);
    rest(player, hold);
}

const Feature feature({
    .name = "strongholds",
    .tables = {"CREATE TABLE stronghold (id INTEGER PRIMARY KEY AUTOINCREMENT, lord INTEGER, x INTEGER,"
               " y INTEGER, name TEXT, level INTEGER, state INTEGER, ends INTEGER, damage INTEGER)",
               "CREATE INDEX stronghold_lord ON stronghold (lord)",
               "CREATE INDEX stronghold_tile ON stronghold (x, y)",
               "CREATE TABLE stronghold_soldier (stronghold INTEGER, kind INTEGER, count INTEGER,"
               " PRIMARY KEY (stronghold, kind)) WITHOUT ROWID"},
    .requests = {{MsgCode::WORLD_STRONG_HOLD_STRUCT, build},
                 {MsgCode::WORLD_STRONG_HOLD_UPlEVEL, upgrade},
                 {MsgCode::WORLD_STRONG_HOLD_SPEEDUP, finishAtOnce},
                 {MsgCode::WORLD_STRONG_HOLD_CANCELUP, callOffUpgrade}},
    .timers = {{WORK_ENDS, whenWorkEnds}},
    .hooks = {Site{POINT_STRONG_HOLD, tellSite},
              Setup{"stronghold", "[LEVEL]", "builds one beside the lord's land", setUpStronghold}},
    .tell = tellAll,
});

} // namespace

std::vector<Stronghold> strongholdsOf(const Player& player)
{
    return select(player.world(), "lord = ? ORDER BY id", player.id());
}

std::optional<Stronghold> strongholdAt(const World& world, Place place)
{
    if (place.map != HOME_MAP)
        return {};
    const std::vector<Stronghold> found = select(world, "x = ? AND y = ?", place.tile.x, place.tile.y);
    return found.empty() ? std::nullopt : std::optional(found.front());
}

std::optional<Stronghold> quartersAt(const Player& player, Place place)
{
    const std::optional<Stronghold> hold = strongholdAt(player.world(), place);
    return hold && hold->lord == player.id() && hold->state != BASTION_BUILDING ? hold : std::nullopt;
}

std::int64_t roomIn(const Config& config, const Stronghold& stronghold)
{
    return config[stronghold.level].num - sumOf(stronghold.soldiers);
}

void keepAndTell(World& world, const Stronghold& stronghold)
{
    write(world, stronghold);
    world.send(stronghold.lord, MsgCode::WORLD_STRONG_HOLD_UPDATE, describe(world, stronghold), Link::Game);
    showCell(world, {stronghold.tile});
}

void remove(World& world, const Stronghold& stronghold, bool isRazed)
{
    const Player lord(world, stronghold.lord);
    const Tile tile = stronghold.tile;
    sendAllAway(world, {tile});
    world.db().run("DELETE FROM stronghold WHERE id = ?", stronghold.id);
    world.db().run("DELETE FROM stronghold_soldier WHERE stronghold = ?", stronghold.id);
    lord.stopTimer(WORK_ENDS, stronghold.id);
    realm::keepAndTell(world, Cell{.place = {tile}, .centre = tile});
    lord.send(MsgCode::WORLD_STRONG_HOLD_REMOVE, JsonWriter().member("strongHoldId", stronghold.id));
    if (stronghold.state != BASTION_NORMAL)
        refundCalledOff(lord, asItems(costOf(levelInWork(world.config(), stronghold))));
    army::bringHome(lord, stronghold.soldiers);
    lord.changed();
    mail(lord, isRazed ? RAZED : GIVEN_UP, {},
         {stronghold.name, concat(tile.x, ',', tile.y), concat(sumOf(stronghold.soldiers))});
}

void sendOut(const Player& player, Place from, const SoldierCounts& soldiers)
{
    std::optional<Stronghold> hold = soldiers.empty() ? std::nullopt : quartersAt(player, from);
    if (!hold)
        return army::sendOut(player, soldiers);
    for (const auto& [kind, count] : soldiers)
        if ((hold->soldiers[kind] -= count) < 0)
            throw Refusal{"SOLDIER_NOT_ENOUGH"};
    keepAndTell(player.world(), *hold);
}

void bringBack(const Player& player, Place to, SoldierCounts soldiers)
{
    if (std::optional<Stronghold> hold = soldiers.empty() ? std::nullopt : quartersAt(player, to)) {
        for (auto& [kind, count] : soldiers) {
            const std::int64_t sheltered = std::min(count, roomIn(player.config(), *hold));
            hold->soldiers[kind] += sheltered;
            count -= sheltered;
        }
        std::erase_if(soldiers, [](const auto& stack) { return stack.second == 0; });
        keepAndTell(player.world(), *hold);
    }
    army::bringHome(player, soldiers);
}

} // namespace realm::land
