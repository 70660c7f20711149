/*
 * Goes through the tiles near the camera and makes, updates or removes a MapObj for them. follow()
 * compares this frame's window with the last one: tiles that left lose their object, tiles that
 * came in go to update(), and after refresh() the whole window does. A spent budget or a timer
 * that runs out ends in refresh() too, so the next follow() takes up what is left.
 */
#include "world/objects/cell_objects.hpp"

#include "data/map/floor.hpp"
#include "model/session.hpp"

namespace {

constexpr Reach REACH{.sides = 640, .above = 400, .below = 640}; // of the throne, which is the largest
constexpr int MADE_IN_A_FRAME = 32;

bool canTwinkle(PointType type)
{
    return type == POINT_CITY || type == POINT_FORT || type == POINT_THRONE || type == POINT_UNIONCITY ||
           type == POINT_STRONG_HOLD || type == POINT_STORY_UNIONCITY || type == POINT_HERO_TASK_SET;
}

// The road whose arm reaches from `road` to a neighbour.
std::optional<int> forkTowards(Tile road, Tile post)
{
    constexpr std::pair<Tile, FloorId> FORKS[]{{{-1, 0}, TILED_ROAD_LEFT},
                                               {{1, 0}, TILED_ROAD_RIGHT},
                                               {{0, -1}, TILED_ROAD_BOTTOM},
                                               {{0, 1}, TILED_ROAD_TOP}};
    for (const auto& [step, fork] : FORKS)
        if (post == Tile{road.x + step.x, road.y + step.y})
            return getConnectedRoadByGird(fork);
    return {};
}

} // namespace

CellObjects::CellObjects(WorldLand& land, const TilePlaces& places, MapState& state)
    : land_(land), places_(places), state_(state), scenery_(land, places, state)
{}

void CellObjects::follow()
{
    const TileWindow before = std::exchange(window_, TileWindow(places_, land_.seen(), REACH));
    // Cleared before the tiles are gone through, since update() calls refresh() when the budget
    // runs out, and that request has to last until the next frame.
    const bool stale = std::exchange(stale_, false);
    budget_ = MADE_IN_A_FRAME;
    if (before != window_)
        std::erase_if(cellMoudels_, [this](const auto& entry) {
            return !window_.contains(converCoordbyId(places_.grid, entry.first));
        });
    if (stale || before != window_)
        window_.forEach([&](Tile tile) {
            // What the map opens with, and what comes by scrolling, has been there all along.
            if (const bool known = before.contains(tile); stale || !known)
                update(tile, known && filled_);
        });
    // Set after the loop, so that the objects made in this frame do not fade. It waits for a frame
    // that leaves nothing over, and then stays set.
    filled_ = filled_ || (!cellMoudels_.empty() && !stale_);
    scenery_.follow();
    if (stale)
        scenery_.refresh();
}

void CellObjects::update(Tile tile, bool fades)
{
    if (!places_.grid.contains(tile.x, tile.y))
        return;
    const TileId id = places_.grid.tile(tile);
    const MapCellData* const cell = getMapCellData(state_, tile);
    CellLook look = cell ? describeCell(session(), state_, *cell) : CellLook();
    // No cell gives a default look, which is empty, so below this test `cell` is not null.
    if (look.empty()) {
        cellMoudels_.erase(id);
        return;
    }
    const bool isNew = !cellMoudels_.contains(id);
    // Asked before operator[] below, which would insert an entry without an object. The 33rd new
    // object of a frame is put off; those that exist are updated whatever the budget.
    if (isNew && --budget_ < 0)
        return refresh();
    Shown& shown = cellMoudels_[id];
    if (isNew) {
        shown.object =
            std::make_unique<MapObj>(land_, tile, places_.convertToScreenCoord(tile), [this] { refresh(); });
        shown.object->showTwinkleAni(twinkling_ == tile);
    }
    shown.object->show(std::move(look));
    if (isNew && fades)
        shown.object->fadeIn();
    // The old road is closed first. Otherwise its floor.reset() would run after the new
    // floor.set() and undo it on the same tile.
    shown.road.reset();
    shown.road = chanageRoad(*cell);
}

Scoped CellObjects::chanageRoad(const MapCellData& cell)
{
    const auto fork =
        cell.pointType == POINT_POST && cell.postPos ? forkTowards(*cell.postPos, cell.crood) : std::nullopt;
    if (!fork)
        return {};
    MapFloor& floor = state_.get<MapFloor>();
    floor.set(*cell.postPos, *fork);
    return Scoped([&floor, road = *cell.postPos] { floor.reset(road); });
}

MapObj* CellObjects::find(std::optional<Tile> tile) const
{
    const auto found = tile ? cellMoudels_.find(places_.grid.tile(*tile)) : cellMoudels_.end();
    return found == cellMoudels_.end() ? nullptr : found->second.object.get();
}

Node* CellObjects::objectAt(Tile tile) const
{
    const MapObj* const object = find(tile);
    return object ? &object->node() : nullptr;
}

void CellObjects::buildingClickAni(std::optional<Tile> tile)
{
    if (MapObj* const former = find(twinkling_))
        former->showTwinkleAni(false);
    const MapCellData* const cell = tile ? getMapCellData(state_, *tile) : nullptr;
    twinkling_ = cell && canTwinkle(cell->pointType) ? tile : std::nullopt;
    // A tile outside the window has no object to start; update() reads twinkling_ when it makes
    // one.
    if (MapObj* const object = find(twinkling_))
        object->showTwinkleAni(true);
}
