// The neighbours at sea. They follow a person into the war, as many into each force, and there one of them
// gives an order now and then.
#include "realm/neighbours.hpp"

#include "net/codes.hpp"
#include "realm/sea/fleets.hpp"
#include "realm/sea/ships.hpp"
#include "realm/sea/war.hpp"
#include "realm/war/orders.hpp"

namespace realm::sea {
namespace {

constexpr std::string_view TURN = "sea neighbours";
constexpr Millis EACH_TURN = 20s;
constexpr std::size_t MOST_NEIGHBOURS = 16;
constexpr int LEAST_HULL = 25;       // percent, below which they sail home
constexpr int REINFORCES_ONE_IN = 4; // of the turns in which one could

std::vector<Player> neighboursAtWar(World& world)
{
    std::vector<Player> fighting;
    for (const Player& neighbour : neighboursOf(world))
        if (findMember(neighbour))
            fighting.push_back(neighbour);
    return fighting;
}

// Once for each war: whom his alliance has taken off its list stays at home.
void signUp(World& world)
{
    if (!neighboursAtWar(world).empty())
        return;
    std::size_t count = 0;
    for (const Player& neighbour : neighboursOf(world)) {
        const std::optional<Ship> ship = findShipOf(neighbour);
        if (!ship || ++count > MOST_NEIGHBOURS)
            continue;
        launch(neighbour, *ship->row); // he has mended it since the last war
        enrol(neighbour, count % 2 == 0 ? SeaSide::Navy : SeaSide::Pirates);
    }
}

JsonWriter orderFor(const Player& neighbour, FleetState state, Tile point)
{
    return JsonWriter()
        .member("ncId", timetableOf(neighbour.world()).war)
        .member("x", point.x)
        .member("y", point.y)
        .member("status", int(state));
}

// With that share of his army, as far as it finds room.
bool send(const Player& neighbour, FleetState state, Tile point, double share)
{
    std::vector<JsonWriter> army;
    for (const auto& [kind, count] : war::detach(neighbour, share, shipOf(neighbour).row->bingli))
        if (count > 0)
            army.push_back(JsonWriter().member("id", kind).member("num", count));
    return !neighbour.world().act(neighbour.id(), MsgCode::MSG_OCEAN_WAR_GOING,
                                  orderFor(neighbour, state, point).member("armyList", army));
}

bool command(const Player& neighbour, const war::March& fleet, FleetState state, Tile point = {})
{
    return !neighbour.world().act(neighbour.id(), MsgCode::MSG_OCEAN_WAR_UPDATE_LINE_OTHER,
                                  orderFor(neighbour, state, point).member("lineId", fleet.id));
}

// They begin on the sea's rim.
void deploy(const Player& neighbour)
{
    std::vector<Tile> rim;
    for (const OceanAreaRow& area : neighbour.config().all<OceanAreaRow>())
        if (area.rank == 1)
            rim.push_back(area.point());
    send(neighbour, SHIP_STATE_TRANSFERING, neighbour.world().anyOf(rim), 0.5);
}

bool attackOrReinforce(const Player& neighbour, const war::March& fleet, const OceanAreaRow& area)
{
    const bool reinforces =
        linesOf(neighbour).size() == 1 && neighbour.world().random(REINFORCES_ONE_IN) == 0;
    for (const auto& [id, place] : area.defenders)
        if ((reinforces && send(neighbour, SHIP_STATE_REINFORCING, place, 0.25)) ||
            command(neighbour, fleet, SHIP_STATE_BATTLEING, place))
            return true;
    return false;
}

void sailOn(const Player& neighbour, const war::March& fleet, const OceanAreaRow& area)
{
    std::vector<Tile> beside;
    for (const auto& [destination, via] : area.path)
        if (via.empty())
            beside.push_back(neighbour.config()[destination].point());
    command(neighbour, fleet, SHIP_STATE_MOVING, neighbour.world().anyOf(beside));
}

void giveOrder(const Player& neighbour)
{
    const std::optional<war::March> fleet = fleetOf(neighbour);
    const Ship ship = shipOf(neighbour);
    const bool isFit = ship.hp() * 100 >= ship.row->hp * LEAST_HULL;
    if (!fleet && isFit)
        deploy(neighbour);
    if (!fleet || stateOf(*fleet) != SHIP_STATE_STANDING)
        return;
    const OceanAreaRow& area = areaOf(neighbour.config(), *fleet);
    if (!isFit)
        command(neighbour, *fleet, SHIP_STATE_RETURNING);
    else if (!attackOrReinforce(neighbour, *fleet, area))
        sailOn(neighbour, *fleet, area);
}

void takeTurn(World& world, std::int64_t)
{
    const std::vector<Player> fighting = neighboursAtWar(world);
    if (fighting.empty() || timetableOf(world).phase != SeaPhase::War)
        return;
    if (isSomebodyThere(world))
        giveOrder(world.anyOf(fighting));
    world.setTimer(TURN, 0, world.now() + EACH_TURN);
}

void putToSea(World& world)
{
    if (membersOf(world).empty())
        return; // who had signed up has left again
    signUp(world);
    for (const Player& neighbour : neighboursAtWar(world))
        deploy(neighbour);
    world.setTimer(TURN, 0, world.now() + EACH_TURN);
}

void follow(Player& person)
{
    if (findMember(person) && timetableOf(person.world()).phase == SeaPhase::SignUp)
        signUp(person.world());
}

const Feature feature({
    .name = "neighbours at sea",
    .realmTimers = {{TURN, takeTurn}},
    .hooks = {Habit{.name = "sea", .answers = "seaSignUp", .answer = follow}, WarBegins{putToSea}},
});

} // namespace
} // namespace realm::sea
