#include "realm/army/upkeep.hpp"

#include "realm/army/army.hpp"
#include "realm/goods.hpp"
#include "realm/neighbours.hpp"
#include "realm/presence.hpp"
#include "realm/properties.hpp"

#include <algorithm>
#include <cmath>

namespace realm::army {
namespace {

constexpr std::string_view TIMER = "meal";
constexpr Millis BETWEEN_MEALS = 1h;
constexpr Millis LONGEST_MEAL = 12h; // after an absence: by then the farms are full and bring nothing more
constexpr std::int64_t CRUMBS = 1'000'000; // in one food

using Minutes = std::chrono::duration<double, std::ratio<60>>;

struct Bill
{
    std::int64_t crumbs = 0;
    Millis due{0};
};

Bill billOf(const Player& player)
{
    DbRows rows = player.db().query("SELECT crumbs, since, due FROM upkeep WHERE player = ?", player.id());
    const DbRow* const row = rows.first();
    const double rate = upkeepOf(player);
    const auto eatenIn = [rate](Minutes time) {
        return std::int64_t(std::llround(rate * time.count() * CRUMBS));
    };
    const std::int64_t owed = row ? row->integer(0) : 0;
    const Millis passed = row ? std::max(0ms, player.now() - Millis(row->integer(1))) : 0ms;
    // However often it is reckoned up meanwhile, an absence ends with one meal.
    const std::int64_t crumbs = std::max(owed, std::min(owed + eatenIn(passed), eatenIn(LONGEST_MEAL)));
    const bool running = row && (rate > 0 || crumbs >= CRUMBS);
    return {crumbs, running ? Millis(row->integer(2)) : player.now() + BETWEEN_MEALS};
}

void keep(const Player& player, const Bill& bill)
{
    player.db().run("INSERT OR REPLACE INTO upkeep VALUES (?, ?, ?, ?)", player.id(), bill.crumbs,
                    player.now().count(), bill.due.count());
}

// An absent lord's timer may still run out. It does nothing, and isn't set again.
void eatIfDue(Player& player)
{
    Bill bill = billOf(player);
    if (bill.due <= player.now()) {
        take(player, {{FOOD_GET, std::min(bill.crumbs / CRUMBS, owned(player, FOOD_GET))}}, Process::Lost);
        bill = {bill.crumbs % CRUMBS, player.now() + BETWEEN_MEALS};
        keep(player, bill);
    }
    if (upkeepOf(player) > 0 && isSignedIn(player))
        player.setTimer(TIMER, 0, bill.due);
}

const Feature upkeep({
    .name = "upkeep",
    .tables =
        {"CREATE TABLE upkeep (player INTEGER PRIMARY KEY, crumbs INTEGER, since INTEGER, due INTEGER)"},
    .timers = {{TIMER,
                [](Player& player, std::int64_t) {
                    if (isSignedIn(player) || isNeighbour(player)) // others pay when they are back
                        eatIfDue(player);
                }}},
    .tell = eatIfDue,
    .describe = [](Player& player, JsonWriter& record) { record.member("costFood", upkeepOf(player)); },
});

} // namespace

double upkeepOf(const Player& player)
{
    const SoldierCounts eaters = fit(player);
    return eaters.empty() ? 0 : foodPerMinute(player.config(), eaters, propertiesOf(player));
}

void bankUpkeep(const Player& player)
{
    const Bill bill = billOf(player);
    keep(player, bill);
    player.setTimer(TIMER, 0, std::max(bill.due, player.now()));
}

bool isHungry(const Player& player)
{
    return upkeepOf(player) > 0 && owned(player, FOOD_GET) <= billOf(player).crumbs / CRUMBS;
}

} // namespace realm::army
