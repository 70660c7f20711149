#include "map_tools/small_land.hpp"

#include "engine/scene/canvas.hpp"

namespace map_tools {
namespace {

constexpr int REACH = 56; // of x - y and of x + y: beyond the corners of the mini-map,
constexpr int SLACK = 4;  // also when its middle is so many tiles off

// Calm and a little dark, so that the dots stand out.
constexpr Colour GRASS = Colour::hex(0x7FA84E);
constexpr Colour WOOD = Colour::hex(0x6C9746);
constexpr Colour DRY = Colour::hex(0xB5AC6C);
constexpr Colour SAND = Colour::hex(0xCDB787);
constexpr Colour ROCK = Colour::hex(0x9A8F7E);
constexpr Colour SNOW = Colour::hex(0xC3D0D2);
constexpr Colour WATER = Colour::hex(0x46A0B0);
constexpr Colour DEEP = Colour::hex(0x2E8399);
constexpr Colour ROAD = Colour::hex(0xDCC795);
constexpr Colour WALL = Colour::hex(0x54464A);
constexpr Colour SOILS[]{GRASS, GRASS, GRASS, GRASS, WOOD, WOOD,  DRY,
                         SAND,  SAND,  ROCK,  SNOW,  SNOW, WATER, DEEP};
static_assert(std::size(SOILS) == std::size_t(Soil::Deep) + 1);

Colour colourOf(const MapFloor& floors, Tile tile)
{
    const int floor = floors.at(tile);
    if (floor == FLOOR_WALL_ALONG_X || floor == FLOOR_WALL_ALONG_Y)
        return WALL;
    if (isRoad(floor))
        return ROAD;
    return floors.terrain().river(tile) != 0 ? WATER : SOILS[int(floors.terrain().soil(tile))];
}

} // namespace

SmallLand::SmallLand(const TilePlaces& places, const MapState& map) : Node("land"), places_(places), map_(map)
{
    setSize(places.land());
    setPaints(true, places.land().height); // the sea goes on beyond the edge
}

void SmallLand::lookAt(Tile centre)
{
    if (centre_ && std::abs(centre.x - centre_->x) + std::abs(centre.y - centre_->y) <= SLACK)
        return;
    centre_ = centre;
    runs_.clear();
    const MapFloor& floors = map_.get<MapFloor>();
    for (int y = centre.y - REACH; y <= centre.y + REACH; ++y) {
        const int aside = REACH - std::abs(y - centre.y);
        for (int x = centre.x - aside; x <= centre.x + aside; ++x) {
            const Colour colour = places_.grid.contains(x, y) ? colourOf(floors, {x, y}) : DEEP;
            if (!runs_.empty() && runs_.back().first.y == y && runs_.back().colour == colour)
                ++runs_.back().length;
            else
                runs_.push_back({{x, y}, 1, colour});
        }
    }
}

void SmallLand::paint(Canvas& canvas, const Transform& place, Colour) const
{
    const Size step = places_.tile * 0.5f;
    const Vec2 top = places_.convertToScreenCoord({0, 0}) + Vec2{0, step.height};
    const Transform ofTiles =
        place * Transform{step.width, -step.height, -step.width, -step.height, top.x, top.y};
    for (const Run& run : runs_)
        canvas.quad(nullptr, ofTiles, {float(run.first.x), float(run.first.y), float(run.length), 1}, {},
                    run.colour);
}

} // namespace map_tools
