// What work in a building costs and how long it still takes, as its screens show it.
#pragma once

#include "data/stock.hpp"
#include "engine/base/clock.hpp"
#include "net/ids.hpp"

#include <functional>
#include <string>

class Node;

// "Time left: 00:12:40"
[[nodiscard]] std::string timeLeftText(Millis left);

// Fills resourceNeeds: red what the lord lacks, the others in that colour.
void showNeeds(Node& needs, const Stock& price, std::string_view enough);

// Ends what a building does at once, after a question if that costs diamonds. `ordered` hears of the order.
void finishForDiamonds(PlotId plot, std::function<void()> ordered = {});
