#include "data/map/terrain.hpp"

#include "engine/base/log.hpp"
#include "engine/io/files.hpp"

#include <cstdlib>
#include <zlib.h>

namespace {

constexpr int LAYERS = 2;
constexpr int MIDDLE = HOME_GRID.width() / 2;
constexpr int FORT_STEP = 50;
constexpr int RIM_STEP = 100;
constexpr int OUTERMOST_WALL = 450; // tiles from the middle

Terrain readTerrain(std::string_view file, MapGrid grid)
{
    if (auto terrain = Terrain::unpack(resources().read(file).value_or(""), grid))
        return std::move(*terrain);
    logError(file, " can't be read");
    return Terrain(grid);
}

bool isBesideFortLine(int coordinate)
{
    return (coordinate + 1) % FORT_STEP <= 2;
}

} // namespace

Terrain::Terrain(MapGrid grid) : grid_(grid), bytes_(std::size_t(LAYERS * grid.width() * grid.width()), '\0')
{}

std::optional<Terrain> Terrain::unpack(std::string_view packed, MapGrid grid)
{
    Terrain terrain(grid);
    uLongf size = terrain.bytes_.size();
    const int result = uncompress(reinterpret_cast<Bytef*>(terrain.bytes_.data()), &size,
                                  reinterpret_cast<const Bytef*>(packed.data()), packed.size());
    if (result != Z_OK || size != terrain.bytes_.size())
        return {};
    return terrain;
}

const Terrain& homeTerrain()
{
    static const Terrain TERRAIN = readTerrain("map/world.map", HOME_GRID);
    return TERRAIN;
}

const Terrain& crossTerrain()
{
    static const Terrain TERRAIN = readTerrain("map/cross.map", CROSS_GRID);
    return TERRAIN;
}

int wallRim(Tile at)
{
    const int out = std::max(std::abs(at.x - MIDDLE), std::abs(at.y - MIDDLE));
    if (out > OUTERMOST_WALL || out % RIM_STEP != RIM_STEP / 2 ||
        (isBesideFortLine(at.x) && isBesideFortLine(at.y)))
        return 0;
    return LAST_RIM - out / RIM_STEP;
}
