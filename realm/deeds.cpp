#include "realm/deeds.hpp"

#include "realm/housekeeping.hpp"
#include "realm/setups.hpp"

#include <stdexcept>

namespace realm {
namespace {

// Sixty-four days become one, their last: who counts from a day on still counts them.
void mergeOldDays(World& world)
{
    const std::int64_t first = dayOf(world.now() - REMEMBERED_FOR) / 64 * 64;
    world.db().run("INSERT INTO tally SELECT deed, player, day | 63, subject, sum(count) FROM tally"
                   " WHERE day < ? AND day & 63 <> 63 GROUP BY deed, player, day | 63, subject"
                   " ON CONFLICT (deed, player, day, subject) DO UPDATE SET count = count + excluded.count",
                   first);
    world.db().run("DELETE FROM tally WHERE day < ? AND day & 63 <> 63", first);
}

void pretend(Player& player, Words& words)
{
    const std::string_view deed = words.word();
    const std::int64_t count = words.numberOr(1);
    did(player, deed, count, words.numberOr(0));
}

const Feature deeds({
    .name = "deeds",
    .tables = {"CREATE TABLE tally (deed TEXT, player INTEGER, day INTEGER, subject INTEGER, count INTEGER,"
               " PRIMARY KEY (deed, player, day, subject)) WITHOUT ROWID"},
    .hooks = {Forgets{mergeOldDays},
              Setup{"did", "DEED [COUNT [SUBJECT]]", "counts as if the lord had done it", pretend}},
});

} // namespace

void did(const Player& player, std::string_view deed, std::int64_t count, std::int64_t subject)
{
    if (count <= 0)
        return;
    player.db().run("INSERT INTO tally VALUES (?, ?, ?, ?, ?)"
                    " ON CONFLICT (deed, player, day, subject) DO UPDATE SET count = count + excluded.count",
                    deed, player.id(), dayOf(player.now()), subject, count);
    player.changed();
    for (const Hears& hears : hooks<Hears>())
        hears.hear(player, {deed, count, subject});
}

std::int64_t tally(const Player& player, std::string_view deed, std::optional<std::int64_t> subject,
                   Days days)
{
    return player.db().integer("SELECT sum(count) FROM tally WHERE deed = ? AND player = ?"
                               " AND day BETWEEN ? AND ? AND subject = ifnull(?, subject)",
                               deed, player.id(), days.first, days.last, subject);
}

std::optional<Progress> measure(const Player& player, const Goal& goal)
{
    const Measure* const known = findHook<Measure>(goal.kind);
    return known ? std::optional(known->read(player, goal)) : std::nullopt;
}

void require(const Player& player, const Goal& goal)
{
    const Measure* const known = findHook<Measure>(goal.kind);
    if (!known)
        throw std::invalid_argument(concat("no feature measures ", goal.kind));
    if (!known->read(player, goal).isReached())
        throw known->lacking;
}

} // namespace realm
