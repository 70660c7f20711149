// Ways onto the world map.
#pragma once

#include "kit/opener.hpp"
#include "model/map.hpp"

#include <functional>
#include <optional>

struct MapEntry
{
    std::optional<Tile> warningPoint{}; // to look at, in place of the lord's city
    bool showMark = false;              // it gets the position mark
};
// The home world's scene, for leaveScene.
inline constinit Opener<MapEntry> enterWorldMap;
// The same from the city or the sea, behind closing clouds.
inline constinit Opener<MapEntry> goToWorldMap;

struct MapJump
{
    MapPlace place;
    bool marked = false;          // it gets a pin; coming from another scene, it gets one in any case
    std::function<void()> then{}; // once the player has agreed: whoever asked closes
    bool agreed = false;          // he has done so already
};
// Asks "Go to (12,34) on the map?" and goes there, from any scene. Where that can't be, as on the map of
// another server, a tip says why.
inline constinit Opener<MapJump> doLookMap;

// The search, on the home world; with a MapEventType, that kind is chosen.
inline constinit Opener<std::optional<int>> openSearch;
