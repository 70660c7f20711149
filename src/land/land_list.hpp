// What the list of the lord's lands says of a land, and tells the server when it closes.
#pragma once

#include "data/config/map.hpp"
#include "net/request.hpp"

namespace land {

// "Food output +5%; Food +140/h"
[[nodiscard]] std::string bonusText(const Bonuses& ext);

struct ShareMark
{
    Tile tile;
    bool isShared = false;
};
// It names the lands with the rarer mark.
[[nodiscard]] Request shareMessage(const std::vector<ShareMark>& marks, bool sharesChests);

} // namespace land
