// A lord calls a rally, and his allies come to his city until its time is up.
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/alliance/captives.hpp"
#include "realm/alliance/forts.hpp"
#include "realm/chat/chat.hpp"
#include "realm/deeds.hpp"
#include "realm/kingdom/kingdom.hpp"
#include "realm/lord.hpp"
#include "realm/map/homes.hpp"
#include "realm/rally/stages.hpp"
#include "realm/war/battle.hpp"
#include "realm/war/city_defence.hpp"
#include "realm/war/orders.hpp"

namespace realm::rally {
namespace {

using war::March;
using war::MarchKind;

constexpr std::chrono::minutes WAITS[]{5min, 15min, 30min, 60min};
constexpr int FIRST_LORDS = 3; // and one more for each level of the tower
constexpr NoticeId RALLY_CALLED{1002}, RALLY_FEARED{1003};

// Of a fort or the throne; none where no alliance holds one.
std::string tagOfHolder(const World& world, Tile seat)
{
    const std::int64_t holder = seat == THRONE_POINT ? kingdom::throneOf(world).holder
                                                     : alliance::holderOf(world, fortAt(seat.x, seat.y));
    return alliance::find(world, holder).value_or(Alliance()).shortName;
}

void callToArms(const Player& leader, const Rally& rally, const March& march)
{
    World& world = leader.world();
    const std::string place = concat(march.target.x, ',', march.target.y);
    sendToAttackers(world, rally, MsgCode::WORLD_TEAM_CREATE, JsonWriter().member("atc", 1), leader.id());
    tellCounts(leader); // he needs no tip that asks him to join
    sendToDefenders(world, rally, MsgCode::WORLD_TEAM_CREATE, JsonWriter().member("atc", 0));
    if (march.map != HOME_MAP)
        return; // the alliance's chat would lead to that place at home
    if (rally.against == 0)
        return chat::tellAlliance(leader, RALLY_CALLED,
                                  {tagOfHolder(world, march.target),
                                   war::defendersAt(leader, cellAt(world, march.place())).front().name,
                                   place});
    const Player target(world, rally.against);
    chat::tellAlliance(leader, RALLY_CALLED, {alliance::tagOf(target), nameOf(target), place});
    chat::tellAlliance(target, RALLY_FEARED, {alliance::tagOf(leader), nameOf(leader), place});
    did(target, "facedRally");
}

void requireFreeToCall(const Player& player)
{
    if (alliance::idOf(player) == 0)
        throw Refusal{"TEAM_NOT_IN_FAMILY"};
    if (alliance::isCaptive(player))
        throw Refusal{"CAPTIVE_CAN_NOT_RALLY"};
    if (war::towerLevel(player) == 0)
        throw Refusal{"TEAM_PRC_NOT_OPEN"};
    if (std::ranges::any_of(war::marchesOf(player), leads))
        throw Refusal{"TEAM_OTHER_LEADER"};
}

void call(Player& player, MarchStatus status, const Json& content)
{
    requireFreeToCall(player);
    const std::chrono::minutes wait(content["waitTime"].toInt());
    if (std::ranges::count(WAITS, wait) == 0)
        throw Refusal{"TEAM_WAIT_TIME_ERROR"};
    March march = war::plan(player, status, content);
    if (march.origin != cityOf(player))
        throw Refusal{"NOT_VAILD_POINT"};
    equipAs(ARMYTYPEPVP, player, march, content);
    march.way = wait;
    war::dispatch(player, march, content["captiveCancel"].toBool());
    march.rally = march.id.number();
    war::keepAndTell(player.world(), march);

    const Rally rally{march.rally,
                      alliance::idOf(player),
                      march.against,
                      std::max(capacityOf(player, RALLY_FLAG), sumOf(march.soldiers)),
                      FIRST_LORDS + war::towerLevel(player),
                      player.link()};
    player.db().run("INSERT INTO rally VALUES (?, ?, ?, ?, ?, ?)", rally.id, rally.alliance, rally.against,
                    rally.mostSoldiers, rally.mostLords, int(rally.link));
    did(player, "callRally");
    callToArms(player, rally, march);
}

void requireFreeToJoin(const Player& player, const Rally& rally, const std::vector<March>& members)
{
    if (alliance::idOf(player) != rally.alliance)
        throw Refusal{"TEAM_NOT_IN_FAMILY"};
    if (alliance::isCaptive(player))
        throw Refusal{"CAV_CAN_NOT_JOIN_TEAM"};
    if (!waits(members.front()))
        throw Refusal{"TEAM_RUNNING"};
    if (std::ranges::count(members, player.id(), &March::lord) > 0)
        throw Refusal{"TEAM_ALREADY_IN"};
    if (std::ssize(members) >= rally.mostLords)
        throw Refusal{"TEAM_THAN_MAX"};
}

void join(Player& player, MarchStatus status, const Json& content)
{
    World& world = player.world();
    const Rally rally = require(world, content["teamId"].toInt());
    const std::vector<March> members = war::marchesOfRally(world, rally.id);
    requireFreeToJoin(player, rally, members);
    March march = war::plan(player, status, content);
    if (march.target != members.front().origin || march.map != members.front().map)
        throw Refusal{"NOT_VAILD_POINT"};
    equipAs(0, player, march, content);
    if (soldiersIn(members) + sumOf(march.soldiers) > rally.mostSoldiers)
        throw Refusal{"TEAM_THAN_MAX_SOLIDER"};
    if (rally.against != 0)
        war::giveUpShield(player, content["captiveCancel"].toBool());
    march.rally = rally.id;
    war::setOut(player, march);
    did(player, "joinRally", 1, rally.id);
    // A client that hears this offers the way to the map, so the others only hear that something has changed.
    player.send(MsgCode::WORLD_TEAM_ADD, JsonWriter().member("teamId", rally.id));
    tell(world, rally, MsgCode::WORLD_TEAM_ARMY_WAIT, player.id());
}

void assemble(Player& player, March& march)
{
    World& world = player.world();
    const Rally rally = require(world, march.rally);
    war::stay(world, march, TEAM_ARMY_WAIT, leaderOf(world, rally).ends - world.now());
    tell(world, rally, MsgCode::WORLD_TEAM_ARMY_WAIT);
}

// Nobody goes on waiting for a city that has moved away.
void loseTrackOf(Player& lord)
{
    for (March& march : war::marchesAgainst(lord))
        if (waits(march) && cellAt(lord.world(), march.place()).type == POINT_NORMAL) {
            tellMembersWhy({lord.world(), march.lord, Link(march.map)}, march, {"TEAM_NOT_THE_SAME_TARGET"});
            war::disband(lord.world(), march);
        }
}

MarchKind waiting(MarchStatus status)
{
    return {.status = status,
            .check = checkTarget,
            .send = call,
            .arrive = setOff,
            .thwarted = tellMembersWhy,
            .leave = leave,
            .tell = tellLine};
}

MarchKind joining(MarchStatus status)
{
    return {.status = status,
            .check = checkAllysCity,
            .send = join,
            .arrive = assemble,
            .leave = leave,
            .tell = tellLine,
            .turnsFreely = true};
}

const Feature feature({
    .name = "rally calls",
    .hooks = {waiting(TEAM_WAIT), waiting(THRONE_TEAM_WAIT), joining(TEAM_ARMY_JOIN),
              joining(THRONE_TEAM_JOIN),
              MarchKind{.status = TEAM_ARMY_WAIT,
                        .way = MarchKind::Staying,
                        .arrive = [](Player&, March&) {}, // the leader takes it along
                        .leave = leave,
                        .tell = tellLine}},
    .settle = loseTrackOf,
});

} // namespace

bool guardsThrone(const Player& leader, const Cell& cell)
{
    return cell.type == POINT_THRONE && war::isOurs(leader, cell);
}

std::int64_t checkTarget(const Player& leader, const March& march)
{
    const Cell cell = cellAt(leader.world(), march.place());
    if (cell.event && cell.event->boss)
        return 0;
    const war::Target* const target = hookFor<war::Target>(cell);
    if (!target || cell.type == POINT_NORMAL || cell.centre != march.target)
        throw Refusal{march.id ? "TEAM_NOT_THE_SAME_TARGET" : "TEAM_TARGET_NOT_CITY"};
    if (cell.type == POINT_CITY && alliance::isCaptive({leader.world(), cell.lord, leader.link()}))
        throw Refusal{"CAV_CAN_NOT_BE_TEAM_ATTACK"};
    return guardsThrone(leader, cell) ? 0 : target->check(leader, cell);
}

} // namespace realm::rally
