#include "data/map/footprints.hpp"

std::vector<Tile> tilesAround(Tile centre, int reach)
{
    std::vector<Tile> tiles;
    for (int x = centre.x - reach; x <= centre.x + reach; ++x)
        for (int y = centre.y - reach; y <= centre.y + reach; ++y)
            if (Tile{x, y} != centre)
                tiles.push_back({x, y});
    return tiles;
}

std::vector<Tile> getNearCrood(Tile centre)
{
    return tilesAround(centre, 1);
}

std::vector<Tile> getThroneNearCrood(Tile centre)
{
    return tilesAround(centre, 2);
}

std::vector<Tile> getUnionCityNearCrood(Tile centre)
{
    return {{centre.x - 1, centre.y - 1}, {centre.x - 1, centre.y}, {centre.x, centre.y - 1}};
}
