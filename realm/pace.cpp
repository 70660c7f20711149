/*
 * Lets a player do something of one kind only once within a given time, by keeping the moment when
 * it was last allowed.
 */
#include "realm/pace.hpp"

#include "realm/housekeeping.hpp"

namespace realm {
namespace {

// No caller may ask for a longer distance, as housekeeping forgets older entries and the wait
// would end early.
constexpr Millis LONGEST_PACE = 24h;

const Feature pace({
    .name = "pace",
    .tables = {"CREATE TABLE pace (player INTEGER, kind TEXT, time INTEGER, PRIMARY KEY (player, kind))"},
    .hooks = {Forgets{[](World& world) {
        world.db().run("DELETE FROM pace WHERE time < ?", (world.now() - LONGEST_PACE).count());
    }}},
});

} // namespace

bool takeTurn(const Player& player, std::string_view kind, Millis apart)
{
    if (player.db().has("SELECT 1 FROM pace WHERE player = ? AND kind = ? AND time > ?", player.id(), kind,
                        (player.now() - apart).count()))
        return false;
    // Only an allowed turn is noted, so trying too soon doesn't lengthen the wait.
    player.db().run("INSERT OR REPLACE INTO pace VALUES (?, ?, ?)", player.id(), kind, player.now().count());
    return true;
}

void keepPace(const Player& player, std::string_view kind, Millis apart, const char* refusal)
{
    if (!takeTurn(player, kind, apart))
        throw Refusal{refusal};
}

} // namespace realm
