#include "realm/cross/round.hpp"

#include "data/config_row.hpp"
#include "data/map/footprints.hpp"
#include "data/map/terrain.hpp"
#include "net/activity_ids.hpp"
#include "net/codes.hpp"
#include "realm/language.hpp"
#include "realm/map/homes.hpp"
#include "realm/map/view.hpp"
#include "realm/neighbours.hpp"
#include "realm/properties.hpp"
#include "realm/tickets.hpp"
#include "realm/war/marches.hpp"
#include "rules/march_time.hpp"

namespace realm::cross {
namespace {

constexpr int CAMP_REACH = 18; // from a throne, the farthest that its lords' cities stand
constexpr int ELBOW_ROOM = 3;
constexpr int THRONE_PHASE = 1;

std::vector<Fighter> select(World& world, std::string_view which, const auto&... values)
{
    std::vector<Fighter> fighters;
    for (const DbRow& row :
         world.db().query(concat("SELECT lord, server, score, there FROM cross_lord ", which), values...))
        fighters.push_back({{world, row.integer(0), Link::Cross},
                            ServerId(row.integer(1)),
                            row.integer(2),
                            row.integer(3) != 0});
    return fighters;
}

bool hasRoomForCity(const World& world, Tile front)
{
    const auto isTakenUp = [front](const Cell& cell) {
        return cell.type != POINT_NORMAL || Area{{front}, 1}.contains(cell.place.tile);
    };
    const auto isOpen = [](Tile tile) {
        return crossTerrain().floor(tile) == FLOOR_NONE && !crossTerrain().isSea(tile);
    };
    return std::ranges::all_of(tilesOfCity(front), isOpen) &&
           std::ranges::none_of(cellsIn(world, {{front, CROSS_MAP}, ELBOW_ROOM}), isTakenUp);
}

Tile roomForCity(const World& world, Tile throne)
{
    std::vector<Tile> tiles = tilesAround(throne, CAMP_REACH);
    std::ranges::stable_sort(tiles, {}, [throne](Tile tile) { return getMarchDis(throne, tile); });
    for (const Tile tile : tiles)
        if (hasRoomForCity(world, tile))
            return tile;
    throw Refusal{"CROSS_NO_ROOM"};
}

void clearCellsOf(const Player& lord)
{
    World& world = lord.world();
    for (const Cell& cell : heldCellsIn(world, WHOLE_MAP)) {
        if (cell.lord != lord.id())
            continue;
        for (war::March& guest : war::marchesStayingAt(world, cell.place))
            war::turnHome(world, guest);
        keepAndTell(world, {.place = cell.place});
    }
}

std::optional<OccState> relation(const Player& viewer, std::int64_t holder)
{
    if (mapOf(viewer) != CROSS_MAP)
        return std::nullopt;
    const Player lord(viewer.world(), holder);
    const bool isAlly = serverOf(viewer) == serverOf(lord);
    const ServerId captors = captorsOf(lord);
    if (captors && captors == serverOf(viewer))
        return OCC_STATE_CAPTIVE;
    if (isAlly)
        return captors ? OCC_STATE_CAPTIVE_ALLYED : OCC_STATE_ALLIED;
    return OCC_STATE_HOSTILE;
}

void describeLord(const Player& lord, JsonWriter& entry)
{
    entry.member("isInCross", int(mapOf(lord) == HOME_MAP && hasLeftHome(lord)));
}

const Feature feature({
    .name = "cross lords",
    .tables =
        {"CREATE TABLE cross_lord (lord INTEGER PRIMARY KEY, round INTEGER, server INTEGER, score INTEGER,"
         " there INTEGER)"},
    .hooks = {Relation{relation}, LordOnMap{describeLord}},
    .comesFirst = 12, // over there only the server counts, and neither alliance nor captivity
});

} // namespace

const Table<ServerRow> ServerRow::TABLE("crossServer");

void ServerRow::read(ConfigRow& in)
{
    in("id", id)("shortName", shortName).text("name", name)("x", throne.x)("y", throne.y)("flag", flag);
}

std::string nameOf(const Player& reader, const ServerRow& server)
{
    const bool isOwn = server.id == ServerId(SERVER_ID);
    return inLanguageOf(reader, isOwn ? reader.world().options().serverName : server.name);
}

const ServerRow& ownServer(const Config& config)
{
    return config[ServerId(SERVER_ID)];
}

calendar::Run roundOf(const World& world)
{
    return calendar::runOf(world, ACTIVITY_ID_CROSSSERVER);
}

bool areThronesOpen(const World& world)
{
    const calendar::Run round = roundOf(world);
    return round.isOpen() && round.phase >= THRONE_PHASE;
}

std::vector<Fighter> fightersOf(World& world)
{
    return select(world, "ORDER BY score DESC, lord");
}

ServerId serverOf(const Player& lord)
{
    return ServerId(lord.db().integer("SELECT server FROM cross_lord WHERE lord = ? AND there", lord.id()));
}

bool hasLeftHome(const Player& lord)
{
    return serverOf(lord) && !isNeighbour(lord);
}

bool hasLeftRound(const Player& lord)
{
    return lord.db().has("SELECT 1 FROM cross_lord WHERE lord = ? AND round = ? AND NOT there", lord.id(),
                         roundOf(lord.world()).number);
}

void checkMayMarch(const Player& lord)
{
    if (mapOf(lord) == HOME_MAP) {
        if (hasLeftHome(lord))
            throw Refusal{"CROSS_AWAY"};
    } else if (!serverOf(lord) || conquerorOf(lord.world(), lord.config()[serverOf(lord)])) {
        throw Refusal{"CROSS_OVER"};
    }
}

void join(const Player& lord, const ServerRow& server)
{
    if (serverOf(lord))
        return;
    World& world = lord.world();
    const std::int64_t round = roundOf(world).number;
    world.db().run("INSERT OR REPLACE INTO cross_lord VALUES (?, ?, ?, 0, 1)", lord.id(), round,
                   server.id.number());
    putCity(lord.on(Link::Cross), roomForCity(world, server.throne));
    showCell(world, {homeOf(lord)});
}

void withdraw(const Player& lord)
{
    if (!serverOf(lord))
        return;
    World& world = lord.world();
    // A rally's members turn with its leader, so each march is read anew.
    for (const war::March& known : war::marchesOf(lord))
        if (std::optional<war::March> march = war::findMarch(world, known.id);
            march && march->map == CROSS_MAP)
            war::disband(world, *march);
    for (const war::March& known : war::marchesAgainst(lord))
        if (std::optional<war::March> march = war::findMarch(world, known.id);
            march && march->map == CROSS_MAP && march->against != 0)
            war::turnHome(world, *march);
    changeProperties(lord.on(Link::Game), [&lord] { clearCellsOf(lord); });
    endSiege(lord);
    world.db().run("UPDATE cross_lord SET there = 0 WHERE lord = ?", lord.id());
    showCell(world, {homeOf(lord)});
    lord.changed();
}

void addScore(const Player& lord, std::int64_t points)
{
    lord.db().run("UPDATE cross_lord SET score = score + ? WHERE lord = ? AND there = 1", points, lord.id());
}

void tellStatus(const Player& lord)
{
    const calendar::Run round = roundOf(lord.world());
    const CrossPhase status = !round.isOpen()                ? CrossPhase::Over
                              : areThronesOpen(lord.world()) ? CrossPhase::Open
                                                             : CrossPhase::ToCome;
    const Millis left = round.isOpen() ? round.phaseEnds - lord.now() : 0ms;
    const JsonWriter thrones =
        JsonWriter().member("id", 1).member("st", int(status)).member("time", left.count());
    lord.on(Link::Game)
        .send(MsgCode::CROSS_SEVER_STATUS, JsonWriter()
                                               .member("op", int(round.isOpen()))
                                               .member("list", std::vector{thrones})
                                               .member("status", int(hasLeftHome(lord))));
}

std::vector<Result> resultsOf(World& world, const calendar::Run& round)
{
    const std::vector<Fighter> fighters = select(world, "WHERE round = ?", round.number);
    std::vector<Result> results;
    for (const ServerRow& server : world.config().all<ServerRow>()) {
        Result& result = results.emplace_back(Result{&server, 0, conquerorOf(world, server)});
        for (const Fighter& fighter : fighters)
            result.score += fighter.server == server.id ? fighter.score : 0;
    }
    std::ranges::stable_sort(results, std::greater(), &Result::score);
    return results;
}

} // namespace realm::cross
