#include "rules/guide.hpp"

#include "data/config/buildings.hpp"

SoldierId firstSoldierOf(const Config& config, CountryId country)
{
    for (const BuildingRow& row : config.all<BuildingRow>())
        if (row.type == BUILDING_TYPE_BARRACK && row.countryId == country && !row.show.empty())
            return row.show.front().first;
    return {};
}
