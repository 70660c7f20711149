// A feature's shortcut over a building: a badge that nods now and then. It shows only while the building is
// idle and has its workers, for the other badges have the same place. Call either as often as you like:
//
//     keepFresh([plot] { isFree() ? showCustomBtnAction(plot, "icon/scroll", summon) :
//     hideCustomBtnAction(plot); });
#pragma once

#include "data/ids.hpp"

#include <functional>
#include <string_view>

void showCustomBtnAction(PlotId plot, std::string_view picture, std::function<void()> tapped);
void hideCustomBtnAction(PlotId plot);
