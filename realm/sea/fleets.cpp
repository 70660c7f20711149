#include "realm/sea/fleets.hpp"

#include "data/config/march_speed.hpp"
#include "net/codes.hpp"
#include "realm/army/army.hpp"
#include "realm/goods.hpp"
#include "realm/mail/mail.hpp"
#include "realm/properties.hpp"
#include "realm/sea/assault.hpp"
#include "realm/sea/ships.hpp"
#include "realm/sea/war.hpp"
#include "realm/war/orders.hpp"

namespace realm::sea {
namespace {

using war::March;
using war::MarchKind;

constexpr EventNoticeId CAME_SECOND{285};

// What carries it, which a march keeps as its `amount`: none where soldiers reinforce a point.
Id<ShipRow> flagshipOf(const March& line)
{
    return Id<ShipRow>(line.amount);
}

bool isFleet(const March& line)
{
    return bool(flagshipOf(line));
}

Millis timeFor(const March& line, double distance)
{
    return std::chrono::seconds(
        std::max<std::int64_t>(1, -wholePart(-distance / (line.speed * (1 + line.bonus)))));
}

void sail(World& world, March& fleet, FleetState state, const std::vector<Tile>& route)
{
    fleet.status = MarchStatus(state);
    fleet.origin = route.front();
    fleet.target = route.back();
    fleet.begins = world.now();
    fleet.ends = world.now() + timeFor(fleet, lengthOf(route));
    war::keepAndTell(world, fleet);
}

// --- What clients hear ---

JsonWriter describe(const World& world, const March& line)
{
    const FleetState state = stateOf(line);
    const SeaAreaId lies = areaOf(world.config(), line).id, goes = seaAreaAt(world.config(), line.target)->id;
    return JsonWriter()
        .member("id", line.id)
        .member("uid", line.lord)
        .member("navyCopyId", timetableOf(world).war)
        .member("seaAreaId", lies)
        .member("targetSeaAreaId", goes == lies ? SeaAreaId() : goes)
        .member("shipId", flagshipOf(line))
        .member("state", int(state))
        .member("time", std::max(0ms, line.ends - line.begins).count())
        .member("countdown", std::max(0ms, line.ends - world.now()).count())
        .member("x", line.target.x)
        .member("y", line.target.y)
        .member("ox", line.origin.x)
        .member("oy", line.origin.y);
}

void tellForce(const Player& lord, const March& fleet)
{
    sendToMembers(lord.world(), MsgCode::MSG_OCEAN_WAR_UPDATE_LINE_OTHER,
                  JsonWriter()
                      .member("uid", fleet.lord)
                      .member("seaAreaId", areaOf(lord.config(), fleet).id)
                      .member("state", int(fleet.status))
                      .member("shipId", flagshipOf(fleet)),
                  findMember(lord).value().force);
}

void showEnd(const Player& lord, March line)
{
    line.status = MarchStatus(SHIP_STATE_RETURNING);
    lord.db().run("DELETE FROM sea_line WHERE march = ?", line.id.number());
    lord.send(MsgCode::MSG_OCEAN_WAR_DELETE_LINE, describe(lord.world(), line));
    if (isFleet(line)) {
        tellForce(lord, line);
        refit(lord);
    }
}

// Clients make a record of each message, so only a new state is told.
void show(World& world, const March& line, bool isOver)
{
    const Player lord(world, line.lord);
    if (isOver)
        return showEnd(lord, line);
    const std::int64_t told =
        world.db().integer("SELECT state FROM sea_line WHERE march = ?", line.id.number());
    const FleetState state = stateOf(line);
    if (told == state)
        return;
    world.db().run("INSERT OR REPLACE INTO sea_line VALUES (?, ?)", line.id.number(), int(state));
    lord.send(told == 0 ? MsgCode::MSG_OCEAN_WAR_ADD_LINE : MsgCode::MSG_OCEAN_WAR_UPDATE_LINE,
              describe(world, line));
    if (state == SHIP_STATE_STANDING)
        tellStrongholds(lord, areaOf(world.config(), line));
    if (isFleet(line) && (state == SHIP_STATE_STANDING || state == SHIP_STATE_RETURNING))
        tellForce(lord, line);
}

// --- Orders ---

Member combatantIn(const Player& player, const Json& content)
{
    const Member member = combatant(player);
    if (content["ncId"].toInt() != timetableOf(player.world()).war)
        throw Refusal{"NAVY_NOT_OPEN"};
    return member;
}

Tile pointOf(const Json& content)
{
    return {int(content["x"].toInt()), int(content["y"].toInt())};
}

const OceanAreaRow& requireArea(const Player& player, Tile point)
{
    const OceanAreaRow* const area = seaAreaAt(player.config(), point);
    if (!area || area->point() != point)
        throw Refusal{"NOT_VAILD_POINT"};
    return *area;
}

Hold holdAt(const Player& player, Tile point)
{
    const ShipNpcRow* const stronghold = seaStrongholdAt(player.config(), point);
    if (!stronghold)
        throw Refusal{"NOT_VAILD_POINT"};
    return holdOf(player.world(), stronghold->id);
}

std::optional<Refusal> obstacleToAttack(const Player& player, Tile point)
{
    const Hold hold = holdAt(player, point);
    if (hold.force == combatant(player).force)
        return Refusal{"NAVY_YOURS_NPC"};
    if (hold.protection(player.now()) > 0ms)
        return Refusal{"NAVY_PROTECTION_TIME"};
    return std::nullopt;
}

// With what he has researched by now.
void reckonWay(const Player& player, March& line)
{
    line.bonus = speedBonusOf(player);
    line.way = timeFor(line, WAY_TO_THE_SEA);
}

void deploy(Player& player, const Json& content)
{
    const Member member = combatantIn(player, content);
    const std::int64_t state = content["status"].toInt();
    const ShipRow& ship = *shipOf(player).row;
    March line{.lord = player.id(), .map = war::SEA_MAP, .target = pointOf(content)};
    if (state == SHIP_STATE_TRANSFERING) {
        requireArea(player, line.target);
        if (fleetOf(player))
            throw Refusal{"SHIP_NOT_IN_CITY"};
        line.amount = seaworthyShipOf(player).row->id.number();
    } else if (state != SHIP_STATE_REINFORCING) {
        throw Refusal{"SHIP_NOT_MATE"};
    } else if (holdAt(player, line.target).force != member.force) {
        throw Refusal{"NAVY_NOT_YOURS_NPC"};
    }
    line.status = MarchStatus(state);
    line.soldiers = army::readSoldiers(player, content["armyList"]);
    line.heroes = war::readHeroes(content["servantIds"].toText());
    if (sumOf(line.soldiers) >
        ship.bingli + wholePart(propertyOf(propertiesOf(player), PROPERTYVALUE_SHIPLOAD)))
        throw Refusal{"BINGLIADD_FULL"};
    line.speed = ship.speed;
    reckonWay(player, line);
    war::setOut(player, line);
}

March ownLine(const Player& player, const Json& id)
{
    const March line = war::ownMarch(player, id);
    if (line.map != war::SEA_MAP)
        throw Refusal{"NOT_FOUND_ARMY"};
    return line;
}

void moveOn(const Player& player, March& fleet, Tile point)
{
    const Config& config = player.config();
    const std::vector<Tile> route =
        getPathByOceanId(config, areaOf(config, fleet).id, requireArea(player, point).id);
    if (route.empty())
        throw Refusal{"NOT_VAILD_POINT"};
    sail(player.world(), fleet, SHIP_STATE_MOVING, route);
}

void attack(const Player& player, March& fleet, Tile point)
{
    if (const std::optional<Refusal> obstacle = obstacleToAttack(player, point))
        throw *obstacle;
    if (seaAreaAt(player.config(), point) != &areaOf(player.config(), fleet))
        throw Refusal{"NAVY_NOT_ATTACK"};
    sail(player.world(), fleet, SHIP_STATE_BATTLEING, {fleet.target, point});
}

void command(Player& player, const Json& content)
{
    combatantIn(player, content);
    March line = ownLine(player, content["lineId"]);
    if (war::kindOf(line).way != MarchKind::Staying)
        throw Refusal{"MARCHING"};
    reckonWay(player, line);
    const std::int64_t state = content["status"].toInt();
    if (state == SHIP_STATE_RETURNING)
        war::turnHome(player.world(), line);
    else if (state == SHIP_STATE_MOVING && isFleet(line))
        moveOn(player, line, pointOf(content));
    else if (state == SHIP_STATE_BATTLEING && isFleet(line))
        attack(player, line, pointOf(content));
    else
        throw Refusal{"SHIP_NOT_MATE"};
}

template<MsgCode CODE>
void speedUp(Player& player, const Json& content)
{
    March line = ownLine(player, content["armyUid"]);
    const MarchSpeedId id(content["id"].toInt());
    const MarchSpeedRow& row =
        war::buySpeedUp(player, line, id, owned(player, player.config()[id].itemId) == 0);
    if (row.isQuickReturn())
        war::disband(player.world(), line);
    else
        war::hasten(player.world(), line, row.share);
    const Millis left = row.isQuickReturn() ? 0ms : line.ends - player.now();
    player.send(CODE, JsonWriter()
                          .member("id", line.id)
                          .member("countdown", left.count())
                          .member("status", int(line.status))
                          .member("quick", int(left == 0ms)));
}

void showStronghold(Player& player, const Json& content)
{
    combatant(player);
    const ShipNpcId id(content["stonId"].toInt());
    std::int64_t soldiers = 0;
    for (const OceanAreaRow& area : player.config().all<OceanAreaRow>())
        if (const auto place = area.defenders.find(id); place != area.defenders.end())
            soldiers += war::soldiersIn(war::marchesStayingAt(player.world(), {place->second, war::SEA_MAP}));
    player.send(MsgCode::MSG_OCEAN_POINT_PROTECT_TIME,
                JsonWriter()
                    .member("stonId", id)
                    .member("protectionTime", holdOf(player.world(), id).protection(player.now()).count())
                    .member("soldiers", soldiers));
}

// --- Arrivals ---

// One that is wrecked, or has no crew left, goes home.
void anchor(Player& player, March& fleet)
{
    if (shipOf(player).hp() > 0 && !fleet.soldiers.empty())
        war::stay(player.world(), fleet, MarchStatus(SHIP_STATE_STANDING));
    else
        war::turnHome(player.world(), fleet);
}

void tellWhoCameSecond(const Player& lord, Tile stronghold)
{
    notify(lord, CAME_SECOND, {concat("npc_ship:", holdAt(lord, stronghold).id.number())});
}

// The stronghold may have changed hands meanwhile.
void engage(Player& player, March& fleet)
{
    if (obstacleToAttack(player, fleet.target))
        tellWhoCameSecond(player, fleet.target);
    else
        assault(player, fleet);
    sail(player.world(), fleet, SHIP_STATE_BATTLE_RETURNING, {fleet.target, fleet.origin});
}

void reinforce(Player& player, March& line)
{
    if (holdAt(player, line.target).force == combatant(player).force)
        return war::stay(player.world(), line, MarchStatus(SHIP_STATE_REINFORCED));
    tellWhoCameSecond(player, line.target);
    war::turnHome(player.world(), line);
}

// What is due at the very end of the war comes to nothing.
template<auto ARRIVE>
void inWar(Player& player, March& line)
{
    if (timetableOf(player.world()).phase == SeaPhase::War)
        ARRIVE(player, line);
    else
        war::disband(player.world(), line);
}

MarchKind kindOfLine(FleetState state, MarchKind::Way way, void (*arrive)(Player&, March&) = nullptr)
{
    return {.status = MarchStatus(state),
            .way = way,
            .arrive = arrive,
            .takesSlot = false,
            .homeward = MarchStatus(SHIP_STATE_RETURNING),
            .show = show};
}

const Feature feature({
    .name = "fleets",
    .tables = {"CREATE TABLE sea_line (march INTEGER PRIMARY KEY, state INTEGER)"},
    .requests = {{MsgCode::MSG_OCEAN_WAR_GOING, deploy},
                 {MsgCode::MSG_OCEAN_WAR_UPDATE_LINE_OTHER, command},
                 {MsgCode::MSG_OCEAN_WAR_SPEED_UP, speedUp<MsgCode::MSG_OCEAN_WAR_SPEED_UP>},
                 {MsgCode::MSG_OCEAN_WAR_RETURN_SPEED_UP, speedUp<MsgCode::MSG_OCEAN_WAR_RETURN_SPEED_UP>},
                 {MsgCode::MSG_OCEAN_POINT_PROTECT_TIME, showStronghold}},
    .hooks = {kindOfLine(SHIP_STATE_TRANSFERING, MarchKind::Out, inWar<anchor>),
              kindOfLine(SHIP_STATE_MOVING, MarchKind::Out, inWar<anchor>),
              kindOfLine(SHIP_STATE_BATTLEING, MarchKind::Out, inWar<engage>),
              kindOfLine(SHIP_STATE_BATTLE_RETURNING, MarchKind::Home, inWar<anchor>),
              kindOfLine(SHIP_STATE_STANDING, MarchKind::Staying),
              kindOfLine(SHIP_STATE_REINFORCING, MarchKind::Out, inWar<reinforce>),
              kindOfLine(SHIP_STATE_REINFORCED, MarchKind::Staying),
              kindOfLine(SHIP_STATE_RETURNING, MarchKind::Home)},
});

} // namespace

std::vector<March> linesOf(const Player& player)
{
    std::vector<March> lines = war::marchesOf(player);
    std::erase_if(lines, [](const March& march) { return march.map != war::SEA_MAP; });
    std::ranges::stable_partition(lines, isFleet);
    return lines;
}

std::optional<March> fleetOf(const Player& player)
{
    const std::vector<March> lines = linesOf(player);
    return !lines.empty() && isFleet(lines.front()) ? std::optional(lines.front()) : std::nullopt;
}

std::vector<JsonWriter> describeLines(const Player& player)
{
    std::vector<JsonWriter> lines;
    for (const March& line : linesOf(player))
        lines.push_back(describe(player.world(), line));
    return lines;
}

const OceanAreaRow& areaOf(const Config& config, const March& line)
{
    const FleetState state = stateOf(line);
    if (state == SHIP_STATE_TRANSFERING || state == SHIP_STATE_REINFORCING)
        return config[SeaAreaId()];
    return *seaAreaAt(config, state == SHIP_STATE_MOVING ? line.origin : line.target);
}

double speedBonusOf(const Player& player)
{
    return propertyOf(propertiesOf(player), PROPERTYVALUE_SHIPSPEED);
}

} // namespace realm::sea
