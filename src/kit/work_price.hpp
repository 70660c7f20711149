// What work in a building costs and how long it still takes, as its screens show it.
#pragma once

#include "data/stock.hpp"
#include "engine/base/clock.hpp"

#include <string>

class Node;

// "Time left: 00:12:40"
[[nodiscard]] std::string timeLeftText(Millis left);

// Fills resourceNeeds: red what the lord lacks, the others in that colour.
void showNeeds(Node& needs, const Stock& price, std::string_view enough);
