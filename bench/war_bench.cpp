// What the realm takes for marches that arrive and fight.
#include "compare.hpp"
#include "engine/io/files.hpp"
#include "realm/lord.hpp"
#include "realm/map/homes.hpp"
#include "realm/save.hpp"
#include "realm/war/orders.hpp"
#include "realm/war/reports.hpp"

#include <unistd.h>

namespace {

constexpr int LORDS = 100, MARCHES = 10; // of each: all the bandits that a day allows

// Raised by the hook below and printed at the end, so the line shows how many of the marches
// really fought.
int battles = 0;
// Camps taken by all the lords so far, since lords whose homes lie close together would otherwise
// pick the same tiles.
std::vector<Tile> camps;

const realm::Feature bench({
    .name = "bench",
    .hooks = {realm::war::HearsOfWar{
        .battle = [](realm::World&, const realm::war::BattleReport&) { ++battles; }}},
    .grant = [](realm::Player&,
                Properties& properties) { properties[std::string(PROPERTYVALUE_TROOPSADD)] += MARCHES; },
});

// The id is caught while the lord is made, because setUp and the returned player need it after the
// transaction. The soldiers are just enough for ten marches of 200, 100 and 100.
realm::Player newLord(realm::World& world, int number)
{
    std::int64_t id = 0;
    std::ignore = world.transact([&] {
        realm::Player lord(world, id = realm::createLord(world, -1000 - number, CountryId(1)));
        realm::foundFeatures(lord);
    });
    std::ignore =
        world.setUp(id, "city 10; stock 1000000; soldiers 103 2000; soldiers 203 1000; soldiers 303 1000");
    return {world, id};
}

// Each march goes to a camp of its own, about two minutes away.
void sendOut(const realm::Player& lord)
{
    realm::World& world = lord.world();
    const Tile home = realm::homeOf(lord);
    // Only accepted orders count towards the ten; a taken camp or a refused order just moves on to
    // the next tile.
    for (int i = 0, left = 0; left < MARCHES; ++i) {
        // Columns of five tiles: i = 7 gives home.x + 23 and home.y.
        const Tile camp{home.x + 22 + i / 5, home.y - 2 + i % 5};
        if (std::ranges::count(camps, camp) > 0)
            continue;
        camps.push_back(camp);
        // The camp has to stand before the order names it, and its hour outlasts the three minutes
        // that main lets pass.
        std::ignore = world.transact([&] {
            realm::keepAndTell(world, {camp},
                             {.row = world.config().find(MapEventId(502)), .ends = world.now() + 1h});
        });
        left += !realm::war::order(lord, EXPED_STATE_PILLAGE, camp,
                                   {{SoldierId(103), 200}, {SoldierId(203), 100}, {SoldierId(303), 100}});
    }
}

} // namespace

int main()
{
    // The process id keeps two runs at the same time out of each other's database.
    const auto folder = std::filesystem::temp_directory_path() / concat("cairnhold-war-", getpid());
    Config config;
    config.loadAll(resources(), "en");
    ManualClock clock;
    std::string problem;
    const auto world = realm::World::open({.file = folder / "realm.db"}, config, clock, &problem);
    if (!world) {
        std::printf("%s\n", problem.c_str());
        return 1;
    }
    std::vector<realm::Player> lords;
    for (int number = 0; number < LORDS; ++number)
        lords.push_back(newLord(*world, number));
    std::ranges::for_each(lords, sendOut);
    // This only moves the clock. The marches that have come due are worked off in advance(), which
    // alone is timed.
    clock.pass(3min);
    const double milliseconds = millisecondsOf([&] { world->advance(); });
    std::printf("\n%d marches arrive, fight, are reported and saved %13.0f ms", battles, milliseconds);
    printLimit("  at most %.0f ms", 1000, milliseconds);
    std::printf("\n");
    std::filesystem::remove_all(folder);
}
