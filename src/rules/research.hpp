// What a lord has researched, and what that lets him research next.
#pragma once

#include "data/config/research.hpp"
#include "rules/needs.hpp"

#include <map>

// The row of the level reached, by technology.
using Researched = std::map<int, TechId>;

// The tower's technologies. Each country has its own: this number plus the country's.
enum FlagTech : int
{
    AID_FLAG = 21000,
    RALLY_FLAG = 22000,
    MARCH_FLAG = 23000
};
[[nodiscard]] inline int getFlagTechIdByCountryID(FlagTech base, CountryId country)
{
    return base + int(country.number());
}

// The kind of building whose fields a building teaches. All that have the same do one research at a time,
// with the workers of that one.
[[nodiscard]] std::string_view schoolOf(std::string_view buildingType);

// nullptr where the country has no such level.
[[nodiscard]] const TechRow* findTech(const Config& config, int techid, int level, CountryId country);
[[nodiscard]] int maxLevelOf(const Config& config, const TechRow& tech);
// 0 for what has never been researched. A level that is under way doesn't count.
[[nodiscard]] int levelOf(const Config& config, const Researched& researched, int techid);

[[nodiscard]] bool hasPrerequisites(const Config& config, const Researched& researched, const TechRow& tech);
[[nodiscard]] bool hasBuildingsFor(const Config& config, StandingBuildings standing, const TechRow& tech);
