#include "rules/research.hpp"

std::string_view schoolOf(std::string_view buildingType)
{
    const bool likeCollege = buildingType == BUILDING_TYPE_BLACKSMITH || buildingType == BUILDING_TYPE_CASTLE;
    return likeCollege ? BUILDING_TYPE_COLLEGE : buildingType;
}

const TechRow* findTech(const Config& config, int techid, int level, CountryId country)
{
    for (const TechRow& row : config.all<TechRow>())
        if (row.techid == techid && row.level == level && row.countryId == country)
            return &row;
    return nullptr;
}

int maxLevelOf(const Config& config, const TechRow& tech)
{
    const TechRow* last = &tech;
    while (config[last->nextid].level > last->level)
        last = &config[last->nextid];
    return last->level;
}

int levelOf(const Config& config, const Researched& researched, int techid)
{
    const auto reached = researched.find(techid);
    return reached == researched.end() ? 0 : config[reached->second].level;
}

bool hasPrerequisites(const Config& config, const Researched& researched, const TechRow& tech)
{
    return std::ranges::all_of(tech.needtekId, [&](const auto& need) {
        return levelOf(config, researched, need.first) >= need.second;
    });
}

bool hasBuildingsFor(const Config& config, StandingBuildings standing, const TechRow& tech)
{
    return std::ranges::all_of(tech.buildLevel, [&](BuildingId need) {
        return bHaveLevelBuilding(standing, config[need].type, config[need].level);
    });
}
