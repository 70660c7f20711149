// Where the lord's buildings stand.
#pragma once

#include "model/session.hpp"

// The first of that kind; none where none stands.
[[nodiscard]] inline PlotId plotOf(std::string_view type)
{
    for (const auto& [plot, building] : session().user.city.building)
        if (session().config[building.defid].type == type)
            return plot;
    return {};
}
