// The signs over a building that call for workers: it has stopped for lack of them, or could use the idle
// ones.
#pragma once

#include "data/ids.hpp"

class Form;

// Once: a tap leads to its workers.
void bindStaffSigns(const Form& signs, PlotId plot);
// After the top badge has been shown or hidden, to which they give way.
void showStaffSigns(const Form& signs, PlotId plot);
