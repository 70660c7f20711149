#include "realm/war/marches.hpp"

#include "data/config/currencies.hpp"
#include "data/config_row.hpp"
#include "realm/army/army.hpp"
#include "realm/goods.hpp"
#include "realm/heroes/heroes.hpp"
#include "realm/land/strongholds.hpp"
#include "realm/lord.hpp"
#include "realm/war/lines.hpp"
#include "realm/war/reports.hpp"
#include "rules/hero_growth.hpp"

#include <stdexcept>

namespace realm::war {
namespace {

constexpr std::string_view TIMER = "march";
constexpr int MORE_SOLDIERS = 12; // in a march, times the square of the levels that a lord has gained

// --- The save ---

std::string packed(const auto& pairs)
{
    return joined(pairs, ",", [](const auto& pair) { return concat(pair.first.number(), ':', pair.second); });
}

template<class List>
List unpacked(std::string_view text)
{
    List list;
    if (!unpack(text, list))
        throw std::runtime_error(concat("a march's list can't be read: ", text));
    return list;
}

March read(const DbRow& row)
{
    int column = 0;
    const auto whole = [&] { return row.integer(column++); };
    const auto fraction = [&] { return row.number(column++); };
    const auto text = [&] { return row.text(column++); };
    const auto tile = [&] { return Tile{int(whole()), int(whole())}; };
    const auto counts = [&] {
        const auto list = unpacked<std::vector<std::pair<SoldierId, std::int64_t>>>(text());
        return SoldierCounts(list.begin(), list.end());
    };
    return {.id = MarchId(whole()),
            .lord = whole(),
            .map = int(whole()),
            .status = MarchStatus(whole()),
            .origin = tile(),
            .target = tile(),
            .begins = Millis(whole()),
            .ends = Millis(whole()),
            .way = Millis(whole()),
            .soldiers = counts(),
            .heroes = unpacked<std::vector<HeroId>>(text()),
            .pet = ItemId(whole()),
            .speed = int(whole()),
            .bonus = fraction(),
            .carry = fraction(),
            .load = unpacked<ItemAmounts>(text()),
            .against = whole(),
            .stamina = whole(),
            .rally = whole(),
            .amount = whole(),
            .rate = fraction(),
            .extraRate = fraction(),
            .isBoosted = whole() != 0,
            .isLucky = whole() != 0};
}

// In the order of the fields.
constexpr std::string_view COLUMNS = "id, lord, map, status, ox, oy, x, y, begins, ends, way, soldiers, "
                                     "heroes, pet, speed, bonus, carry, load,"
                                     " against, stamina, rally, amount, rate, extra_rate, boosted, lucky";

void write(const World& world, const March& m)
{
    world.db().run(
        concat("INSERT OR REPLACE INTO march (", COLUMNS,
               ") VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)"),
        m.id.number(), m.lord, m.map, int(m.status), m.origin.x, m.origin.y, m.target.x, m.target.y,
        m.begins.count(), m.ends.count(), m.way.count(), packed(m.soldiers),
        joined(m.heroes, ",", &HeroId::number), m.pet.number(), m.speed, m.bonus, m.carry, packed(m.load),
        m.against, m.stamina, m.rally, m.amount, m.rate, m.extraRate, int(m.isBoosted), int(m.isLucky));
}

std::vector<March> select(const World& world, std::string_view where, const auto&... values)
{
    std::vector<March> marches;
    for (const DbRow& row :
         world.db().query(concat("SELECT ", COLUMNS, " FROM march WHERE ", where), values...))
        marches.push_back(read(row));
    return marches;
}

// --- On the way ---

int slotsInUse(const Player& player)
{
    int used = 0;
    for (const DbRow& row : player.db().query("SELECT status FROM march WHERE lord = ?", player.id()))
        used += kindOf({.status = MarchStatus(row.integer(0))}).takesSlot;
    return used;
}

// Nobody fights a lord whom he didn't set out against, and who hasn't been warned.
std::optional<Refusal> obstacleFor(const Player& player, const March& march)
{
    try {
        const MarchKind& kind = kindOf(march);
        const std::int64_t opponent = kind.check ? kind.check(player, march) : 0;
        if (opponent != 0 && opponent != march.against)
            return Refusal{"OTHER_PLAYER_POINT"};
        return {};
    } catch (const Refusal& reason) {
        return reason;
    }
}

void whenTimeIsUp(Player& lord, std::int64_t id)
{
    March march = findMarch(lord.world(), MarchId(id)).value();
    Player player = lord.on(march.link());
    const MarchKind& kind = kindOf(march);
    if (const std::optional<Refusal> obstacle = obstacleFor(player, march))
        turnBack(player.world(), march, *obstacle);
    else if (kind.arrive)
        kind.arrive(player, march);
    else if (kind.way == MarchKind::Home)
        disband(player.world(), march);
    else
        turnHome(player.world(), march);
}

void leaveTarget(World& world, March& march)
{
    if (const MarchKind& kind = kindOf(march); kind.leave)
        kind.leave({world, march.lord, march.link()}, march);
    callOffWarning(world, march);
}

void unload(const Player& lord, const ItemAmounts& load)
{
    const bool isFromADig = std::ranges::any_of(
        load, [&lord](const auto& some) { return lord.config()[some.first].type == ITEM_BOOK_TYPE; });
    give(lord, load, isFromADig ? Process::DugUp : Process::BroughtHome);
}

void grantSoldiers(Player& player, Properties& properties)
{
    const int gained = levelOf(player) - 1;
    properties[std::string(PROPERTYVALUE_BINGLIADD)] += MORE_SOLDIERS * gained * gained;
}

const Feature feature({
    .name = "marches",
    .tables = {"CREATE TABLE march (id INTEGER PRIMARY KEY AUTOINCREMENT, lord INTEGER, map INTEGER,"
               " status INTEGER, ox INTEGER, oy INTEGER, x INTEGER, y INTEGER, begins INTEGER, ends INTEGER,"
               " way INTEGER, soldiers TEXT, heroes TEXT, pet INTEGER, speed INTEGER, bonus REAL, carry REAL,"
               " load TEXT, against INTEGER, stamina INTEGER, rally INTEGER, amount INTEGER, rate REAL,"
               " extra_rate REAL, boosted INTEGER)",
               "CREATE INDEX march_lord ON march (lord)", "CREATE INDEX march_against ON march (against)",
               "CREATE INDEX march_target ON march (map, x, y)",
               "ALTER TABLE march ADD COLUMN lucky INTEGER DEFAULT 0"},
    .timers = {{TIMER, whenTimeIsUp}},
    .hooks = {MarchKind{.status = EXPED_STATE_BACKHOME, .way = MarchKind::Home},
              army::MarchesOut{slotsInUse}},
    .grant = grantSoldiers,
});

} // namespace

const MarchKind& kindOf(const March& march)
{
    const MarchKind* const kind = findHook<MarchKind>(int(march.status));
    if (!kind)
        throw std::logic_error(concat("no feature knows marches of status ", int(march.status)));
    return *kind;
}

std::optional<March> findMarch(const World& world, MarchId id)
{
    const std::vector<March> found = select(world, "id = ?", id.number());
    return found.empty() ? std::nullopt : std::optional(found.front());
}

March ownMarch(const Player& player, const Json& id)
{
    const std::optional<March> march = findMarch(player.world(), MarchId(id.toInt()));
    if (!march || march->lord != player.id())
        throw Refusal{"NOT_FOUND_ARMY"};
    return *march;
}

std::vector<March> marchesOf(const Player& player)
{
    return select(player.world(), "lord = ? ORDER BY id", player.id());
}

std::vector<March> marchesAgainst(const Player& player)
{
    return select(player.world(), "against = ? ORDER BY id", player.id());
}

std::vector<March> marchesOfRally(const World& world, std::int64_t rally)
{
    return select(world, "rally = ? ORDER BY id", rally);
}

std::vector<March> marchesStayingAt(const World& world, Place place)
{
    std::vector<March> marches =
        select(world, "map = ? AND x = ? AND y = ? ORDER BY id", place.map, place.tile.x, place.tile.y);
    std::erase_if(marches, [](const March& march) {
        return kindOf(march).way != MarchKind::Staying || !kindOf(march).hasSoldiers;
    });
    return marches;
}

std::vector<March> marchesAround(const World& world, Area area)
{
    return select(world,
                  "map = ? AND max(ox, x) >= ? AND min(ox, x) <= ? AND max(oy, y) >= ? AND min(oy, y) <= ?",
                  area.middle.map, area.first().x, area.last().x, area.first().y, area.last().y);
}

std::vector<ServantData> heroesOf(World& world, const March& march)
{
    std::vector<ServantData> found;
    for (const HeroId id : march.heroes)
        if (const std::optional<ServantData> hero = heroes::find({world, march.lord}, id))
            found.push_back(*hero);
    return found;
}

std::int64_t powerOf(World& world, const March& march)
{
    std::int64_t power = powerOf(world.config(), march.soldiers);
    for (const ServantData& hero : heroesOf(world, march))
        power += getPower(world.config(), hero);
    return power;
}

std::int64_t soldiersIn(std::span<const March> marches)
{
    std::int64_t soldiers = 0;
    for (const March& march : marches)
        soldiers += sumOf(march.soldiers);
    return soldiers;
}

std::int64_t roomIn(const Config& config, const March& march)
{
    std::int64_t room = loadOf(config, march.soldiers, march.carry);
    for (const auto& [item, count] : march.load)
        room -= count * weightOf(config, item);
    return std::max<std::int64_t>(0, room);
}

void setOut(const Player& player, March& march)
{
    const std::int64_t slots = wholePart(propertyOf(propertiesOf(player), PROPERTYVALUE_TROOPSADD));
    if (kindOf(march).takesSlot && slotsInUse(player) >= slots)
        throw Refusal{"TROOP_FULL", {}, Alert::Dialog};
    const Player atHome = player.on(Link::Game);
    land::sendOut(atHome, {march.origin, march.map}, march.soldiers);
    heroes::sendOut(atHome, march.heroes, ServantState::SERVANT_STATE_EXPED);
    take(atHome, {{ENERGY, march.stamina}}, Process::Spent);
    // No id comes twice: a late tap must not reach another march.
    march.id = MarchId(player.db().integer("INSERT INTO march (lord) VALUES (?) RETURNING id", player.id()));
    march.lord = player.id();
    march.begins = player.now();
    march.ends = player.now() + march.way;
    keepAndTell(player.world(), march);
}

void stay(World& world, March& march, MarchStatus status, Millis time)
{
    callOffWarning(world, march);
    march.status = status;
    march.begins = world.now();
    march.ends = time > 0ms ? world.now() + time : 0ms;
    keepAndTell(world, march);
}

void turnHome(World& world, March& march)
{
    const MarchKind& kind = kindOf(march);
    if (kind.hasSoldiers && sumOf(march.soldiers) == 0)
        return disband(world, march);
    leaveTarget(world, march);
    Millis back = march.way;
    if (kind.way == MarchKind::Out && world.now() < march.ends)
        back = march.way * (world.now() - march.begins).count() / (march.ends - march.begins).count();
    march.status = kind.homeward;
    march.ends = world.now() + back;
    march.begins = march.ends - march.way;
    keepAndTell(world, march);
}

void turnBack(World& world, March& march, const Refusal& why)
{
    const Player lord(world, march.lord, march.link());
    if (const auto thwarted = kindOf(march).thwarted; !thwarted || !thwarted(lord, march, why))
        report(&HearsOfWar::turnedBack, lord, march.place(), why);
    turnHome(world, march);
}

void disband(World& world, March& march)
{
    leaveTarget(world, march);
    const Player lord(world, march.lord);
    world.db().run("DELETE FROM march WHERE id = ?", march.id.number());
    lord.stopTimer(TIMER, march.id.number());
    removeLine(world, march);
    land::bringBack(lord, {march.origin, march.map}, march.soldiers);
    heroes::setState(lord, march.heroes, ServantState::SERVANT_STATE_FREE);
    give(lord, {{ENERGY, march.stamina}}, Process::Refunded);
    unload(lord, march.load);
}

void hasten(World& world, March& march, double share)
{
    const auto cut = [share](Millis time) { return std::chrono::ceil<Millis>(time * (1 - share)); };
    march.begins = world.now() - cut(world.now() - march.begins);
    march.ends = world.now() + cut(march.ends - world.now());
    keepAndTell(world, march);
}

void callOffAttacksOn(World& world, Place city)
{
    for (March& march :
         select(world, "map = ? AND x = ? AND y = ? AND against != 0", city.map, city.tile.x, city.tile.y))
        if (march.status != TEAM_WAIT) { // a rally that still waits is dismissed, and needs to know by whom
            callOffWarning(world, march);
            keepAndTell(world, march);
        }
}

void keepAndTell(World& world, const March& march)
{
    write(world, march);
    if (march.ends > 0ms)
        world.setTimer(TIMER, march.id.number(), march.ends, march.lord);
    else
        world.stopTimer(TIMER, march.id.number(), march.lord);
    showLine(world, march);
}

void refuseWhileMarching(const Player& player)
{
    if (!marchesOf(player).empty())
        throw Refusal{"ARMY_RUNNING"};
}

void refuseWhileStriking(const Player& player)
{
    const auto strikes = [&player](const March& march) {
        const std::optional<March> leaders = findMarch(player.world(), MarchId(march.rally));
        return march.against != 0 || (leaders && leaders->against != 0);
    };
    if (std::ranges::any_of(marchesOf(player), strikes))
        throw Refusal{"ARMY_RUNNING"};
}

} // namespace realm::war
