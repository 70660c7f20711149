// A rally sets off as one, strikes, and is over when its leader's march turns home.
#include "net/codes.hpp"
#include "realm/properties.hpp"
#include "realm/rally/stages.hpp"
#include "realm/war/battle.hpp"
#include "realm/war/city_defence.hpp"
#include "realm/war/events.hpp"
#include "realm/war/reports.hpp"
#include "rules/rallies.hpp"

namespace realm::rally {
namespace {

using war::March;
using war::MarchKind;

// While a member walks with his leader, `amount` remembers where he has come from.
void fallIn(March& member, const March& leader)
{
    // Packs the cell into one number, row by row. Were the grid 1000 wide, x 12 and y 34 would
    // give 34012. The cast comes before the multiplication so that it is done in 64 bits.
    member.amount = std::int64_t(member.origin.y) * HOME_GRID.width() + member.origin.x;
    member.origin = leader.origin;
    member.target = leader.target;
}

// Undoes `fallIn`: 34012 gives back x 12 by the remainder and y 34 by the division. The way is
// reckoned anew because it now leads to the member's own city. Only a march that fell in has a
// packed cell in `amount`.
void fallOut(const Config& config, March& member)
{
    member.origin = {int(member.amount % HOME_GRID.width()), int(member.amount / HOME_GRID.width())};
    reckonWay(config, member);
}

void finish(World& world, const Rally& rally)
{
    // The row goes first, and the notices then work from the copy that the caller holds. Clients
    // tell the two sides apart by `atc`.
    world.db().run("DELETE FROM rally WHERE id = ?", rally.id);
    sendToAttackers(world, rally, MsgCode::ALLIANCE_CONVERGE_RENIVE_HINT, JsonWriter().member("atc", 1));
    sendToDefenders(world, rally, MsgCode::ALLIANCE_CONVERGE_RENIVE_HINT, JsonWriter().member("atc", 0));
    tell(world, rally, MsgCode::WORLD_TEAM_RELEASE);
}

void takeUpGuard(World& world, std::span<March> members)
{
    for (March& march : members)
        war::standGuard(world, march);
}

void strike(Player& leader, March& own)
{
    if (!leads(own))
        return; // the leader's time is up in the same moment
    World& world = leader.world();
    // Taken before the rally is finished, leader included. With its row gone, a `leave` that runs
    // for one of these marches later finds no rally and ends nothing a second time.
    std::vector<March> attackers = war::marchesOfRally(world, own.rally);
    finish(world, require(world, own.rally));
    const Cell cell = cellAt(world, own.place());
    if (guardsThrone(leader, cell))
        return takeUpGuard(world, attackers);
    // Without an event on the cell this is an attack on a place; with one it is a boss, and only
    // then are the marches sent home from here.
    if (!cell.event)
        return war::assault(leader, attackers);
    war::fightBoss(leader, attackers);
    for (March& march : attackers)
        war::turnHome(world, march);
}

std::int64_t checkArrival(const Player& player, const March& march)
{
    if (!march.id)
        throw Refusal{"PROCESS_NOT_OPEN"}; // nobody can order a rally that marches already
    // Only the leader's target is checked again on arrival, as the others share it.
    return leads(march) ? checkTarget(player, march) : 0;
}

bool reportObstacle(const Player& leader, const March& own, const Refusal& why)
{
    // Members are told only if `meetShield` hasn't dealt with the obstacle. `tellMembersWhy`
    // returns true, so the result is true either way.
    return war::meetShield(leader, own, why) || tellMembersWhy(leader, own, why);
}

MarchKind running(MarchStatus status)
{
    return {.status = status,
            .check = checkArrival,
            .arrive = strike,
            .thwarted = reportObstacle,
            .leave = leave,
            .tell = tellLine};
}

const Feature feature({
    .name = "rally strikes",
    .hooks = {running(TEAM_RUN), running(THRONE_TEAM_RUN)},
});

} // namespace

// At the leader's pace, which his screen has promised. Who hasn't arrived by now turns home.
void setOff(Player& leader, March& own)
{
    World& world = leader.world();
    std::vector<March> present;
    // A member whose time has run out counts as present even if his status doesn't say so yet.
    for (March& march : war::marchesOfRally(world, own.rally))
        if (leads(march) || march.status == TEAM_ARMY_WAIT || march.ends <= world.now())
            present.push_back(march);
        else
            war::turnBack(world, march, {"TEAM_RUNNING"});
    // Reckoned once from the leader's march and his bonus, then given to everyone. Equal times
    // make all arrive together, which `strike` relies on when it gathers the whole rally.
    const Millis way = own.timeThere(rallySpeedBonus(propertiesOf(leader)));
    for (March& march : present) {
        if (!leads(march))
            fallIn(march, own);
        // `present` holds copies, so `own.status` still tells the kind of rally after the leader's
        // copy has changed.
        march.status = own.status == THRONE_TEAM_WAIT ? THRONE_TEAM_RUN : TEAM_RUN;
        march.speed = own.speed;
        march.way = way;
        march.begins = world.now();
        march.ends = world.now() + way;
        war::keepAndTell(world, march);
    }
    tell(world, require(world, own.rally), MsgCode::WORLD_TEAM_ARMY_WAIT);
}

bool tellMembersWhy(const Player& leader, const March& own, const Refusal& why)
{
    for (const March& march : war::marchesOfRally(leader.world(), own.rally))
        war::report(&war::HearsOfWar::turnedBack, Player(leader.world(), march.lord, leader.link()),
                    own.place(), why);
    return true;
}

void leave(const Player& player, March& march)
{
    World& world = player.world();
    const bool wasLeader = leads(march);
    // Clears the march's rally and looks up the old one in one step. Whether it led is read before
    // that.
    const std::optional<Rally> rally = find(world, std::exchange(march.rally, 0));
    if (waits(march))
        march.way = 0ms; // it has never left its city
    else if (!wasLeader && (march.status == TEAM_RUN || march.status == THRONE_TEAM_RUN))
        fallOut(world.config(), march);
    if (!rally)
        return;
    // A member who leaves only changes the numbers, while a leader who leaves ends the rally for
    // all.
    if (!wasLeader)
        return tell(world, *rally, MsgCode::WORLD_TEAM_ARMY_WAIT);
    finish(world, *rally);
    // Uses the id of the rally found, as `march.rally` is already 0. The leader is skipped because
    // he is the one leaving.
    for (March& member : war::marchesOfRally(world, rally->id))
        if (!leads(member))
            war::turnHome(world, member);
}

} // namespace realm::rally
