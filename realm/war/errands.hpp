// How a habit sends a neighbour's soldiers out.
#pragma once

#include "realm/war/orders.hpp"

namespace realm::war {

// With that share of his army. A neighbour's gatherers, or those who return from the god-generals' battle,
// may hold his only slot: they are home at once, if the march is granted. Returns whether it is.
bool setOut(const Player& lord, MarchStatus status, Tile target, double share,
            std::int64_t most = std::numeric_limits<std::int64_t>::max(), RallyOrder rally = {});

} // namespace realm::war
