// The lord's troop of heroes on the world map.
#pragma once

#include "kit/opener.hpp"
#include "net/ids.hpp"

// Its panel, for a tile that it may go to.
inline constinit Opener<Tile> openServantAdventureView;

enum class PveExploreView
{
    VIEW_TYPE_EXPLORE = 1,
    VIEW_TYPE_ARCHAEOLOGY = 3
};
inline constinit Opener<PveExploreView> openPveExploreView;

// Raised when the camera has gone to where the troop waits or digs, outside of a city-state: if its task lies
// there, it is time to explore.
struct HeroTroopVisited
{
    Tile tile;
};
