// The neighbours on the cross-server map: they take land and forts, storm cities, and go for the thrones once
// those are open.
#include "realm/alliance/alliance.hpp"
#include "realm/cross/round.hpp"
#include "realm/deeds.hpp"
#include "realm/map/homes.hpp"
#include "realm/neighbours.hpp"
#include "realm/setups.hpp"
#include "realm/war/battle.hpp"
#include "realm/war/orders.hpp"
#include "rules/march_time.hpp"

namespace realm::cross {
namespace {

constexpr std::string_view TURN = "cross turn";
constexpr Millis EACH_TURN = 1min;
constexpr int OF_A_SERVER = 3;
constexpr int AIMS = 6, AT_A_FORT = 0, AT_A_THRONE = 1, AT_A_CITY = 2; // all others are land
constexpr int STORMS_ON_A_PERSON = 3;                                  // in a round

// People are attacked only while they are there to see it, and not for ever.
bool maySuffer(const Player& lord)
{
    const std::vector<std::int64_t> present = lord.world().signedIn(Link::Cross);
    return isNeighbour(lord) ||
           (std::ranges::count(present, lord.id()) > 0 &&
            tally(lord, "stormedAcross", roundOf(lord.world()).number) < STORMS_ON_A_PERSON);
}

std::vector<Tile> hostileCities(const Player& lord)
{
    std::vector<Tile> cities;
    for (const Fighter& fighter : fightersOf(lord.world()))
        if (fighter.isThere && war::areEnemies(lord, fighter.lord.id()) && maySuffer(fighter.lord))
            cities.push_back(cityOf(fighter.lord));
    return cities;
}

// The nearest of these that the lord's server doesn't hold.
std::optional<Tile> nearestForeign(const Player& lord, std::vector<Tile> places)
{
    std::erase_if(places, [&lord](Tile tile) {
        return war::isOurs(lord, cellAt(lord.world(), {tile, CROSS_MAP}));
    });
    if (places.empty())
        return std::nullopt;
    return std::ranges::min(places, {}, [city = cityOf(lord)](Tile tile) { return getMarchDis(city, tile); });
}

// An order that is refused is a turn lost.
void march(const Player& neighbour)
{
    World& world = neighbour.world();
    const int aim = world.random(AIMS);
    const bool atThrone = aim == AT_A_THRONE && areThronesOpen(world);
    std::vector<Tile> places;
    if (atThrone) {
        for (const ServerRow& server : world.config().all<ServerRow>())
            if (!conquerorOf(world, server))
                places.push_back(server.throne);
    } else if (aim == AT_A_FORT) {
        for (const FortRow& fort : world.config().all<CrossFortRow>())
            places.push_back({fort.x, fort.y});
    } else if (aim == AT_A_CITY) {
        places = hostileCities(neighbour);
    } else {
        places = freeLandBeside(neighbour);
    }
    const std::optional<Tile> target = nearestForeign(neighbour, places);
    if (!target || war::order(neighbour, atThrone ? THRONE_SINGLE_BATTLE : EXPED_STATE_OCC, *target,
                              war::detach(neighbour, 0.5)))
        return;
    if (aim == AT_A_CITY)
        did({world, cellAt(world, {*target, CROSS_MAP}).lord}, "stormedAcross", 1, roundOf(world).number);
}

void takeTurn(World& world, std::int64_t)
{
    std::vector<Player> neighbours;
    for (const Fighter& fighter : fightersOf(world))
        if (fighter.isThere && isNeighbour(fighter.lord))
            neighbours.push_back(fighter.lord);
    if (neighbours.empty())
        return;
    march(world.anyOf(neighbours));
    world.setTimer(TURN, 0, world.now() + EACH_TURN);
}

void setUpStorm(Player& player, Words&)
{
    const Player victim = player.on(Link::Cross);
    for (const Fighter& fighter : fightersOf(player.world()))
        if (fighter.isThere && isNeighbour(fighter.lord) && war::areEnemies(victim, fighter.lord.id()) &&
            !war::order(fighter.lord, EXPED_STATE_OCC, cityOf(victim), war::detach(fighter.lord, 0.5)))
            return;
    throw SetupMistake{"nobody there can march on this lord"};
}

const Feature feature({
    .name = "cross rivals",
    .realmTimers = {{TURN, takeTurn}},
    .hooks = {Setup{"cross-storm", "", "a rival marches on the lord's city on the cross-server map",
                    setUpStorm}},
});

} // namespace

void musterNeighbours(const Player& person)
{
    World& world = person.world();
    const ServerRow& own = ownServer(world.config());
    std::vector<std::int64_t> allies, others;
    for (const Player& neighbour : neighboursOf(world))
        if (!hasLeftRound(neighbour))
            (alliance::areAllies(person, neighbour) ? allies : others).push_back(neighbour.id());
    // The members of an alliance stay together.
    std::ranges::stable_sort(others, {}, [&world](std::int64_t lord) {
        return alliance::idOf({world, lord});
    });
    for (const ServerRow& server : world.config().all<ServerRow>()) {
        std::vector<std::int64_t>& waiting = &server == &own && !allies.empty() ? allies : others;
        for (int placed = 0; placed < OF_A_SERVER && !waiting.empty(); ++placed) {
            join({world, waiting.back()}, server);
            waiting.pop_back();
        }
    }
    world.setTimer(TURN, 0, world.now() + EACH_TURN);
}

} // namespace realm::cross
