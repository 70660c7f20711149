#include "realm/rally/rallies.hpp"

#include "data/config/march_speed.hpp"
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/alliance/captives.hpp"
#include "realm/chat/chat.hpp"
#include "realm/cross/war.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/lord.hpp"
#include "realm/map/homes.hpp"
#include "realm/profile.hpp"
#include "realm/properties.hpp"
#include "realm/war/battle.hpp"
#include "realm/war/city_defence.hpp"
#include "realm/war/events.hpp"
#include "realm/war/orders.hpp"
#include "rules/rallies.hpp"

namespace realm::rally {
namespace {

using war::March;
using war::MarchKind;

constexpr std::chrono::minutes WAITS[]{5min, 15min, 30min, 60min};
constexpr int FIRST_LORDS = 4, TOWER_LEVELS_A_LORD = 4;
constexpr NoticeId RALLY_CALLED{1002}, RALLY_FEARED{1003};

std::optional<Rally> find(const World& world, std::int64_t id)
{
    for (const Rally& rally : all(world))
        if (rally.id == id)
            return rally;
    return {};
}

bool leads(const March& march)
{
    return march.rally == march.id.number();
}

March leaderOf(const World& world, const Rally& rally)
{
    return war::findMarch(world, MarchId(rally.id)).value();
}

void reckonWay(const Config& config, March& march)
{
    march.speed = slowestSpeed(config, march.soldiers);
    march.way = marchTime(getMarchDis(march.origin, march.target), march.speed, march.bonus);
}

// --- Telling ---

void sendToAttackers(World& world, const Rally& rally, MsgCode code, JsonWriter content,
                     std::int64_t except = 0)
{
    alliance::sendToMembers(world, rally.alliance, code, content.member("teamId", rally.id), except,
                            rally.link);
}

void sendToDefenders(World& world, const Rally& rally, MsgCode code, JsonWriter content)
{
    if (rally.against == 0)
        return;
    content.member("teamId", rally.id);
    if (const std::int64_t defenders = alliance::idOf({world, rally.against}); defenders == 0)
        world.send(rally.against, code, content, rally.link);
    else if (defenders != rally.alliance)
        alliance::sendToMembers(world, defenders, code, content, 0, rally.link);
}

// Clients add these counts to what they have, unless they are told that this is all.
void tellCounts(const Player& lord)
{
    int attacks = 0, defences = 0;
    for (const Rally& rally : allAround(lord))
        if (rally.alliance == alliance::idOf(lord))
            ++attacks;
        else
            defences += threatens(rally, lord);
    lord.send(MsgCode::ALLIANCE_CONVERGE_HINT,
              JsonWriter().member("atc", attacks).member("def", defences).member("all", true));
}

void callToArms(const Player& leader, const Rally& rally, const March& march)
{
    World& world = leader.world();
    const auto tagOf = [](const Player& lord) { return alliance::of(lord).value_or(Alliance()).shortName; };
    const std::string place = concat(march.target.x, ',', march.target.y);
    sendToAttackers(world, rally, MsgCode::WORLD_TEAM_CREATE, JsonWriter().member("atc", 1), leader.id());
    tellCounts(leader); // he needs no tip that asks him to join
    sendToDefenders(world, rally, MsgCode::WORLD_TEAM_CREATE, JsonWriter().member("atc", 0));
    if (march.map != HOME_MAP)
        return; // the alliance's chat would lead to that place at home
    if (rally.against == 0)
        return chat::tellAlliance(
            leader, RALLY_CALLED,
            {"", war::defendersAt(leader, cellAt(world, march.place())).front().name, place});
    const Player target(world, rally.against);
    chat::tellAlliance(leader, RALLY_CALLED, {tagOf(target), nameOf(target), place});
    chat::tellAlliance(target, RALLY_FEARED, {tagOf(leader), nameOf(leader), place});
    did(target, "facedRally");
}

void tellLine(const Player&, const March& march, JsonWriter& line)
{
    const std::int64_t rally = march.rally != 0 ? march.rally : march.id.number(); // in its first moment
    line.member("teamUid", rally).member("leader", int(rally == march.id.number()));
}

// --- Calling and joining ---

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
    war::keep(player.world(), march);

    const Rally rally{march.rally,
                      alliance::idOf(player),
                      march.against,
                      std::max(capacityOf(player, RALLY_FLAG), sumOf(march.soldiers)),
                      FIRST_LORDS + war::towerLevel(player) / TOWER_LEVELS_A_LORD,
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
    if (rally.against != 0 && cellAt(world, members.front().place()).type == POINT_CITY)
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

// --- On the way ---

// While a member walks with his leader, `amount` remembers where he has come from.
void fallIn(March& member, const March& leader)
{
    member.amount = std::int64_t(member.origin.y) * HOME_GRID.width() + member.origin.x;
    member.origin = leader.origin;
    member.target = leader.target;
}

void fallOut(const Config& config, March& member)
{
    member.origin = {int(member.amount % HOME_GRID.width()), int(member.amount / HOME_GRID.width())};
    reckonWay(config, member);
}

void turnBack(World& world, March& march, const Refusal& why)
{
    war::report(&war::HearsOfWar::turnedBack, Player(world, march.lord, Link(march.map)), march.place(), why);
    war::turnHome(world, march);
}

// At the leader's pace, which his screen has promised. Who hasn't arrived by now turns home.
void setOff(Player& leader, March& own)
{
    World& world = leader.world();
    std::vector<March> present;
    for (March& march : war::marchesOfRally(world, own.rally))
        if (leads(march) || march.status == TEAM_ARMY_WAIT || march.ends <= world.now())
            present.push_back(march);
        else
            turnBack(world, march, {"TEAM_RUNNING"});
    const double bonus = own.bonus + rallySpeedBonus(propertiesOf(leader));
    const Millis way = marchTime(getMarchDis(own.origin, own.target), own.speed, bonus);
    for (March& march : present) {
        if (!leads(march))
            fallIn(march, own);
        march.status = own.status == THRONE_TEAM_WAIT ? THRONE_TEAM_RUN : TEAM_RUN;
        march.speed = own.speed;
        march.way = way;
        march.begins = world.now();
        march.ends = world.now() + way;
        war::keep(world, march);
    }
    tell(world, require(world, own.rally), MsgCode::WORLD_TEAM_ARMY_WAIT);
}

void finish(World& world, const Rally& rally)
{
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
    std::vector<March> attackers = war::marchesOfRally(world, own.rally);
    finish(world, require(world, own.rally));
    const Cell cell = cellAt(world, own.place());
    if (guardsThrone(leader, cell))
        return takeUpGuard(world, attackers);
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
    return leads(march) ? checkTarget(player, march) : 0;
}

bool tellMembersWhy(const Player& leader, const March& own, const Refusal& why)
{
    for (const March& march : war::marchesOfRally(leader.world(), own.rally))
        war::report(&war::HearsOfWar::turnedBack, Player(leader.world(), march.lord, leader.link()),
                    own.place(), why);
    return true;
}

bool reportObstacle(const Player& leader, const March& own, const Refusal& why)
{
    return war::meetShield(leader, own, why) || tellMembersWhy(leader, own, why);
}

// --- Going home ---

void leave(const Player& player, March& march)
{
    World& world = player.world();
    const bool wasLeader = leads(march);
    const std::optional<Rally> rally = find(world, std::exchange(march.rally, 0));
    if (waits(march))
        march.way = 0ms; // it has never left its city
    else if (!wasLeader && (march.status == TEAM_RUN || march.status == THRONE_TEAM_RUN))
        fallOut(world.config(), march);
    if (!rally)
        return;
    if (!wasLeader)
        return tell(world, *rally, MsgCode::WORLD_TEAM_ARMY_WAIT);
    finish(world, *rally);
    for (March& member : war::marchesOfRally(world, rally->id))
        if (!leads(member))
            war::turnHome(world, member);
}

// His own march, while it waits.
March requireLeader(const Player& player, const Json& content)
{
    const March march = leaderOf(player.world(), require(player.world(), content["teamId"].toInt()));
    if (march.lord != player.id())
        throw Refusal{"TEAM_NOT_LEADER"};
    if (!waits(march))
        throw Refusal{"TEAM_RUNNING"};
    return march;
}

void dismiss(Player& player, const Json& content)
{
    March march = requireLeader(player, content);
    war::disband(player.world(), march);
}

// A reinforcement of his city, or a member of his rally.
void sendBack(Player& player, const Json& content)
{
    std::optional<March> march = war::findMarch(player.world(), MarchId(content["armyId"].toInt()));
    if (!march)
        throw Refusal{"TEAM_ARMY_NOTFOUND"};
    if (std::ranges::count(reinforcementsOf(player), march->id, &March::id) == 0) {
        if (march->rally == 0 || march->rally != requireLeader(player, content).rally)
            throw Refusal{"TEAM_ARMY_NOTFOUND"};
        if (leads(*march))
            throw Refusal{"TEAM_LEADER"};
    }
    war::turnHome(player.world(), *march);
    player.send(MsgCode::WORLD_TEAM_REJECT_ARMY, JsonWriter().member("teamId", content["teamId"].toInt()));
}

// Turning a rally round takes a horn of retreat; who holds a place goes for nothing.
void callBack(Player& player, const Json& content)
{
    March march = war::ownMarch(player, content["auid"]);
    const MarchKind::Way way = war::kindOf(march).way;
    if (way == MarchKind::Home)
        throw Refusal{"ARMY_RETURNING"};
    if (way == MarchKind::Out) {
        if (!leads(march) || waits(march))
            throw Refusal{leads(march) ? "TEAM_LEADER" : "TEAM_NOT_LEADER"};
        const auto& ways = player.config().all<MarchSpeedRow>();
        const MarchSpeedRow& horn = *std::ranges::find_if(ways, &MarchSpeedRow::isAdvanceReturn);
        if (content["useGem"].toBool())
            payDiamonds(player, horn.gem);
        else
            take(player, {{horn.itemId, 1}}, Process::ItemUsed);
    }
    war::turnHome(player.world(), march);
}

// --- The alliance ---

void refuseToLeave(const Player& player)
{
    if (std::ranges::any_of(war::marchesOf(player), &March::rally))
        throw Refusal{"IN_TEAM_CANT_ESC_FAMILY"};
}

// A rally against him is now the concern of other allies.
void recount(const Player& lord, std::int64_t allianceId)
{
    for (const Player& there : {lord.on(Link::Game), lord.on(Link::Cross)}) {
        tellCounts(there);
        if (std::ranges::count(allAround(there), lord.id(), &Rally::against) > 0)
            for (const Player& member : alliance::membersOf(lord.world(), allianceId))
                tellCounts(member.on(there.link()));
    }
}

void withdraw(const Player& lord, std::int64_t allianceId)
{
    for (March& march : war::marchesOf(lord))
        if (march.rally != 0)
            war::turnHome(lord.world(), march);
    recount(lord, allianceId);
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
    .name = "rallies",
    .tables = {"CREATE TABLE rally (id INTEGER PRIMARY KEY, alliance INTEGER, against INTEGER,"
               " soldiers INTEGER, lords INTEGER)",
               "ALTER TABLE rally ADD COLUMN link INTEGER DEFAULT 0"},
    .requests = {{MsgCode::WORLD_TEAM_RELEASE, dismiss},
                 {MsgCode::WORLD_TEAM_REJECT_ARMY, sendBack},
                 {MsgCode::WORLD_TEAM_CALL_BACK, callBack}},
    .hooks = {waiting(TEAM_WAIT), waiting(THRONE_TEAM_WAIT), joining(TEAM_ARMY_JOIN),
              joining(THRONE_TEAM_JOIN), running(TEAM_RUN), running(THRONE_TEAM_RUN),
              MarchKind{.status = TEAM_ARMY_WAIT,
                        .way = MarchKind::Staying,
                        .arrive = [](Player&, March&) {}, // the leader takes it along
                        .leave = leave,
                        .tell = tellLine},
              alliance::MayLeave{refuseToLeave}, alliance::Left{withdraw}, alliance::Joined{recount},
              cross::Tells{[](Player& player) { tellCounts(player); }}},
    .tell = [](Player& player) { tellCounts(player); },
    .settle = loseTrackOf,
});

} // namespace

std::vector<Rally> all(const World& world)
{
    std::vector<Rally> rallies;
    for (const DbRow& row :
         world.db().query("SELECT id, alliance, against, soldiers, lords, link FROM rally ORDER BY id"))
        rallies.push_back({row.integer(0), row.integer(1), row.integer(2), row.integer(3),
                           int(row.integer(4)), Link(row.integer(5))});
    return rallies;
}

std::vector<Rally> allAround(const Player& lord)
{
    std::vector<Rally> rallies = all(lord.world());
    std::erase_if(rallies, [&lord](const Rally& rally) { return rally.link != lord.link(); });
    return rallies;
}

Rally require(const World& world, std::int64_t id)
{
    const std::optional<Rally> rally = find(world, id);
    if (!rally)
        throw Refusal{"TEAM_NOT_FOUND"};
    return *rally;
}

bool waits(const March& leaders)
{
    return leaders.status == TEAM_WAIT || leaders.status == THRONE_TEAM_WAIT;
}

std::int64_t soldiersIn(std::span<const March> marches)
{
    std::int64_t soldiers = 0;
    for (const March& march : marches)
        soldiers += sumOf(march.soldiers);
    return soldiers;
}

bool threatens(const Rally& rally, const Player& lord)
{
    return rally.against == lord.id() ||
           (rally.against != 0 && alliance::areAllies(lord, {lord.world(), rally.against}));
}

void tell(World& world, const Rally& rally, MsgCode code, std::int64_t except)
{
    sendToAttackers(world, rally, code, {}, except);
    sendToDefenders(world, rally, code, {});
}

void equipAs(int armyType, const Player& player, March& march, const Json& content)
{
    war::equip(player, march, content);
    const Properties lords = war::propertiesAtWar(player);
    march.bonus += speedBonus(armyType, lords, {}) - speedBonus(march.armyType(), lords, {});
    reckonWay(player.config(), march);
}

// Before any research it is as much as one level adds.
std::int64_t capacityOf(const Player& lord, FlagTech flag)
{
    const CountryId country = countryOf(lord);
    const TechRow* const first = findTech(lord.config(), getFlagTechIdByCountryID(flag, country), 1, country);
    return first ? wholePart(first->ext + propertyOf(propertiesOf(lord), first->exttype)) : 0;
}

JsonWriter describeArmy(World& world, const March& march, std::string_view name)
{
    std::vector<std::vector<std::int64_t>> army;
    for (const auto& [kind, count] : march.soldiers)
        army.push_back({kind.number(), count});
    const bool isOnItsWay = war::kindOf(march).turnsFreely;
    const MarchStatus status = march.rally != 0 && !isOnItsWay ? TEAM_ARMY_WAIT : march.status;
    return JsonWriter()
        .member("armyId", march.id)
        .member("status", int(status))
        .member("counttime", isOnItsWay ? (march.ends - world.now()).count() : 0)
        .member("time", isOnItsWay ? (march.ends - march.begins).count() : 0)
        .member("army", army)
        .member("name", name)
        .member("faceIcon", faceOf({world, march.lord}));
}

} // namespace realm::rally
