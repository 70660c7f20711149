#include "data/map/floor.hpp"

#include "data/map/footprints.hpp"

int MapFloor::at(Tile tile) const
{
    if (!terrain_->grid().contains(tile.x, tile.y))
        return FLOOR_NONE;
    for (const auto* const layer : {&changed_, &opened_})
        if (const auto found = layer->find(terrain_->grid().tile(tile)); found != layer->end())
            return found->second;
    const int wall = wallAt(tile);
    return wall != FLOOR_NONE ? wall : terrain_->floor(tile);
}

// Water and mountains are the gaps of a wall.
int MapFloor::wallAt(Tile tile) const
{
    if (wallRim(tile) <= openRims_ || terrain_->isSea(tile) || terrain_->river(tile) != 0)
        return FLOOR_NONE;
    const int floor = terrain_->floor(tile);
    if (floor == FLOOR_UNDER || (floor >= FLOOR_FIRST_MOUNTAIN && floor <= FLOOR_LAST_MASSIF))
        return FLOOR_NONE;
    const int middle = terrain_->grid().width() / 2;
    return std::abs(tile.x - middle) >= std::abs(tile.y - middle) ? FLOOR_WALL_ALONG_Y : FLOOR_WALL_ALONG_X;
}

void MapFloor::set(Tile tile, int floor)
{
    changed_[terrain_->grid().tile(tile)] = floor;
}

void MapFloor::reset(Tile tile)
{
    changed_.erase(terrain_->grid().tile(tile));
}

void MapFloor::openRoad(Tile from, Tile to)
{
    if (from == to || (from.x != to.x && from.y != to.y))
        return;
    const Tile step{std::clamp(to.x - from.x, -1, 1), std::clamp(to.y - from.y, -1, 1)};
    const auto next = [step](Tile tile) { return Tile{tile.x + step.x, tile.y + step.y}; };
    for (Tile tile = next(from); tile != to; tile = next(tile))
        if (const auto connected = getConnectedRoadByGird(terrain_->floor(tile));
            connected && isRoad(at(tile)))
            opened_[terrain_->grid().tile(tile)] = *connected;
}

std::optional<int> getConnectedRoadByGird(int floor)
{
    constexpr int GROUP = 5;
    constexpr int CONNECTED[]{241, 242, 243, 244, 246, 250, 255};
    if (isPlainRoad(floor))
        return CONNECTED[(floor - FLOOR_FIRST_ROAD) / GROUP];
    return isRoad(floor) ? std::optional(floor) : std::nullopt;
}

bool isWallState(const MapFloor& floor, Tile tile)
{
    constexpr int CLEARANCE = 5;
    const auto isClear = [&floor](Tile at) {
        return at.x > 0 && at.y > 0 && floor.terrain().grid().contains(at.x, at.y) &&
               !isPlainRoad(floor.at(at));
    };
    return isClear(tile) && std::ranges::all_of(tilesAround(tile, CLEARANCE), isClear);
}
