// What the next level of a technology takes, wherever it is researched.
#pragma once

#include "data/config/buildings.hpp"
#include "data/config/research.hpp"

#include <functional>

class Node;

// To its next level, or to the shop that builds it. From a map the player goes home first.
void goToNeeded(const BuildingRow& building);

// Where the lines of what is missing lead.
struct TechWays
{
    void (*toBuilding)(const BuildingRow&) = goToNeeded;
    std::function<void()> toItems{};
};
// Fills a column with a line for each building, technology and item that it needs, and gives whether all are
// there.
bool showTechConditions(Node& holder, const TechRow& tech, const TechWays& ways = {});
// In diamonds: its time in that building, and the resources that are lacking.
[[nodiscard]] std::int64_t priceOfResearchAtOnce(const TechRow& tech, PlotId plot);

// To the kind of building that researches it, from any scene. Who is busy there offers to be hurried; else
// the technology is shown.
void goToScholars(const TechRow& tech, std::string_view building);
