/*
 * Keeps a sprite in the unit layer for the tiles in view where the terrain itself stands up.
 * pictureOn turns a tile's floor and cell into a picture name, and an empty name means that
 * nothing stands there. show compares that name with what standing_ remembers and touches the
 * sprite only when they differ. follow deals with tiles that enter or leave the window, refresh
 * asks again about those already in it. A changed cell without a refresh shows only once its tile
 * comes into view anew.
 */
#include "world/land/scenery.hpp"

#include "data/map/cells.hpp"
#include "data/map/floor.hpp"
#include "data/map/footprints.hpp"
#include "engine/base/text.hpp"
#include "engine/draw/sprite.hpp"
#include "world/land/world_land.hpp"

namespace {

constexpr Reach REACH{.sides = 340, .above = 90, .below = 460};
constexpr int LOOK = 100; // the purpose of the dice

// A floor finds its entry by its distance from FLOOR_FIRST_WOOD, so the table must keep the order
// of those floors and reach as far as FLOOR_LAST_MASSIF.
struct Growth
{
    std::string_view picture; // none: it lies flat
    int looks = 3;
};
// From FLOOR_FIRST_WOOD on.
constexpr Growth GROWTHS[]{{"wood-leaf"},
                           {"wood-pine"},
                           {"wood-snow"},
                           {"wood-palm"},
                           {},
                           {},
                           {"hill", 4},
                           {"hill-snow", 4},
                           {"dune", 4},
                           {"mountain"},
                           {"mountain-snow"},
                           {"mountain-dry"},
                           {"massif"},
                           {"massif-snow"},
                           {"massif-dry"}};

bool isMassif(int floor)
{
    return floor >= FLOOR_FIRST_MASSIF && floor <= FLOOR_LAST_MASSIF;
}

std::string growthOn(Tile tile, int floor)
{
    const Growth& growth = GROWTHS[floor - FLOOR_FIRST_WOOD];
    return growth.picture.empty()
               ? ""
               : concat("map/", growth.picture, '-', 1 + tileDice(tile, LOOK, growth.looks));
}

std::string plotOn(Tile tile, int floor)
{
    constexpr std::string_view KINDS[]{"food", "wood", "stone", "gold"};
    constexpr int LEVELS = 10;
    // Each kind takes ten floors in a row, one for each level. The 17th after the first plot is
    // kind 1, wood, at level 8; levels 1 to 4, 5 to 7 and 8 to 10 share a size, so it becomes
    // map/wood-3 with look 1 or 2.
    const int level = (floor - FLOOR_FIRST_PLOT) % LEVELS + 1;
    return concat("map/", KINDS[(floor - FLOOR_FIRST_PLOT) / LEVELS], '-', 1 + (level > 4) + (level > 7), '-',
                  1 + tileDice(tile, LOOK, 2));
}

std::string wallOn(Tile tile, int floor)
{
    // One step along either axis changes x + y by one, so every fifth tile of a straight wall
    // carries a tower: 155 + 752 = 907 leaves 2.
    constexpr int TOWER_STEP = 5;
    return concat("map/wall-", floor == FLOOR_WALL_ALONG_Y ? 'y' : 'x',
                  (tile.x + tile.y) % TOWER_STEP == 2 ? "-tower" : "");
}

bool isBuiltOn(const MapState& state, Tile tile)
{
    const MapCellData* const cell = getMapCellData(state, tile);
    return cell && (cell->pointType != POINT_NORMAL || cell->bHaveEvent() || cell->bHaveBoss());
}

// Trees and hills there would hide its gate.
bool isBeforeBuilding(const MapState& state, Tile tile)
{
    return std::ranges::any_of(getUnionCityNearCrood(tile), [&state](Tile behind) {
        const MapCellData* const cell = getMapCellData(state, behind);
        return cell && cell->pointType != POINT_NORMAL;
    });
}

std::string pictureOn(const MapState& state, Tile tile)
{
    const MapFloor& floors = state.get<MapFloor>();
    const int floor = floors.at(tile);
    if (floor == FLOOR_NONE || isBuiltOn(state, tile))
        return "";
    if (isRoad(floor)) {
        // A road has a picture here only where it crosses a river. A road on the next tile along y
        // decides the direction, otherwise the bridge runs along x.
        const bool alongY = isRoad(floors.terrain().floor({tile.x, tile.y + 1}));
        return floors.terrain().river(tile) == 0 ? "" : alongY ? "map/bridge-y" : "map/bridge-x";
    }
    if (floor == FLOOR_WALL_ALONG_X || floor == FLOOR_WALL_ALONG_Y)
        return wallOn(tile, floor);
    if (floor >= FLOOR_FIRST_PLOT && floor <= FLOOR_LAST_PLOT)
        return plotOn(tile, floor);
    if (floor >= FLOOR_FIRST_WOOD && floor <= FLOOR_LAST_MASSIF && !isBeforeBuilding(state, tile))
        return growthOn(tile, floor);
    return "";
}

} // namespace

Scenery::Scenery(WorldLand& land, const TilePlaces& places, const MapState& state)
    : land_(land), places_(places), state_(state)
{}

void Scenery::follow()
{
    // The first call finds an empty window, so it shows all tiles in view. Later calls work only
    // on the difference.
    const TileWindow before = std::exchange(window_, TileWindow(places_, land_.seen(), REACH));
    if (before == window_)
        return;
    std::erase_if(standing_, [this](const auto& entry) {
        const bool gone = !window_.contains(converCoordbyId(places_.grid, entry.first));
        // The layer holds the sprite and the map merely points to it, so it must be removed before
        // the entry is forgotten.
        if (gone)
            entry.second.sprite->remove();
        return gone;
    });
    window_.forEach([&](Tile tile) {
        if (!before.contains(tile))
            show(tile);
    });
}

void Scenery::refresh()
{
    window_.forEach([this](Tile tile) { show(tile); });
}

void Scenery::show(Tile tile)
{
    if (!places_.grid.contains(tile.x, tile.y))
        return;
    const std::string picture = pictureOn(state_, tile);
    if (const auto shown = standing_.find(places_.grid.tile(tile)); shown != standing_.end()) {
        if (shown->second.picture == picture)
            return;
        shown->second.sprite->remove();
        standing_.erase(shown);
    }
    if (picture.empty())
        return;
    // A massif covers two by two tiles and is named by its front one. At (10, 10) its depth is 19,
    // that of its middle row, so what stands on (11, 10) is still drawn over it.
    const Footing footing{.side = isMassif(state_.get<MapFloor>().at(tile)) ? 2 : 1};
    Sprite& sprite = land_.unitLayer().make<Sprite>(picture);
    footing.stand(sprite, places_.convertToScreenCoord(tile));
    sprite.setZOrder(footing.depthOf(tile));
    standing_[places_.grid.tile(tile)] = {picture, &sprite};
}
