// Moving a city: onto the lord's own land, onto nobody's, after his leader, or by chance. His other land
// stays where it is, and stays his.
#include "data/map/floor.hpp"
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/alliance/captives.hpp"
#include "realm/cross/war.hpp"
#include "realm/item_use.hpp"
#include "realm/land/holding.hpp"
#include "realm/map/homes.hpp"
#include "realm/setups.hpp"
#include "realm/shops.hpp"
#include "rules/land.hpp"

#include <algorithm>

namespace realm::land {
namespace {

constexpr ItemId NORMAL_MOVE{69};
constexpr Millis FOLLOWING = 24h; // so long an alliance may follow its leader,
constexpr int SIDE = 20;          // into a square of this side,
constexpr int EVERY_RING = 1;     // from this ring on

// --- The alliance's move ---

struct AllianceMove
{
    Tile centre;
    Millis ends;
};

std::optional<AllianceMove> moveOfAlliance(const Player& player)
{
    for (const DbRow& row :
         player.db().query("SELECT x, y, ends FROM alliance_move WHERE alliance = ? AND ends > ?",
                           alliance::idOf(player), player.now().count()))
        return AllianceMove{{int(row.integer(0)), int(row.integer(1))}, Millis(row.integer(2))};
    return {};
}

void tellAllianceMove(const Player& player)
{
    if (const std::optional<AllianceMove> move = moveOfAlliance(player))
        player.send(MsgCode::ALLIANCE_MOVECITY, entryAt(move->centre)
                                                    .member("value", SIDE)
                                                    .member("huan", EVERY_RING)
                                                    .member("tm", (move->ends - player.now()).count()));
}

void openAllianceMove(World& world, std::int64_t id)
{
    const Tile centre = homeOf(alliance::leaderOf(world, id));
    world.db().run("INSERT OR REPLACE INTO alliance_move VALUES (?, ?, ?, ?)", id, centre.x, centre.y,
                   (world.now() + FOLLOWING).count());
    for (const Player& member : alliance::membersOf(world, id))
        tellAllianceMove(member);
}

void callAllianceIfLeader(const Player& player)
{
    const std::int64_t id = alliance::idOf(player);
    if (id != 0 && alliance::leaderOf(player.world(), id).id() == player.id())
        openAllianceMove(player.world(), id);
}

// --- Any move ---

enum class Ground
{
    Own,
    OwnOrFree
};

void checkSite(const Player& player, Tile front, Ground ground)
{
    if (ringOf(front) > openRims(player.world()))
        throw Refusal{"FAMILY_BIG_REMOVE_HUAN"};
    if (!isWallState(MapFloor(), front))
        throw Refusal{"MOVE_CITY_LIMIT"};
    for (const Tile tile : tilesOfCity(front)) {
        const Cell cell = cellAt(player.world(), {tile});
        const bool isHis = cell.lord == player.id();
        if (cell.type != POINT_NORMAL || !cell.land->isTaken || cell.land->wall ||
            !(isHis || (ground == Ground::OwnOrFree && cell.isFree())) || (cell.event && cell.event->boss) ||
            !war::marchesStayingAt(player.world(), cell.place).empty())
            throw Refusal{"MOVE_CITY_LIMIT"};
        if (!isHis && cell.land->highLand)
            throw Refusal{"FAMILY_BIG_REMOVE_IS_HIGH_LAND"};
    }
}

ItemId moveItemOf(const Player& player, const Json& content, int useType)
{
    const ItemRow& item = itemOfStack(player, content["itemUid"]);
    if (item.useType != useType)
        throw Refusal{"ITEM_NOT_MATCH"};
    return item.id;
}

void payForMove(const Player& player, ItemId item)
{
    if (alliance::isCaptive(player))
        throw Refusal{"CAPTIVE_CANT_MOVECITY"};
    if (mapOf(player) != HOME_MAP || cross::hasLeftHome(player))
        throw Refusal{"CROSS_AWAY"};
    war::refuseWhileMarching(player);
    take(player, {{item, 1}}, Process::ItemUsed);
    did(player, "itemUse", 1, item.number());
}

// For each of his lands that the city covers, he gets a tile of those that it leaves. Whoever is on his way
// to the city doesn't come for that land.
void moveCity(const Player& player, Tile front)
{
    World& world = player.world();
    const std::vector<Tile> left = tilesOfCity(homeOf(player)), covered = tilesOfCity(front);
    sendAllAway(world, {homeOf(player)});
    war::callOffAttacksOn(world, {homeOf(player)});
    std::size_t traded = 0;
    for (const Tile tile : covered)
        if (cellAt(world, {tile}).lord == player.id()) {
            releaseLand(world, {tile});
            ++traded;
        }
    for (const Tile tile : left)
        keepAndTell(world, Cell{.place = {tile}, .centre = tile});
    putCity(player, front);
    for (std::size_t i = 0; i < traded; ++i)
        holdLand(player, {left[i]});
    player.send(MsgCode::ROLE_ORIGIN_UPDATE, entryAt(front));
}

void moveTo(const Player& player, Tile front, ItemId item, Ground ground)
{
    payForMove(player, item);
    checkSite(player, front, ground);
    moveCity(player, front);
}

// --- The four ways ---

void moveOntoOwnLand(Player& player, const Json& content)
{
    moveTo(player, placeNamedIn(player, content).tile, NORMAL_MOVE, Ground::Own);
    callAllianceIfLeader(player);
}

void moveOntoFreeLand(Player& player, const Json& content)
{
    moveTo(player, placeNamedIn(player, content).tile, moveItemOf(player, content, ITEM_MOVECITYHIGH),
           Ground::OwnOrFree);
    callAllianceIfLeader(player);
}

void followLeader(Player& player, const Json& content)
{
    const Tile front = placeNamedIn(player, content).tile;
    const std::optional<AllianceMove> move = moveOfAlliance(player);
    if (!move)
        throw Refusal{"FAMILY_BIG_REMOVE_IS_OPEN_LEADER"};
    if (!Area{{move->centre}, reachOfMove(SIDE)}.contains(front))
        throw Refusal{"MOVE_CITY_LIMIT"};
    moveTo(player, front, NORMAL_MOVE, Ground::OwnOrFree);
}

void moveAtRandom(Player& player, const Json& content)
{
    payForMove(player, moveItemOf(player, content, RAND_PLACE_CITYMOVE));
    moveCity(player, drawRoomForCity(player.world()));
}

void setUpAllianceMove(Player& player, Words&)
{
    openAllianceMove(player.world(), alliance::require(player).id);
}

void forgetMove(World& world, std::int64_t id)
{
    world.db().run("DELETE FROM alliance_move WHERE alliance = ?", id);
}

const Feature feature({
    .name = "moving",
    .tables =
        {"CREATE TABLE alliance_move (alliance INTEGER PRIMARY KEY, x INTEGER, y INTEGER, ends INTEGER)"},
    .requests = {{MsgCode::WORLD_MAP_MOVE_CITY, moveOntoOwnLand},
                 {MsgCode::MSG_CITYMOVE_HIGH, moveOntoFreeLand},
                 {MsgCode::ALLIANCE_PEOPLEMOVE, followLeader},
                 {MsgCode::RAND_PLACE_MOVECITY, moveAtRandom}},
    .hooks = {Shop{CITY_MOVESHOP},
              alliance::Joined{[](const Player& player, std::int64_t) { tellAllianceMove(player); }},
              alliance::Dissolved{forgetMove},
              Setup{"alliance-move", "", "the alliance may move to its leader's city", setUpAllianceMove}},
    .tell = [](Player& player) { tellAllianceMove(player); },
});

} // namespace
} // namespace realm::land
