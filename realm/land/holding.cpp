#include "realm/land/holding.hpp"

#include "data/config/constants.hpp"
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/goods.hpp"
#include "realm/land/strongholds.hpp"
#include "realm/mail/mail.hpp"
#include "realm/map/homes.hpp"
#include "realm/map/view.hpp"
#include "realm/war/battle.hpp"
#include "realm/war/orders.hpp"

#include <algorithm>

namespace realm::land {
namespace {

constexpr std::string_view GIVEN_UP = "land given up";
constexpr std::int64_t TILES = 10'000'000; // more than a map has
constexpr EventNoticeId LAND_LOST{3};

// As timers and marks know a tile.
std::int64_t subjectOf(Place place)
{
    return place.map * TILES + HOME_GRID.tile(place.tile).number();
}

// The mark for all of a map's chests follows those for its tiles.
std::int64_t chestsOf(int map)
{
    return (map + 1) * TILES - 1;
}

// --- The list ---

bool isShared(const Player& lord, std::int64_t subject)
{
    return !lord.db().has("SELECT 1 FROM unshared WHERE lord = ? AND subject = ?", lord.id(), subject);
}

bool sharesLand(const Player& lord, Tile tile)
{
    return isShared(lord, subjectOf({tile, mapOf(lord)}));
}

bool sharesChests(const Player& lord)
{
    return isShared(lord, chestsOf(mapOf(lord)));
}

LandEventType eventOn(const Cell& cell)
{
    const MapEventRow* const row = cell.event ? cell.event->row : nullptr;
    if (!row)
        return LAND_EVENT_TYPE_NONE;
    if (row->type == EVENTSKIPLAYER_LIUKOU)
        return LAND_EVENT_TYPE_ROVING;
    return row->type == EVENTSKIPLAYER_BAOPXIANG ? LAND_EVENT_TYPE_BOX : LAND_EVENT_TYPE_COACH;
}

void listLands(Player& player, const Json&)
{
    std::vector<JsonWriter> list;
    bool sharesAll = true;
    for (const Tile tile : landsOf(player, mapOf(player))) {
        const bool isShared = sharesLand(player, tile);
        sharesAll = sharesAll && isShared;
        list.push_back(entryAt(tile)
                           .member("type", int(eventOn(cellAt(player.world(), {tile, mapOf(player)}))))
                           .member("state", int(isShared)));
    }
    player.send(MsgCode::ROLE_MAP_LAND_INFO, JsonWriter()
                                                 .member("list", list)
                                                 .member("allState", int(sharesAll))
                                                 .member("boxState", int(sharesChests(player))));
}

// The lands that are named have the mark `state`, and all others the other one.
void markShares(Player& player, const Json& content)
{
    std::vector<Tile> named;
    for (const Json& entry : content["landDatas"])
        named.push_back({int(entry["x"].toInt()), int(entry["y"].toInt())});
    const bool areShared = content["state"].toInt() == 1;
    const auto keepBack = [&player](std::int64_t subject) {
        player.db().run("INSERT INTO unshared VALUES (?, ?)", player.id(), subject);
    };
    const int map = mapOf(player);
    player.db().run("DELETE FROM unshared WHERE lord = ? AND subject BETWEEN ? AND ?", player.id(),
                    map * TILES, chestsOf(map));
    for (const Tile tile : landsOf(player, map))
        if ((std::ranges::count(named, tile) > 0) != areShared)
            keepBack(subjectOf({tile, map}));
    if (content["box"].toInt() != 1)
        keepBack(chestsOf(map));
    for (const Tile tile : landsOf(player, map))
        showCell(player.world(), {tile, map});
}

// Allies see on the map which of his carriages they may load.
void tellCarriage(const Player& viewer, const Cell& cell, JsonWriter& entry)
{
    constexpr int SHARED = 0, KEPT_BACK = 1;
    if (eventOn(cell) == LAND_EVENT_TYPE_COACH && relationOf(viewer, cell.lord) == OCC_STATE_ALLIED)
        entry.member("carriageState",
                     sharesLand({viewer.world(), cell.lord}, cell.place.tile) ? SHARED : KEPT_BACK);
}

// --- Giving up ---

// The poorest that can be given up.
void suggestLand(Player& player, const Json&)
{
    std::optional<Cell> poorest;
    for (const Tile tile : landsOf(player))
        if (const Cell cell = cellAt(player.world(), {tile});
            cell.status == LAND_PLAIN && (!poorest || cell.land->landlv < poorest->land->landlv))
            poorest = cell;
    const Tile tile = poorest ? poorest->place.tile : Tile{-1, -1};
    player.send(MsgCode::RAND_LANDINFO, entryAt(tile));
}

Cell landToGiveUp(const Player& player, const Json& content)
{
    const Cell cell = cellAt(player.world(), placeNamedIn(player, content));
    if (cell.lord != player.id())
        throw Refusal{"NOT_MINE_LAND"};
    if ((cell.type != POINT_NORMAL && cell.type != POINT_STRONG_HOLD) || cell.status == LAND_PROTECTED)
        throw Refusal{"CAN_NOT_GIVE_UP"};
    return cell;
}

// Gatherers and diggers need no land of their own, and stay.
void release(const Player& player, const Cell& cell)
{
    World& world = player.world();
    if (const std::optional<Stronghold> hold = strongholdAt(world, cell.place))
        return remove(world, *hold, false);
    for (war::March& march : war::marchesStayingAt(world, cell.place))
        if (march.status == EXPED_STATE_STATIONED)
            sendAway(world, march);
    releaseLand(world, cell.place);
    notify(player, LAND_LOST,
           {concat("18@", cell.land->id.number()), concat(cell.land->landlv),
            concat(cell.place.tile.x, ':', cell.place.tile.y)});
}

void beginGivingUp(Player& player, const Json& content)
{
    Cell cell = landToGiveUp(player, content);
    if (cell.status != LAND_GIVEN_UP) {
        cell.status = LAND_GIVEN_UP;
        cell.statusEnds =
            player.now() +
            Millis(std::int64_t(constant(player.config(), ConstKey::CK_GIVEUP_LAND_TOTAL_TIME)));
        keepAndTell(player.world(), cell);
        player.setTimer(GIVEN_UP, subjectOf(cell.place), cell.statusEnds);
    }
    player.send(MsgCode::WORLD_MAP_DROP_POINT);
}

void stopGivingUp(Player& player, const Json& content)
{
    Cell cell = landToGiveUp(player, content);
    cell.status = LAND_PLAIN;
    keepAndTell(player.world(), cell);
    player.send(MsgCode::WORLD_MAP_DROP_POINT_CANCEL);
}

void giveUpAtOnce(Player& player, const Json& content)
{
    const Cell cell = landToGiveUp(player, content);
    payDiamonds(player, priceToGiveUp(player.config(), *cell.land));
    release(player, cell);
}

// The lord may have changed his mind, or lost the land, or built on it.
void whenGivenUp(Player& player, std::int64_t subject)
{
    const TileId id(subject % TILES);
    const Cell cell = cellAt(player.world(), {{HOME_GRID.x(id), HOME_GRID.y(id)}, int(subject / TILES)});
    if (cell.lord == player.id() && cell.status == LAND_GIVEN_UP)
        release(player, cell);
}

const Feature feature({
    .name = "holding land",
    .tables = {"CREATE TABLE unshared_land (lord INTEGER, x INTEGER, y INTEGER, PRIMARY KEY (lord, x, y))"
               " WITHOUT ROWID",
               "CREATE TABLE unshared_chests (lord INTEGER PRIMARY KEY)",
               "CREATE TABLE unshared (lord INTEGER, subject INTEGER, PRIMARY KEY (lord, subject))"
               " WITHOUT ROWID",
               "INSERT INTO unshared SELECT lord, x + y * 1201 FROM unshared_land",
               "INSERT INTO unshared SELECT lord, 9999999 FROM unshared_chests", "DROP TABLE unshared_land",
               "DROP TABLE unshared_chests"},
    .requests = {{MsgCode::ROLE_MAP_LAND_INFO, listLands},
                 {MsgCode::COACHTURNOFF, markShares},
                 {MsgCode::RAND_LANDINFO, suggestLand},
                 {MsgCode::WORLD_MAP_DROP_POINT, beginGivingUp},
                 {MsgCode::WORLD_MAP_DROP_POINT_CANCEL, stopGivingUp},
                 {MsgCode::GIVEUP_LANDNOW, giveUpAtOnce}},
    .timers = {{GIVEN_UP, whenGivenUp}},
    .hooks = {Site{POINT_NORMAL, tellCarriage},
              alliance::Left{[](const Player& lord, std::int64_t) { partGarrisons(lord); }}},
});

} // namespace

Place placeNamedIn(const Player& player, const Json& content)
{
    return {war::readTile(content["x"], content["y"]), mapOf(player)};
}

void checkShared(const Player& player, const Cell& cell)
{
    if (relationOf(player, cell.lord) != OCC_STATE_ALLIED)
        return;
    const Player ally(player.world(), cell.lord);
    const LandEventType event = eventOn(cell);
    if ((event == LAND_EVENT_TYPE_COACH && !sharesLand(ally, cell.place.tile)) ||
        (event == LAND_EVENT_TYPE_BOX && !sharesChests(ally)))
        throw Refusal{"LAND_NOT_SHARED"};
}

void sendAway(World& world, war::March& march)
{
    war::turnBack(world, march, {"NOT_MINE_LAND"});
}

void sendAllAway(World& world, Place place)
{
    for (war::March& march : war::marchesStayingAt(world, place))
        sendAway(world, march);
}

void partGarrisons(const Player& lord)
{
    World& world = lord.world();
    std::vector<war::March> marches = war::marchesOf(lord);
    std::vector<Tile> places = landsOf(lord);
    places.push_back(homeOf(lord));
    for (const Tile tile : places)
        std::ranges::move(war::marchesStayingAt(world, {tile}), std::back_inserter(marches));
    for (war::March& march : marches)
        if (march.status == EXPED_STATE_STATIONED &&
            war::areEnemies({world, march.lord, march.link()}, cellAt(world, march.place()).lord))
            sendAway(world, march);
}

} // namespace realm::land
