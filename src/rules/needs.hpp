// What a building asks for before it can be built.
#pragma once

#include "data/config/buildings.hpp"

#include <span>

// The rows of the buildings that stand. One under construction doesn't; one being upgraded has its old level.
using StandingBuildings = std::span<const BuildingRow* const>;

[[nodiscard]] bool bHaveLevelCountBuilding(StandingBuildings standing, std::string_view type, int level,
                                           int count);
[[nodiscard]] bool bHaveLevelBuilding(StandingBuildings standing, std::string_view type, int level);

[[nodiscard]] bool isMet(const Config& config, StandingBuildings standing, const BuildingNeed& need);
// All that the row of the level to be reached asks for.
[[nodiscard]] bool areNeedsMet(const Config& config, StandingBuildings standing, const BuildingRow& target);
// Whether the build shop offers the kind yet.
[[nodiscard]] bool isUnlocked(const Config& config, StandingBuildings standing, const BuildingRow& building);
