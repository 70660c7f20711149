// What the next level of a technology takes, wherever it is researched.
#pragma once

#include "data/config/research.hpp"

#include <functional>

class Node;

// Fills a column with a line for each building, technology and item that it needs, and gives whether all are
// there. `getItems` leads to the items.
bool showTechConditions(Node& holder, const TechRow& tech, const std::function<void()>& getItems = {});
// In diamonds: its time in that building, and the resources that are lacking.
[[nodiscard]] std::int64_t priceOfResearchAtOnce(const TechRow& tech, PlotId plot);

// Before a way to a building. On a map there is none: a tip sends the player home first.
[[nodiscard]] bool checkInCity();
