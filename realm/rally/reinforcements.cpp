/*
 * Stations a lord's troops in an ally's city. A row in `reinforcement` ties a march to its host
 * from the moment it sets out until it leaves, and the guest lists, room counts and notices are
 * worked out from these rows. `checkAllysCity` vets the target, `reinforce` writes the row,
 * `moveIn` turns the arrived march into a staying one and logs the visit, and `moveOut` deletes
 * the row. Ending an alliance or moving the host's city sends the marches concerned home. The
 * client requests at the end only read.
 */
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/city/buildings.hpp"
#include "realm/deeds.hpp"
#include "realm/lord.hpp"
#include "realm/map/homes.hpp"
#include "realm/neighbours.hpp"
#include "realm/rally/rallies.hpp"
#include "realm/war/orders.hpp"
#include "realm/war/reports.hpp"

namespace realm::rally {
namespace {

using war::March;
using war::MarchKind;

// Counted for each host separately; `moveIn` drops the older ones.
constexpr int KEPT_VISITS = 50;
// A neighbour passes this as the length of his stay to `war::stay`, and other lords pass 0ms.
constexpr Millis NEIGHBOURS_STAY = 2h;

// 0 for a march that reinforces nobody.
std::int64_t hostOf(const World& world, const March& march)
{
    return world.db().integer("SELECT host FROM reinforcement WHERE march = ?", march.id.number());
}

// Rallies aimed at this host are told too, because what they would face has changed. Call it after
// the rows are updated, so that whoever asks again gets the new state.
void tellHost(const Player& host)
{
    host.send(MsgCode::WORLD_TEAM_CITY_ARMY_WAIT);
    for (const Rally& rally : allAround(host))
        if (rally.against == host.id())
            tell(host.world(), rally, MsgCode::WORLD_TEAM_ARMY_WAIT);
}

void reinforce(Player& player, MarchStatus status, const Json& content)
{
    March march = war::plan(player, status, content);
    // The host is whoever holds the target cell. He takes the player's link because
    // `reinforcementsOf` drops marches with another link than the host's.
    const Player host(player.world(), cellAt(player.world(), march.place()).lord, player.link());
    const std::vector<March> there = reinforcementsOf(host);
    // A lord may have one march with the same host at a time, and one still on its way counts.
    if (std::ranges::count(there, player.id(), &March::lord) > 0)
        throw Refusal{"TEAM_HELP_REPEAT"};
    equipAs(0, player, march, content);
    // Filling the room exactly is allowed: with 3000 there and room for 5000, a march of 2000 goes
    // and one of 2001 is refused. Both refusals come before `setOut`, so a refused request leaves
    // no row behind.
    if (soldiersIn(there) + sumOf(march.soldiers) > capacityOf(host, AID_FLAG))
        throw Refusal{"REINFORCEMENTS_FULL"};
    war::setOut(player, march);
    player.db().run("INSERT INTO reinforcement VALUES (?, ?)", march.id.number(), host.id());
    did(player, "reinforce");
    tellHost(host);
}

void moveIn(Player& player, March& march)
{
    World& world = player.world();
    const Player host(world, hostOf(world, march), player.link());
    // The new status has its own MarchKind below, which also leaves through `moveOut`, so the row
    // survives the arrival and is still deleted later.
    war::stay(world, march, TEAM_ARMY_DEFENS_WAIT, isNeighbour(player) ? NEIGHBOURS_STAY : 0ms);
    // The log keeps the name as it is at arrival, and the time in whole seconds.
    world.db().run("INSERT INTO reinforcement_log VALUES (?, ?, ?, ?)", host.id(), nameOf(player),
                   sumOf(march.soldiers), world.now() / 1s);
    // LIMIT -1 means no limit in SQLite, so this selects all but the newest KEPT_VISITS rows of
    // the host. With 53 rows the three oldest go.
    world.db().run("DELETE FROM reinforcement_log WHERE rowid IN (SELECT rowid FROM reinforcement_log"
                   " WHERE host = ? ORDER BY rowid DESC LIMIT -1 OFFSET ?)",
                   host.id(), KEPT_VISITS);
    tellHost(host);
}

void moveOut(const Player& player, March& march)
{
    // The host has to be read before the DELETE, since `hostOf` looks him up in that very row.
    const Player host(player.world(), hostOf(player.world(), march), player.link());
    player.db().run("DELETE FROM reinforcement WHERE march = ?", march.id.number());
    tellHost(host);
}

// Works in both directions: guests in this lord's city go home, and so do his own marches that
// reinforce somebody else. The loops run over lists already read, so rows may vanish meanwhile.
void partWays(const Player& lord, std::int64_t)
{
    for (March& guest : reinforcementsOf(lord))
        war::turnHome(lord.world(), guest);
    for (March& own : war::marchesOf(lord))
        if (hostOf(lord.world(), own) != 0)
            war::turnHome(lord.world(), own);
}

// Their host sees how many a battle has left.
void followLosses(World& world, const war::BattleReport& battle)
{
    // Stops at the first defender whose march reinforces somebody, so a host gets one notice for a
    // battle however many guests fought. Defenders without a march that can be found, or with host
    // 0, are passed over.
    for (const war::Member& defender : battle.defenders)
        if (const std::optional<March> guest = war::findMarch(world, defender.party.march))
            if (const std::int64_t host = hostOf(world, *guest); host != 0)
                return tellHost({world, host, guest->link()});
}

void leaveMovedCity(Player& host)
{
    // A guest's target stays the place he was sent to, so a difference from the host's present
    // home means that the city has moved.
    for (March& guest : reinforcementsOf(host))
        if (guest.target != homeOf(host))
            war::turnHome(host.world(), guest);
}

// --- What clients ask ---

void showRoom(Player& player, const Json& content)
{
    const Player host(player.world(), content["uid"].toInt(), player.link());
    if (!alliance::areAllies(player, host))
        throw Refusal{"REINFORCE_ONLY_ALLIES"};
    player.send(MsgCode::WORLD_CITY_TEAM_VIEW, JsonWriter()
                                                   .member("nowSolider", soldiersIn(reinforcementsOf(host)))
                                                   .member("maxSoliderNum", capacityOf(host, AID_FLAG)));
}

void showGuests(Player& host, const Json&)
{
    World& world = host.world();
    // Read once, so that the total and the list in the reply agree.
    const std::vector<March> guests = reinforcementsOf(host);
    std::vector<JsonWriter> list;
    for (const March& march : guests) {
        const Player lord(world, march.lord);
        list.push_back(describeArmy(world, march, nameOf(lord))
                           .member("ctiy", centreOf(lord).id)
                           .member("fightPower", war::powerOf(world, march)));
    }
    host.send(MsgCode::WORLD_TEAM_CITY_ARMY, JsonWriter()
                                                 .member("teamId", host.id())
                                                 .member("soliderNum", soldiersIn(guests))
                                                 .member("maxSoliderNum", capacityOf(host, AID_FLAG))
                                                 .member("list", list));
}

void showOwnAid(Player& player, const Json& content)
{
    World& world = player.world();
    const March march = war::ownMarch(player, content["armyId"]);
    // Here the army is shown under the host's name, whereas `showGuests` shows it under its
    // owner's. A march that reinforces nobody is refused as if it didn't exist.
    const std::int64_t host = hostOf(world, march);
    if (host == 0)
        throw Refusal{"NOT_FOUND_ARMY"};
    player.send(MsgCode::WORLD_ARMY_DETAIL, describeArmy(world, march, nameOf({world, host})));
}

void showVisits(Player& host, const Json&)
{
    std::vector<JsonWriter> list;
    for (const DbRow& row : host.db().query(
             "SELECT name, soldiers, time FROM reinforcement_log WHERE host = ? ORDER BY rowid DESC",
             host.id()))
        list.push_back(JsonWriter()
                           .member("name", row.text(0))
                           .member("num", row.integer(1))
                           .member("time", row.integer(2)));
    host.send(MsgCode::ROLE_DEFENS_HISTORY, JsonWriter().member("list", list));
}

const Feature feature({
    .name = "reinforcements",
    .tables = {"CREATE TABLE reinforcement (march INTEGER PRIMARY KEY, host INTEGER)",
               "CREATE INDEX reinforcement_host ON reinforcement (host)",
               "CREATE TABLE reinforcement_log (host INTEGER, name TEXT, soldiers INTEGER, time INTEGER)"},
    .requests = {{MsgCode::WORLD_CITY_TEAM_VIEW, showRoom},
                 {MsgCode::WORLD_TEAM_CITY_ARMY, showGuests},
                 {MsgCode::WORLD_ARMY_DETAIL, showOwnAid},
                 {MsgCode::ROLE_DEFENS_HISTORY, showVisits}},
    .hooks = {MarchKind{.status = TEAM_ARMY_DEFENS,
                        .check = checkAllysCity,
                        .send = reinforce,
                        .arrive = moveIn,
                        .leave = moveOut,
                        .turnsFreely = true},
              MarchKind{.status = TEAM_ARMY_DEFENS_WAIT, .way = MarchKind::Staying, .leave = moveOut},
              alliance::Left{partWays}, war::HearsOfWar{.battle = followLosses}},
    .settle = leaveMovedCity,
});

} // namespace

// Holds guests on their way as well as those who have arrived, in the order of their march
// numbers. `value()` throws when a row has no march, so a row must not outlive its march.
std::vector<March> reinforcementsOf(const Player& host)
{
    std::vector<March> marches;
    for (const DbRow& row :
         host.db().query("SELECT march FROM reinforcement WHERE host = ? ORDER BY march", host.id()))
        marches.push_back(war::findMarch(host.world(), MarchId(row.integer(0))).value());
    std::erase_if(marches, [&host](const March& march) { return march.link() != host.link(); });
    return marches;
}

std::int64_t checkAllysCity(const Player& player, const March& march)
{
    // The player's own cell comes first because it has a refusal of its own. The type is tested
    // before the alliance, so a holder is looked up only for a city.
    const Cell cell = cellAt(player.world(), march.place());
    if (cell.lord == player.id())
        throw Refusal{"TEAM_DEFENS_MINE"};
    if (cell.type != POINT_CITY || !alliance::areAllies(player, {player.world(), cell.lord}))
        throw Refusal{"REINFORCE_ONLY_ALLIES"};
    return 0;
}

} // namespace realm::rally
