#include "rules/needs.hpp"

#include <algorithm>

bool bHaveLevelCountBuilding(StandingBuildings standing, std::string_view type, int level, int count)
{
    return std::count_if(standing.begin(), standing.end(), [&](const BuildingRow* building) {
               return building->type == type && building->level >= level;
           }) >= count;
}

bool bHaveLevelBuilding(StandingBuildings standing, std::string_view type, int level)
{
    return bHaveLevelCountBuilding(standing, type, level, 1);
}

bool isMet(const Config& config, StandingBuildings standing, const BuildingNeed& need)
{
    const BuildingRow* row = config.find(need.building);
    return row && bHaveLevelCountBuilding(standing, row->type, row->level, need.count);
}

bool areNeedsMet(const Config& config, StandingBuildings standing, const BuildingRow& target)
{
    return std::all_of(target.buildLevel.begin(), target.buildLevel.end(),
                       [&](const BuildingNeed& need) { return isMet(config, standing, need); });
}

bool isUnlocked(const Config& config, StandingBuildings standing, const BuildingRow& building)
{
    return !building.openLevel || isMet(config, standing, {.building = building.openLevel});
}
