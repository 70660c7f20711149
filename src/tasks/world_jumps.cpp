// The ways of tasks on the world map: a fitting tile is found, here or by the server, and its menu opens.
#include "data/config/map.hpp"
#include "data/map/floor.hpp"
#include "data/map/forts.hpp"
#include "data/map/marches.hpp"
#include "data/player/alliance.hpp"
#include "data/player/hero_tasks.hpp"
#include "game/cell_actions.hpp"
#include "game/open/tasks.hpp"
#include "game/open/world.hpp"
#include "kit/ask.hpp"
#include "kit/map_geometry.hpp"
#include "kit/wait.hpp"
#include "model/map.hpp"
#include "net/crood_types.hpp"
#include "net/msg/world.hpp"
#include "rules/march_time.hpp"
#include "tasks/jumps.hpp"
#include "world/map_feature.hpp"
#include "world/world_view.hpp"

#include <algorithm>

namespace tasks {
namespace {

constexpr Seconds GLIDE(0.25), PAUSE(1);
constexpr int LAND_REACH = 3, DIG_REACH = 5;

struct Approach
{
    Tile tile;
    std::optional<CellButton> button{}; // for the hand
    bool waits = true;                  // no touch comes between
};

class Approaches : public MapFeature
{
public:
    explicit Approaches(WorldMapView& view) : MapFeature(view)
    {
        on<Approach>([this](const Approach& approach) { begin(approach); });
        onOtherChoice([this] { end(); });
    }

private:
    void begin(const Approach& approach)
    {
        end();
        world().lookMapAt(approach.tile, GLIDE);
        world().showPositionMark(approach.tile);
        // By the clock, so that a glide which is cut short doesn't leave the player waiting.
        wait_ = approach.waits ? showWait(Wait::Guide) : Scoped();
        pause_ = after(GLIDE + PAUSE, [this, approach] { select(approach); });
    }

    void select(const Approach& approach)
    {
        wait_.reset();
        session().signals.raise(CellButtonWanted{approach.tile, approach.button});
    }

    void end()
    {
        wait_.reset();
        pause_.stop();
    }

    Scoped wait_;
    Started pause_;
};
const OnMap<Approaches> approaches(ON_WORLD_MAP);

void approach(const Approach& where)
{
    session().signals.raise(where);
}

// --- What the client finds ---

// Of equals, the first.
std::optional<Tile> nearest(const std::vector<Tile>& tiles)
{
    if (tiles.empty())
        return {};
    return std::ranges::min(tiles, {}, [](Tile tile) { return getMarchDis(majorCityCrood(), tile); });
}

std::optional<Tile> nearestAround(int reach, const std::function<bool(Tile)>& fits)
{
    const Tile home = majorCityCrood();
    std::vector<Tile> tiles;
    for (int y = home.y - reach; y <= home.y + reach; ++y)
        for (int x = home.x - reach; x <= home.x + reach; ++x)
            if (gameMap().grid.contains(x, y) && fits({x, y}))
                tiles.push_back({x, y});
    return nearest(tiles);
}

const LandRow& landAt(Tile tile)
{
    return getMapConfigData(session().config, gameMap().get<MapFloor>(), tile);
}

// Of the wanted level, or where all of that is taken, of any.
void goToLand(const Goal& goal)
{
    const auto freeLevel = [](Tile tile) {
        const LandRow& land = landAt(tile);
        return getMapCellData(gameMap(), tile) || !land.isTaken ? 0 : land.landlv;
    };
    std::optional<Tile> land = nearestAround(
        LAND_REACH, [&, level = goal.number(0, 1)](Tile tile) { return freeLevel(tile) == level; });
    if (!land)
        land = nearestAround(LAND_REACH, [&](Tile tile) { return freeLevel(tile) > 0; });
    if (land)
        approach({*land, CellButton::Battle});
}

void goToDig(const Goal&)
{
    const HeroTroopLineData* const troop = playerHeroTroopData(gameMap(), session().user.lord.uid);
    if (troop && troop->status == HERO_TROOP_ACTION_ARCHAEOLOGY) {
        pWorldMap()->lookMapAt(troop->tag, GLIDE);
        return pWorldMap()->showPositionMark(troop->tag);
    }
    const auto isOpen = [](Tile tile) {
        const MapCellData* const cell = getMapCellData(gameMap(), tile);
        const bool isFree = !cell || (cell->pointType == POINT_NORMAL && !cell->bHaveEvent() &&
                                      getOccState(gameMap(), *cell) != OCC_STATE_HOSTILE);
        return isFree && !landAt(tile).kaoguItems.empty();
    };
    if (const std::optional<Tile> spot = nearestAround(DIG_REACH, isOpen))
        approach({*spot, CellButton::PveArchaeology, false});
}

std::optional<Tile> nearestCityState(int fromRing)
{
    std::vector<Tile> centres;
    for (const auto& [id, cell] : gameMap().get<CellsPart>().mapCellDatas)
        if (cell.pointType == POINT_UNIONCITY && !cell.centerPos && ringOf(cell.crood) >= fromRing)
            centres.push_back(cell.crood);
    return nearest(centres);
}

void approachOrSearch(std::optional<Tile> tile, bool waits)
{
    if (tile)
        approach({.tile = *tile, .waits = waits});
    else
        openSearch(EVENTSKIPLAYER_CHENGBANG);
}

void goToTakeHeroTask(const Goal&)
{
    const auto& task = session().user.get<HeroTasksPart>().curPveTaskData;
    const int ring = session().user.get<AlliancePart>().allianceMoveData.huan;
    approachOrSearch(task ? task->cityState : ring > 0 ? nearestCityState(ring) : std::nullopt, false);
}

void goToFinishHeroTask(const Goal&)
{
    const auto& task = session().user.get<HeroTasksPart>().curPveTaskData;
    approachOrSearch(task ? task->place : nearestCityState(0), true);
}

void goToNearestFort()
{
    std::vector<Tile> forts;
    for (const auto& [id, fort] : gameMap().get<FortsPart>().fortDatas)
        forts.push_back(getCoordByFortId(id));
    if (const std::optional<Tile> fort = nearest(forts))
        approach({*fort});
    else
        openFortWorld();
}

// --- What the server finds ---

void locate(CroodType type, int param, std::string_view kind, std::optional<CellButton> button,
            const std::function<void(const Content&)>& otherwise = {})
{
    askInScene(msg::getCrood(type, param, kind), [button, otherwise](const Content& reply) {
        if (reply["state"].toInt() == CROOD_FOUND)
            approach({readTile(reply), button});
        else if (otherwise)
            otherwise(reply);
    });
}

void goToFoe(const Goal& goal)
{
    locate(CROOD_PLAYER, 0, goal.kind, CellButton::Battle);
}

void goToEvent(CroodType type, int kind, const Goal& goal)
{
    // The server says what to search for instead.
    locate(type, kind, goal.kind, CellButton::Eexplore, [kind](const Content& reply) {
        const int sought = int(reply["param"].toInt(kind));
        openSearch(sought == 0 ? EVENTSKIPLAYER_LIANGSHI : sought);
    });
}

// "event:1" is any carriage, 2 bandits, 3 a chest.
void goToKindOfEvent(const Goal& goal)
{
    constexpr int KINDS[]{0, EVENTSKIPLAYER_LIUKOU, EVENTSKIPLAYER_BAOPXIANG};
    if (const std::int64_t number = goal.number(0, 0); number >= 1 && number <= std::ssize(KINDS))
        goToEvent(CROOD_EVENT, KINDS[number - 1], goal);
}

void goToOwnFort(const Goal&)
{
    locate(CROOD_OWN_FORT, 0, "recruit_miracle_soldier", {}, [](const Content&) { goToNearestFort(); });
}

constexpr Jump JUMPS[]{
    {"capLand", goToLand},
    {"pillage", goToFoe},
    {"pvpCenterVic", goToFoe},
    {"pvpKillNum", goToFoe},
    {"spyPlayer", [](const Goal& goal) { locate(CROOD_PLAYER, 0, goal.kind, CellButton::Spy); }},
    {"explore", [](const Goal& goal) { goToEvent(CROOD_ANY_EVENT, 0, goal); }},
    {"event", goToKindOfEvent},
    {"carriageCollect", [](const Goal& goal) { goToEvent(CROOD_EVENT, goal.carriageKind(), goal); }},
    {"dig", goToDig},
    {"getPveTask", goToTakeHeroTask},
    {"completePveTask", goToFinishHeroTask},
    {.kind = "occupy_fort", .go = [](const Goal&) { goToNearestFort(); }, .toFort = true},
    {.kind = "recruit_miracle_soldier", .go = goToOwnFort, .toFort = true},
    {.kind = "join_one_hero_exper", .go = goToOwnFort, .toFort = true},
};

} // namespace

std::span<const Jump> worldJumps()
{
    return JUMPS;
}

} // namespace tasks
