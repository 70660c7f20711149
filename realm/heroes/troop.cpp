#include "realm/heroes/troop.hpp"

#include "data/config/constants.hpp"
#include "data/config/currencies.hpp"
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/heroes/heroes.hpp"
#include "realm/lord.hpp"
#include "realm/map/homes.hpp"
#include "realm/war/orders.hpp"

namespace realm::heroes {
namespace {

using war::March;
using war::MarchKind;

constexpr ConstKey TROOP_SPEED{2811};

// What it will do on arrival, which a march keeps as its `rate`.
HeroTroopAction errandOf(const March& troop)
{
    return HeroTroopAction(int(troop.rate));
}

void tellTroop(const Player& viewer, const March& troop, JsonWriter& line)
{
    const bool digs = troop.status == statusOf(HERO_TROOP_ACTION_ARCHAEOLOGY);
    line.member("opt", int(troop.status))
        .member("state", int(troop.status))
        .member("heros", troop.heroes)
        .member("archTime", digs ? (troop.ends - troop.begins).count() / troop.amount : 0);
    writeOwner({viewer.world(), troop.lord}, line);
}

void showHeroes(const Player& player, const March& troop)
{
    setState(player, troop.heroes, heroStateOf(HeroTroopAction(int(troop.status))).value());
}

const TroopWork& workOf(HeroTroopAction action)
{
    const TroopWork* const found = findHook<TroopWork>(int(action));
    if (!found)
        throw Refusal{"PROCESS_NOT_OPEN"};
    return *found;
}

void measureWay(const Player& player, March& troop)
{
    troop.speed = int(constant(player.config(), TROOP_SPEED));
    troop.way = std::max<Millis>(1s, troop.timeThere());
}

// Where it goes and what for. The energy for that isn't taken yet.
void aim(const Player& player, March& troop, const Json& order)
{
    troop.target = war::readTile(order["x"], order["y"]);
    troop.rate = double(std::clamp<std::int64_t>(order["opt2"].toInt(), 0, HERO_TROOP_ACTION_REMOVE));
    troop.amount = order["count"].toInt();
    if (errandOf(troop) != HERO_TROOP_ACTION_GOHOME)
        troop.stamina = workOf(errandOf(troop)).price(player, troop);
    measureWay(player, troop);
}

void form(const Player& player, const Json& order)
{
    if (troopOf(player))
        throw Refusal{"SERVANTDATELINE_NOT_FREE"};
    March troop{.status = statusOf(HERO_TROOP_ACTION_MARCH), .origin = homeOf(player)};
    troop.heroes = war::readHeroes(order["defIds"].toText());
    if (troop.heroes.empty())
        throw Refusal{"HERO_NOT_FOUND"};
    aim(player, troop, order);
    war::setOut(player, troop);
    showHeroes(player, troop);
}

void moveOn(const Player& player, March& troop, const Json& order)
{
    troop.origin = troop.target;
    aim(player, troop, order);
    take(player, {{ENERGY, troop.stamina}}, Process::Spent);
    if (troop.origin == troop.target && errandOf(troop) != HERO_TROOP_ACTION_GOHOME)
        return workOf(errandOf(troop)).begin(player, troop);
    work(player, troop, HERO_TROOP_ACTION_MOVE, troop.way);
}

// Straight home, however often it has moved on, and whoever turns it round.
void headHome(const Player& player, March& troop)
{
    troop.origin = homeOf(player);
    measureWay(player, troop);
    setState(player, troop.heroes, heroStateOf(HERO_TROOP_ACTION_RETURN).value());
}

void command(Player& player, const Json& order)
{
    const std::int64_t action = order["opt"].toInt();
    if (action == HERO_TROOP_ACTION_MARCH)
        return form(player, order);
    std::optional<March> troop = troopThat(player, HERO_TROOP_ACTION_WAIT);
    if (!troop)
        throw Refusal{troopOf(player) ? "SERVANTDATELINE_NOT_FREE" : "SERVANTDATELINE_NOT_FIND"};
    if (action == HERO_TROOP_ACTION_RETURN)
        return war::turnHome(player.world(), *troop);
    if (action != HERO_TROOP_ACTION_MOVE)
        throw Refusal{"PROCESS_NOT_OPEN"};
    moveOn(player, *troop, order);
}

void arrive(Player& player, March& troop)
{
    if (errandOf(troop) == HERO_TROOP_ACTION_GOHOME)
        return standBy(player, troop);
    const TroopWork& errand = workOf(errandOf(troop));
    try {
        errand.price(player, troop);
    } catch (const Refusal& why) {
        return war::turnBack(player.world(), troop, why);
    }
    errand.begin(player, troop);
}

void comeHome(Player& player, March& troop)
{
    war::stay(player.world(), troop, statusOf(HERO_TROOP_ACTION_REMOVE));
    war::disband(player.world(), troop);
}

const Feature feature({
    .name = "hero troop",
    .tables = {"CREATE TABLE hero_loot (player INTEGER, work INTEGER, item INTEGER, count INTEGER,"
               " PRIMARY KEY (player, work, item)) WITHOUT ROWID"},
    .requests = {{MsgCode::SERVANT_TROOP_STATE_CHANGE, command}},
    .hooks = {troopKind(HERO_TROOP_ACTION_MARCH, MarchKind::Out, arrive),
              troopKind(HERO_TROOP_ACTION_MOVE, MarchKind::Out, arrive),
              troopKind(HERO_TROOP_ACTION_WAIT, MarchKind::Staying),
              troopKind(HERO_TROOP_ACTION_RETURN, MarchKind::Home, comeHome),
              troopKind(HERO_TROOP_ACTION_REMOVE, MarchKind::Home)},
});

} // namespace

MarchKind troopKind(HeroTroopAction action, MarchKind::Way way, void (*timeIsUp)(Player&, March&))
{
    return {.status = statusOf(action),
            .way = way,
            .arrive = timeIsUp,
            .leave = way == MarchKind::Home ? nullptr : headHome,
            .tell = tellTroop,
            .hasSoldiers = false,
            .takesSlot = false,
            .homeward = statusOf(HERO_TROOP_ACTION_RETURN),
            .code = MsgCode::SERVANT_TROOP_STATE_CHANGE};
}

void writeOwner(const Player& lord, JsonWriter& line)
{
    line.member("userName", nameOf(lord));
    if (const std::optional<Alliance> allies = alliance::of(lord))
        line.member("fsName", allies->shortName).member("fName", allies->name).member("flag", allies->flag);
}

std::optional<March> troopOf(const Player& player)
{
    for (const March& march : war::marchesOf(player))
        if (war::kindOf(march).code == MsgCode::SERVANT_TROOP_STATE_CHANGE)
            return march;
    return {};
}

std::optional<March> troopThat(const Player& player, HeroTroopAction does)
{
    const std::optional<March> troop = troopOf(player);
    return troop && troop->status == statusOf(does) ? troop : std::nullopt;
}

void setToWork(const Player& player, March& troop, HeroTroopAction action)
{
    const TroopWork& job = workOf(action);
    const std::int64_t price = job.price(player, troop);
    take(player, {{ENERGY, price}}, Process::Spent);
    troop.stamina = price;
    job.begin(player, troop);
}

void work(const Player& player, March& troop, HeroTroopAction action, Millis time)
{
    const bool isNew = troop.status != statusOf(action);
    war::stay(player.world(), troop, statusOf(action), time);
    if (isNew)
        showHeroes(player, troop);
}

void standBy(const Player& player, March& troop)
{
    if (troop.stamina > 0)
        give(player, {{ENERGY, std::exchange(troop.stamina, 0)}}, Process::Refunded);
    work(player, troop, HERO_TROOP_ACTION_WAIT, 0ms);
}

void giveLoot(const Player& player, HeroTroopAction action, const ItemAmounts& loot)
{
    give(player, loot, Process::WonByHeroes);
    for (const auto& [item, count] : loot)
        player.db().run("INSERT INTO hero_loot VALUES (?, ?, ?, ?)"
                        " ON CONFLICT DO UPDATE SET count = count + excluded.count",
                        player.id(), int(action), item.number(), count);
}

ItemAmounts lootOf(const Player& player, HeroTroopAction action)
{
    ItemAmounts loot;
    for (const DbRow& row : player.db().query(
             "SELECT item, count FROM hero_loot WHERE player = ? AND work = ?", player.id(), int(action)))
        loot.emplace_back(ItemId(row.integer(0)), row.integer(1));
    return loot;
}

void forgetLoot(const Player& player, HeroTroopAction action)
{
    player.db().run("DELETE FROM hero_loot WHERE player = ? AND work = ?", player.id(), int(action));
}

} // namespace realm::heroes
