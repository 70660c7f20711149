// What the realm takes for marches that arrive and fight.
#include "compare.hpp"
#include "engine/io/files.hpp"
#include "realm/lord.hpp"
#include "realm/map/homes.hpp"
#include "realm/save.hpp"
#include "realm/war/orders.hpp"

namespace {

constexpr int LORDS = 100, MARCHES = 10; // of each: all the bandits that a day allows

const realm::Feature slots({.name = "bench", .grant = [](realm::Player&, Properties& properties) {
                                properties[std::string(PROPERTYVALUE_TROOPSADD)] += MARCHES;
                            }});

// Gives how many have left, each for a camp of its own.
int sendLord(realm::World& world, int number)
{
    std::int64_t id = 0;
    std::ignore = world.transact([&] {
        realm::Player lord(world, id = realm::createLord(world, -1000 - number, CountryId(1)));
        realm::foundFeatures(lord);
    });
    std::ignore =
        world.setUp(id, "city 10; stock 1000000; soldiers 103 2000; soldiers 203 1000; soldiers 303 1000");
    const realm::Player lord(world, id);
    const Tile home = realm::homeOf(lord);
    int left = 0;
    for (int i = 0; i < MARCHES; ++i) {
        const Tile camp{home.x + 1 + i % 2, home.y - 2 + i / 2};
        std::ignore = world.transact([&] {
            realm::keepEvent(world, {camp},
                             {.row = world.config().find(MapEventId(502)), .ends = world.now() + 1h});
        });
        left += !realm::war::order(lord, EXPED_STATE_PILLAGE, camp,
                                   {{SoldierId(103), 200}, {SoldierId(203), 100}, {SoldierId(303), 100}});
    }
    return left;
}

} // namespace

int main()
{
    Config config;
    config.loadAll(resources(), "en");
    ManualClock clock;
    std::string problem;
    const auto world = realm::World::open({}, config, clock, &problem);
    if (!world) {
        std::printf("%s\n", problem.c_str());
        return 1;
    }
    int marches = 0;
    for (int lord = 0; lord < LORDS; ++lord)
        marches += sendLord(*world, lord);
    clock.pass(1min);
    const double milliseconds = millisecondsOf([&] { world->advance(); });
    std::printf("\n%d marches arrive, fight, are reported and come home %9.0f ms", marches, milliseconds);
    printLimit("  at most %.0f ms", 1000, milliseconds);
    std::printf("\n");
}
