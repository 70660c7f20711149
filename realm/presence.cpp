#include "realm/presence.hpp"

#include "realm/neighbours.hpp"

#include <algorithm>

namespace realm {
namespace {

// One hour in three is spent playing.
Millis lastLogoutOfNeighbour(const Player& neighbour)
{
    constexpr int LONGEST_AWAY = 12; // hours
    const std::int64_t hour = neighbour.now() / 1h;
    int away = 0;
    while (away < LONGEST_AWAY && neighbour.world().dice("plays", neighbour.id(), hour - away) % 3 != 0)
        ++away;
    return away == 0 ? 0ms : 1h * (hour - away + 1) - 1min * (1 + neighbour.id() * 7 % 50);
}

const Feature presence({
    .name = "presence",
    .tables = {"CREATE TABLE presence (lord INTEGER PRIMARY KEY, seen INTEGER)",
               "ALTER TABLE presence ADD COLUMN online INTEGER DEFAULT 0"},
    .found = [](Player& player) { notePresence(player); },
});

} // namespace

Millis lastLogoutOf(const Player& player)
{
    if (isNeighbour(player))
        return lastLogoutOfNeighbour(player);
    if (isSignedIn(player))
        return 0ms;
    DbRows rows = player.db().query("SELECT seen FROM presence WHERE lord = ?", player.id());
    return rows.first() ? Millis(rows.first()->integer(0)) : player.world().foundedAt();
}

bool isSignedIn(const Player& player)
{
    return std::ranges::count(player.world().signedIn(), player.id()) > 0;
}

// `online` is the time that he had played, on the day of `seen`, by then.
Millis timeOnlineToday(const Player& player)
{
    DbRows rows = player.db().query("SELECT seen, online FROM presence WHERE lord = ?", player.id());
    if (!rows.first())
        return 0ms;
    const Millis midnight = player.now() - player.now() % 24h, seen(rows.first()->integer(0));
    const Millis saved(seen >= midnight ? rows.first()->integer(1) : 0);
    return saved + (isSignedIn(player) ? player.now() - std::max(seen, midnight) : 0ms);
}

void notePresence(const Player& player)
{
    const Millis online = timeOnlineToday(player);
    player.db().run("INSERT OR REPLACE INTO presence VALUES (?, ?, ?)", player.id(), player.now().count(),
                    online.count());
}

} // namespace realm
