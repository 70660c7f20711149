// Strategies against whoever defends the throne. The members of an alliance ready one together, launch by
// launch; when it is full it strikes, and then rests.
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/alliance/captives.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/kingdom/kingdom.hpp"
#include "realm/lord.hpp"
#include "realm/map/view.hpp"

namespace realm::kingdom {
namespace {

constexpr Millis BETWEEN_LAUNCHES = 1min; // of one lord

struct Readied
{
    std::int64_t value = 0;
    Millis restsUntil{0};
};

Readied readiedBy(const World& world, std::int64_t allianceId, StrategyId id)
{
    for (const DbRow& row :
         world.db().query("SELECT value, rests_until FROM throne_strategy WHERE alliance = ? AND id = ?",
                          allianceId, id.number()))
        return {row.integer(0), Millis(row.integer(1))};
    return {};
}

Millis restOf(const Player& lord)
{
    const Millis last(lord.db().integer("SELECT at FROM throne_launch WHERE lord = ?", lord.id()));
    return std::max(0ms, last + BETWEEN_LAUNCHES - lord.now());
}

void list(Player& player, const Json&)
{
    std::vector<JsonWriter> entries;
    for (const StrategyRow& row : player.config().all<StrategyRow>()) {
        const Readied readied = readiedBy(player.world(), alliance::idOf(player), row.id);
        entries.push_back(JsonWriter()
                              .member("defId", row.id)
                              .member("value", readied.value)
                              .member("strgCD", std::max(0ms, readied.restsUntil - player.now()).count()));
    }
    player.send(MsgCode::WORLD_THRONE_STRATEGY, JsonWriter()
                                                    .member("type", int(stateOf(player.world())))
                                                    .member("countdown", restOf(player).count())
                                                    .member("list", entries));
}

void checkLaunch(const Player& player, const StrategyRow* row)
{
    const World& world = player.world();
    const std::int64_t own = alliance::idOf(player);
    const ThroneState state = stateOf(world);
    if (state == THRONE_RULED)
        throw Refusal{"THRONE_UNDER_TRUCE"};
    if (!row || state == THRONE_NORMAL)
        throw Refusal{"STRATEGY_NOT_OPEN"};
    if (own == 0)
        throw Refusal{"STRATEGY_NOT_IN_FAMILY"};
    if (alliance::isCaptive(player))
        throw Refusal{"STRATEGY_CAPTIVED"};
    if (throneOf(world).holder == own)
        throw Refusal{"STRATEGY_OWN_THRONE"};
    if (restOf(player) > 0ms)
        throw Refusal{"STRATEGY_PLAYER_CD"};
    if (readiedBy(world, own, row->id).restsUntil > world.now())
        throw Refusal{"STRATEGY_VALUE_MAX"};
}

void launch(Player& player, const Json& content)
{
    World& world = player.world();
    const StrategyRow* const row = world.config().find(StrategyId(content["strategyId"].toInt()));
    checkLaunch(player, row);
    pay(player, row->resource);
    const Alliance own = alliance::require(player);
    const std::string strategy = concat(row->id.number());
    const std::int64_t value = readiedBy(world, own.id, row->id).value + 1;
    const bool strikes = value >= row->schedule;
    world.db().run("INSERT OR REPLACE INTO throne_launch VALUES (?, ?)", player.id(), world.now().count());
    world.db().run("INSERT OR REPLACE INTO throne_strategy VALUES (?, ?, ?, ?)", own.id, row->id.number(),
                   strikes ? 0 : value, strikes ? (world.now() + row->coldtime).count() : 0);
    chronicle(world, Chronicle::StrategyReadied, {own.shortName, nameOf(player), strategy});
    did(player, "throneStrategy", 1, row->id.number());

    const JsonWriter launched =
        JsonWriter().member("type", int(stateOf(world))).member("strategyId", row->id);
    player.send(MsgCode::WORLD_THRONE_STRATEGY_START, launched);
    if (!strikes)
        return;
    weakenDefenders(world, row->wounds, row->morale);
    chronicle(world, Chronicle::StrategyStruck, {strategy, own.name});
    for (const Player& watcher : watchersOf(world, {THRONE_POINT}))
        if (watcher.id() != player.id())
            watcher.send(MsgCode::WORLD_THRONE_STRATEGY_START, launched);
}

void forgetAll(World& world)
{
    world.db().run("DELETE FROM throne_strategy");
}

const Feature feature({
    .name = "throne strategies",
    .tables = {"CREATE TABLE throne_strategy (alliance INTEGER, id INTEGER, value INTEGER,"
               " rests_until INTEGER, PRIMARY KEY (alliance, id))",
               "CREATE TABLE throne_launch (lord INTEGER PRIMARY KEY, at INTEGER)"},
    .requests = {{MsgCode::WORLD_THRONE_STRATEGY, list}, {MsgCode::WORLD_THRONE_STRATEGY_START, launch}},
    .hooks = {ReignBegins{forgetAll}},
});

} // namespace

std::vector<JsonWriter> strategiesOf(const World& world, std::int64_t allianceId)
{
    std::vector<JsonWriter> entries;
    for (const StrategyRow& row : world.config().all<StrategyRow>())
        entries.push_back(
            JsonWriter().member("id", row.id).member("curs", readiedBy(world, allianceId, row.id).value));
    return entries;
}

} // namespace realm::kingdom
