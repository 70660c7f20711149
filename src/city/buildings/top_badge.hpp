// The one badge above a building, beside its work's time. The other signs that call for a tap give way to it.
#pragma once

#include "data/ids.hpp"

class Form;

enum class TopBadge
{
    None,
    Free,       // its work can be finished free of charge
    AskForHelp, // allies could shorten its work
    Captive,    // over the town centre of a fallen city
    HelpAll     // over an idle town centre, while allies call for help
};

[[nodiscard]] TopBadge topBadgeAt(PlotId plot);
void showTopBadge(const Form& signs, PlotId plot);
