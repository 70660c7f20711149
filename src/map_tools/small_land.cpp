#include "map_tools/small_land.hpp"

#include "engine/scene/canvas.hpp"

namespace map_tools {
namespace {

constexpr int REACH = 56; // of x - y and of x + y: beyond the corners of the mini-map,
constexpr int SLACK = 4;  // also when its middle is so many tiles off
constexpr int SIDE = 2 * REACH + 1;
constexpr int FINE = 3; // pixels along a tile

// The chart's colours, a little calmer, so that the dots stand out.
constexpr Colour GRASS = Colour::hex(0x9CC45C);
constexpr Colour WOOD = Colour::hex(0x7FB04F);
constexpr Colour DRY = Colour::hex(0xD3C87C);
constexpr Colour SAND = Colour::hex(0xE8D09A);
constexpr Colour ROCK = Colour::hex(0xBBAD8C);
constexpr Colour SNOW = Colour::hex(0xE9F0EE);
constexpr Colour WATER = Colour::hex(0x4FB6CB);
constexpr Colour DEEP = Colour::hex(0x3A9FBB);
constexpr Colour ROAD = Colour::hex(0xF3E3B8);
constexpr Colour WALL = Colour::hex(0x7A6459);
constexpr Colour SHORE = Colour::hex(0xF8E8B8);
constexpr Colour SOILS[]{GRASS, GRASS, GRASS, GRASS, WOOD, WOOD,  DRY,
                         SAND,  SAND,  ROCK,  SNOW,  SNOW, WATER, DEEP};
static_assert(std::size(SOILS) == std::size_t(Soil::Deep) + 1);

bool isWet(Colour colour)
{
    return colour == WATER || colour == DEEP;
}

Colour colourOf(const MapFloor& floors, Tile tile)
{
    const int floor = floors.at(tile);
    if (floor == FLOOR_WALL_ALONG_X || floor == FLOOR_WALL_ALONG_Y)
        return WALL;
    if (isRoad(floor))
        return ROAD;
    return floors.terrain().river(tile) != 0 ? WATER : SOILS[int(floors.terrain().soil(tile))];
}

// The colours of the square around a tile, with one more row and column on each side.
using Ground = std::array<std::array<Colour, SIDE + 2>, SIDE + 2>;

// Soft borders: how much the tile before, the tile itself and the next one count for each pixel along it.
constexpr float SHARES[FINE][3]{{0.347f, 0.639f, 0.014f}, {0.125f, 0.75f, 0.125f}, {0.014f, 0.639f, 0.347f}};

struct Pixel
{
    int x, y;         // of its tile
    int column, line; // in the tile

    template<class Test>
    [[nodiscard]] float shareOf(const Ground& ground, Test counts) const
    {
        float sum = 0;
        for (int v = 0; v < 3; ++v)
            for (int u = 0; u < 3; ++u)
                if (counts(ground[std::size_t(y + v)][std::size_t(x + u)]))
                    sum += SHARES[column][u] * SHARES[line][v];
        return sum;
    }

    [[nodiscard]] Colour colour(const Ground& ground) const
    {
        Colour best;
        float most = 0;
        for (int v = 0; v < 3; ++v)
            for (int u = 0; u < 3; ++u) {
                const Colour near = ground[std::size_t(y + v)][std::size_t(x + u)];
                const float share = shareOf(ground, [near](Colour other) { return other == near; });
                if (share > most) {
                    most = share;
                    best = near;
                }
            }
        return !isWet(best) && shareOf(ground, isWet) > 0.3f ? SHORE : best;
    }
};

bool isEven(const Ground& ground, int x, int y)
{
    for (int v = 0; v < 3; ++v)
        for (int u = 0; u < 3; ++u)
            if (ground[std::size_t(y + v)][std::size_t(x + u)] != ground[std::size_t(y)][std::size_t(x)])
                return false;
    return true;
}

// In the corners of the square, which the mini-map never shows.
bool isFar(int x, int y)
{
    return std::abs(x - REACH) + std::abs(y - REACH) > REACH;
}

std::unique_ptr<Ground> groundAround(Tile centre, const MapFloor& floors, const MapGrid& grid)
{
    auto ground = std::make_unique<Ground>();
    for (int y = 0; y < SIDE + 2; ++y)
        for (int x = 0; x < SIDE + 2; ++x) {
            const Tile tile{centre.x - REACH - 1 + x, centre.y - REACH - 1 + y};
            const bool seen = !isFar(x - 1, y - 1) && grid.contains(tile.x, tile.y);
            (*ground)[std::size_t(y)][std::size_t(x)] = seen ? colourOf(floors, tile) : DEEP;
        }
    return ground;
}

std::vector<Colour> pixelsOf(const Ground& ground)
{
    std::vector<Colour> pixels(std::size_t(SIDE * SIDE * FINE * FINE));
    for (int y = 0; y < SIDE; ++y)
        for (int x = 0; x < SIDE; ++x) {
            if (isFar(x, y))
                continue;
            const bool even = isEven(ground, x, y);
            for (int line = 0; line < FINE; ++line)
                for (int column = 0; column < FINE; ++column)
                    pixels[std::size_t((y * FINE + line) * SIDE * FINE + x * FINE + column)] =
                        even ? ground[std::size_t(y)][std::size_t(x)]
                             : Pixel{x, y, column, line}.colour(ground);
        }
    return pixels;
}

} // namespace

SmallLand::SmallLand(const TilePlaces& places, const MapState& map)
    : Node("land"), places_(places), map_(map),
      picture_(std::make_unique<Texture>(Texture::Format::Colour, SIDE * FINE, SIDE * FINE))
{
    setSize(places.land());
    setPaints(true, places.land().height); // the sea goes on beyond the edge
}

void SmallLand::lookAt(Tile centre)
{
    if (centre_ && std::abs(centre.x - centre_->x) + std::abs(centre.y - centre_->y) <= SLACK)
        return;
    centre_ = centre;
    const std::unique_ptr<Ground> ground = groundAround(centre, map_.get<MapFloor>(), places_.grid);
    const std::vector<Colour> pixels = pixelsOf(*ground);
    static_assert(sizeof(Colour) == 4);
    picture_->put(0, 0, SIDE * FINE, SIDE * FINE, &pixels[0].r);
}

void SmallLand::showChanges()
{
    if (const std::optional<Tile> centre = std::exchange(centre_, std::nullopt))
        lookAt(*centre);
}

void SmallLand::paint(Canvas& canvas, const Transform& place, Colour colour) const
{
    if (!centre_)
        return;
    const Size step = places_.tile * 0.5f;
    const Vec2 top = places_.convertToScreenCoord({0, 0}) + Vec2{0, step.height};
    const Transform ofTiles =
        place * Transform{step.width, -step.height, -step.width, -step.height, top.x, top.y};
    canvas.quad(picture_.get(), ofTiles,
                {float(centre_->x - REACH), float(centre_->y - REACH), float(SIDE), float(SIDE)},
                {0, 0, 1, 1}, colour);
}

} // namespace map_tools
