// The way to the cross server and back, and the king's mark there.
#include "net/codes.hpp"
#include "realm/alliance/captives.hpp"
#include "realm/buttons.hpp"
#include "realm/cross/round.hpp"
#include "realm/deeds.hpp"
#include "realm/kingdom/kingdom.hpp"
#include "realm/map/homes.hpp"
#include "realm/neighbours.hpp"
#include "realm/setups.hpp"
#include "realm/tickets.hpp"
#include "realm/war/battle.hpp"
#include "realm/war/orders.hpp"

namespace realm::cross {
namespace {

// Who is there already may always come back to it.
void checkMayEnter(const Player& lord)
{
    if (serverOf(lord))
        return;
    if (!roundOf(lord.world()).isOpen())
        throw Refusal{"CROSS_NOT_OPEN"};
    if (hasLeftRound(lord) || conquerorOf(lord.world(), ownServer(lord.config())))
        throw Refusal{"CROSS_OVER"};
    if (alliance::isCaptive(lord.on(Link::Game)))
        throw Refusal{"CAN_NOT_JOIN_CROSS_CAPTIVE"};
    war::refuseWhileStriking(lord);
}

void takePart(const Player& lord)
{
    checkMayEnter(lord);
    if (serverOf(lord))
        return;
    const bool isFirst = std::ranges::none_of(fightersOf(lord.world()), &Fighter::isThere);
    join(lord, ownServer(lord.config()));
    if (isFirst)
        musterNeighbours(lord);
    did(lord.on(Link::Game), "crossWar");
}

void tellMark(const Player& lord)
{
    for (const DbRow& row :
         lord.db().query("SELECT ox, oy, x, y FROM cross_mark WHERE round = ?", roundOf(lord.world()).number))
        lord.send(MsgCode::MAP_MARK_KING, JsonWriter()
                                              .member("ox", row.integer(0))
                                              .member("oy", row.integer(1))
                                              .member("x", row.integer(2))
                                              .member("y", row.integer(3)));
}

// --- Requests ---

void handOutTicket(Player& player, const Json&)
{
    checkMayEnter(player);
    player.send(MsgCode::ACTIVITY_CROSS_APPLY_AUTH, crossTicketFor(player.world(), player.id()));
}

void welcome(Player& player, const Json&)
{
    player.send(MsgCode::MSG_CROSS_PLAYER_INIT_RE);
}

void enter(Player& player, const Json&)
{
    takePart(player);
    World& world = player.world();
    std::vector<JsonWriter> thrones;
    for (const ServerRow& server : world.config().all<ServerRow>()) {
        const bool isOurs = war::isOurs(player, cellAt(world, {server.throne, CROSS_MAP}));
        thrones.push_back(entryAt(server.throne).member("my", int(isOurs)));
    }
    const Tile city = cityOf(player);
    player.send(MsgCode::MSG_CROSS_PLAYER_ENTRY, entryAt(city)
                                                     .member("deg", kingdom::postOf(player))
                                                     .member("ts", thrones)
                                                     .member("lansize", landsOf(player, CROSS_MAP).size())
                                                     .member("maxLansize", war::mostLandsOf(player)));
    tellBonus(player);
    tellMark(player);
    for (const Tells& feature : hooks<Tells>())
        feature.tell(player);
    const ServerRow& own = world.config()[serverOf(player)];
    if (const ServerRow* const victor = conquerorOf(world, own))
        tellConquest(player, *victor, own); // he is still here, so he hasn't read of it
}

// Also when the round has sent him home already.
void leave(Player& player, const Json&)
{
    withdraw(player);
    player.send(MsgCode::CROSS_SEVER_ONEXIT);
}

// The crowned king of the home world leads his people here too.
void mark(Player& player, const Json& content)
{
    if (mapOf(player) != CROSS_MAP)
        throw Refusal{"PROCESS_NOT_OPEN"};
    if (kingdom::postOf(player) != KINGS_POST)
        throw Refusal{"CROSS_NOT_KING"};
    const Tile from = cityOf(player), to = war::readTile(content["x"], content["y"]);
    if (!CROSS_GRID.contains(to.x, to.y))
        throw Refusal{"NOT_VAILD_POINT"};
    player.db().run("INSERT OR REPLACE INTO cross_mark VALUES (1, ?, ?, ?, ?, ?)",
                    roundOf(player.world()).number, from.x, from.y, to.x, to.y);
    for (const Fighter& fighter : fightersOf(player.world()))
        if (hasLeftHome(fighter.lord))
            tellMark(fighter.lord);
}

bool isThroneShown(const Player& lord)
{
    return roundOf(lord.world()).isOpen() && !hasLeftRound(lord);
}

void setUpJoining(Player& player, Words&)
{
    takePart(player);
    tellStatus(player);
}

const Feature feature({
    .name = "cross entry",
    .tables =
        {"CREATE TABLE cross_mark (id INTEGER PRIMARY KEY, round INTEGER, ox INTEGER, oy INTEGER, x INTEGER,"
         " y INTEGER)"},
    .requests = {{MsgCode::ACTIVITY_CROSS_APPLY_AUTH, handOutTicket},
                 {MsgCode::MSG_CROSS_PLAYER_AUTH, welcome},
                 {MsgCode::MSG_CROSS_PLAYER_ENTRY, enter},
                 {MsgCode::CROSS_SEVER_ONEXIT, leave},
                 {MsgCode::MAP_MARK_KING, mark}},
    .hooks = {Opens{OpenButtonID_crossServerBtn, isThroneShown},
              Setup{"cross-join", "", "the lord takes part in the cross-server round that is open",
                    setUpJoining}},
    .tell = [](Player& player) { tellStatus(player); },
});

} // namespace
} // namespace realm::cross
