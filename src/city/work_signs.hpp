// What a building shows of its own work. Call these as often as you like; where none stands they do nothing.
#pragma once

#include "data/ids.hpp"

#include <string_view>

// The bar of what it makes.
void showProduceLayer(PlotId plot, std::string_view picture, std::string_view text, int percent);
void hideProduceLayer(PlotId plot);

// The light over an abbey that heals, and a dock that repairs.
void showHealingLight(PlotId plot, bool shown);
// Once, for work that is done at once.
void flashHealingLight(PlotId plot);
