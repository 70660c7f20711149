// The forts and thrones of the cross-server map. Who beats their defenders wears down their walls. A fort
// then serves his whole server; a server whose throne has fallen is out of the round.
#include "data/map/forts.hpp"
#include "net/codes.hpp"
#include "realm/alliance/captives.hpp"
#include "realm/cross/round.hpp"
#include "realm/map/view.hpp"
#include "realm/neighbours.hpp"
#include "realm/setups.hpp"
#include "realm/war/battle.hpp"

namespace realm::cross {
namespace {

using war::March;

constexpr std::int64_t THRONE_WALLS = 3000, THRONE_GUARDS = 2400, GUARDS_IN_A_WAVE = 600;
constexpr int THRONE_TIER = 5, FORT_TIER = 4;
constexpr std::int64_t POINTS_FOR_A_FORT = 300, POINTS_FOR_A_THRONE = 1500, POINTS_FOR_A_LAND_LEVEL = 10;
constexpr std::int64_t KILLS_FOR_A_POINT = 20;

// A fort or a throne. The holder of a throne is the server that has conquered it.
struct Walls
{
    Tile tile;
    ServerId holder{};
    std::int64_t damage = 0;
};

Walls wallsAt(const World& world, Tile tile)
{
    for (const DbRow& row :
         world.db().query("SELECT holder, damage FROM cross_site WHERE x = ? AND y = ?", tile.x, tile.y))
        return {tile, ServerId(row.integer(0)), row.integer(1)};
    return {tile};
}

void keepAndTell(World& world, const Walls& walls)
{
    world.db().run("INSERT OR REPLACE INTO cross_site VALUES (?, ?, ?, ?)", walls.tile.x, walls.tile.y,
                   walls.holder.number(), walls.damage);
    showCell(world, {walls.tile, CROSS_MAP});
}

// True if these were their last stones.
bool breach(const Player& leader, std::span<March> attackers, std::int64_t whole)
{
    World& world = leader.world();
    const Cell cell = cellAt(world, attackers.front().place());
    war::BattleReport result = war::battle(world, attackers, war::defendersAt(leader, cell), FightKind::Fort);
    if (result.attackersWon) {
        Walls walls = wallsAt(world, cell.centre);
        result.worn = std::min(whole - walls.damage, war::blowsOf(world.config(), attackers));
        walls.damage += result.worn;
        result.taken = walls.damage == whole;
        if (!result.taken)
            keepAndTell(world, walls);
    }
    war::conclude(world, result);
    return result.taken;
}

void shareScore(World& world, std::span<const March> marches, std::int64_t points)
{
    for (const March& march : marches)
        addScore({world, march.lord}, points / std::ssize(marches));
}

// --- Forts ---

const FortRow& fortOn(const World& world, Tile centre)
{
    return *GFortData(world.config(), fortAt(centre.x, centre.y));
}

bool holdsFort(const Player& lord, const Cell& cell)
{
    return serverOf(lord) && wallsAt(lord.world(), cell.centre).holder == serverOf(lord);
}

void writeFortHolder(const Player& viewer, const Walls& walls, JsonWriter& entry)
{
    entry.member("type", int(walls.holder ? FORT_OCCUPIED : FORT_NORMAL));
    if (const ServerRow* const holder = viewer.config().find(walls.holder))
        entry.member("name", nameOf(viewer, *holder))
            .member("shorName", holder->shortName)
            .member("mine", int(holder->id == serverOf(viewer)))
            .member("familyFlag", holder->flag);
}

void tellFort(const Player& viewer, const Cell& cell, JsonWriter& entry)
{
    const FortRow& row = fortOn(viewer.world(), cell.centre);
    const Walls walls = wallsAt(viewer.world(), cell.centre);
    writeFortHolder(viewer, walls, entry);
    entry.member("defense", row.defense - walls.damage).member("srcDefense", row.defense);
    entry.member("npc", row.npc).member("srcNpc", row.npc).member("firstOccupy", 1);
}

std::int64_t checkFort(const Player& attacker, const Cell& cell)
{
    if (holdsFort(attacker, cell))
        throw Refusal{"CROSS_OURS"};
    if (alliance::isCaptive(attacker))
        throw Refusal{"CAPTINEING"};
    return 0;
}

war::Party guardsOfFort(World& world, const Cell& cell)
{
    const FortRow& row = fortOn(world, cell.centre);
    return war::wildParty(concat("npc_fort_cross:", row.id.number()), cell.centre, FORT_TIER,
                          GUARDS_IN_A_WAVE * row.npc);
}

void handFortTo(World& world, Tile fort, ServerId holder)
{
    keepAndTell(world, {fort, holder});
    for (const Fighter& fighter : fightersOf(world))
        if (fighter.isThere)
            tellBonus(fighter.lord);
}

void stormFort(const Player& leader, std::span<March> attackers)
{
    World& world = leader.world();
    const Tile fort = attackers.front().target;
    if (!breach(leader, attackers, fortOn(world, fort).defense))
        return;
    shareScore(world, attackers, POINTS_FOR_A_FORT);
    handFortTo(world, fort, serverOf(leader));
}

// --- Thrones ---

const ServerRow& serverAround(const World& world, Tile throne)
{
    return *std::ranges::find(world.config().all<ServerRow>(), throne, &ServerRow::throne);
}

const ServerRow& masterOf(const World& world, Tile throne)
{
    const ServerRow& server = serverAround(world, throne);
    const ServerRow* const conqueror = conquerorOf(world, server);
    return conqueror ? *conqueror : server;
}

bool holdsThrone(const Player& lord, const Cell& cell)
{
    return masterOf(lord.world(), cell.centre).id == serverOf(lord);
}

void tellThrone(const Player& viewer, const Cell& cell, JsonWriter& entry)
{
    const World& world = viewer.world();
    const ServerRow &server = serverAround(world, cell.centre), &master = masterOf(world, cell.centre);
    entry.member("name", concat('[', server.shortName, ']', nameOf(viewer, server)));
    entry.member("familyFlag", master.flag);
    entry.member("cityDefense", THRONE_WALLS - wallsAt(world, cell.centre).damage)
        .member("cityMaxDefense", THRONE_WALLS);
    if (master.throne != cell.centre)
        entry.member("cityMasterName", nameOf(viewer, master)).member("masterCamp", master.shortName);
}

OccState stateOfThrone(const Player& viewer, const Cell& cell)
{
    return holdsThrone(viewer, cell) ? OCC_STATE_ALLIED : OCC_STATE_HOSTILE;
}

std::int64_t checkThrone(const Player& attacker, const Cell& cell)
{
    if (holdsThrone(attacker, cell))
        throw Refusal{"CROSS_OURS"};
    if (!areThronesOpen(attacker.world()))
        throw Refusal{"CROSS_THRONES_SHUT"};
    if (wallsAt(attacker.world(), cell.centre).holder)
        throw Refusal{"CROSS_THRONE_FALLEN"};
    if (alliance::isCaptive(attacker))
        throw Refusal{"CAPTINEING"};
    return 0;
}

war::Party guardsOfThrone(World& world, const Cell& cell)
{
    return war::wildParty(concat("npc_throne:", serverAround(world, cell.centre).id.number()), cell.centre,
                          THRONE_TIER, THRONE_GUARDS);
}

// A rally's members turn with its leader, so each march is read anew.
void callHome(const Player& lord)
{
    for (const March& known : war::marchesOf(lord))
        if (std::optional<March> march = war::findMarch(lord.world(), known.id);
            march && march->map == CROSS_MAP && war::kindOf(*march).way != war::MarchKind::Home)
            war::turnHome(lord.world(), *march);
}

// Its people stay until they have read of it, and leave by themselves.
void leaveWar(const Player& fallen)
{
    if (isNeighbour(fallen))
        withdraw(fallen);
    else
        callHome(fallen);
}

void conquer(World& world, const ServerRow& victor, const ServerRow& fallen)
{
    keepAndTell(world, {fallen.throne, victor.id, THRONE_WALLS});
    for (const FortRow& fort : world.config().all<CrossFortRow>())
        if (wallsAt(world, {fort.x, fort.y}).holder == fallen.id)
            handFortTo(world, {fort.x, fort.y}, ServerId());
    for (const Fighter& fighter : fightersOf(world)) {
        if (!fighter.isThere)
            continue;
        if (fighter.server == victor.id || fighter.server == fallen.id)
            tellConquest(fighter.lord, victor, fallen);
        if (fighter.server == fallen.id)
            leaveWar(fighter.lord);
        else if (captorsOf(fighter.lord) == fallen.id)
            liberate(fighter.lord);
    }
}

void stormThrone(const Player& leader, std::span<March> attackers)
{
    World& world = leader.world();
    if (!breach(leader, attackers, THRONE_WALLS))
        return;
    shareScore(world, attackers, POINTS_FOR_A_THRONE);
    conquer(world, world.config()[serverOf(leader)], serverAround(world, attackers.front().target));
}

// --- Points for battles and land ---

void scoreBattle(World& world, const war::BattleReport& battle)
{
    if (battle.place.map != CROSS_MAP)
        return;
    for (const std::vector<war::Member>* const side : {&battle.attackers, &battle.defenders})
        for (const war::Member& member : *side)
            addScore({world, member.party.lord}, member.outcome.kills() / KILLS_FOR_A_POINT);
    if (battle.ground == FightKind::Land && battle.attackersWon)
        addScore({world, battle.attackers.front().party.lord},
                 POINTS_FOR_A_LAND_LEVEL * cellAt(world, battle.place).land->landlv);
}

// --- Set-up ---

void setUpBreach(Player& player, Words& words)
{
    keepAndTell(player.world(), {words.row<ServerRow>(player.config()).throne, ServerId(), THRONE_WALLS - 1});
}

void setUpFall(Player& player, Words& words)
{
    const ServerRow& fallen = words.row<ServerRow>(player.config());
    conquer(player.world(), words.row<ServerRow>(player.config()), fallen);
}

void setUpFort(Player& player, Words& words)
{
    const FortRow& fort = words.row<CrossFortRow>(player.config());
    handFortTo(player.world(), {fort.x, fort.y}, words.row<ServerRow>(player.config()).id);
}

const Feature feature({
    .name = "cross sites",
    .tables =
        {"CREATE TABLE cross_site (x INTEGER, y INTEGER, holder INTEGER, damage INTEGER, PRIMARY KEY (x, y))"
         " WITHOUT ROWID"},
    .hooks = {Site{POINT_FORT, tellFort, CROSS_MAP}, Site{POINT_THRONE, tellThrone, CROSS_MAP, stateOfThrone},
              war::Target{POINT_FORT, FightKind::Fort, checkFort, guardsOfFort, nullptr, stormFort, holdsFort,
                          CROSS_MAP},
              war::Target{POINT_THRONE, FightKind::Fort, checkThrone, guardsOfThrone, nullptr, stormThrone,
                          holdsThrone, CROSS_MAP},
              war::HearsOfWar{.battle = scoreBattle},
              Setup{"cross-breach", "SERVER", "its throne has one stone left", setUpBreach},
              Setup{"cross-fall", "SERVER VICTOR", "its throne falls", setUpFall},
              Setup{"cross-fort", "ID SERVER", "hands over a fort of the cross-server map", setUpFort}},
});

} // namespace

const ServerRow* conquerorOf(const World& world, const ServerRow& server)
{
    return world.config().find(wallsAt(world, server.throne).holder);
}

void tellConquest(const Player& lord, const ServerRow& victor, const ServerRow& fallen)
{
    lord.on(Link::Game)
        .send(MsgCode::CROSS_THRONE_OCCUPY, JsonWriter()
                                                .member("mstShortName", victor.shortName)
                                                .member("mstName", nameOf(lord, victor))
                                                .member("shortName", fallen.shortName)
                                                .member("name", nameOf(lord, fallen))
                                                .member("win", int(serverOf(lord) == victor.id)));
}

void clearSites(const World& world)
{
    world.db().run("DELETE FROM cross_site");
}

Properties bonusOf(const Player& lord)
{
    Properties bonus;
    const ServerId own = serverOf(lord);
    for (const FortRow& fort : lord.config().all<CrossFortRow>())
        if (own && wallsAt(lord.world(), {fort.x, fort.y}).holder == own)
            addTo(bonus, fort.ext);
    return bonus;
}

void tellBonus(const Player& lord)
{
    std::vector<JsonWriter> list;
    for (const auto& [name, value] : bonusOf(lord))
        list.push_back(JsonWriter().member("name", name).member("value", value));
    lord.send(MsgCode::ROLE_PROPERTY_UPDATE_SERVER, JsonWriter().member("list", list));
}

void tellOverview(const Player& viewer)
{
    World& world = viewer.world();
    std::vector<std::vector<int>> own, allied;
    for (const Cell& cell : heldCellsIn(world, WHOLE_MAP))
        if (const OccState state = relationOf(viewer, cell.lord); state != OCC_STATE_HOSTILE)
            (state == OCC_STATE_OWN ? own : allied).push_back({cell.place.tile.x, cell.place.tile.y});
    viewer.send(MsgCode::WORLD_FORTRESS_INIT, JsonWriter().member("point", own).member("mpoint", allied));

    std::vector<JsonWriter> forts;
    for (const FortRow& fort : world.config().all<CrossFortRow>())
        writeFortHolder(viewer, wallsAt(world, {fort.x, fort.y}),
                        forts.emplace_back(entryAt({fort.x, fort.y})));
    viewer.send(MsgCode::WORLD_FORTRESS_FAMILY_INIT, JsonWriter().member("list", forts)); // opens the chart
}

} // namespace realm::cross
