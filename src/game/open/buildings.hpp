// What the buildings of the city open for others, and the ways to them. All of it belongs to the city's scene
// and does nothing elsewhere.
#pragma once

#include "data/config/buildings.hpp"
#include "kit/opener.hpp"

#include <functional>
#include <string_view>

// --- Screens ---

// The shop that puts up new buildings. It opens on the page of that kind; an empty name is none. The
// builders' queue is the one to build with, 0 for whichever is free.
inline constinit Opener<std::string_view, int> openBuildShop;
// What building an offer of the shop takes, on that plot and with that queue.
inline constinit Opener<BuildingShopId, PlotId, int> openConstruction;
// What the next level of a building takes.
inline constinit Opener<PlotId> openUpgrade;
// What a level of a building is and brings, with the table of all its levels.
inline constinit Opener<BuildingId> openBuildingInfo;
// Offers to hire the second crew of builders.
inline constinit Opener<> openHireBuilders;

// --- Ways: the camera goes there first ---

// The building offers its options; one that can be finished free of charge is finished.
inline constinit Opener<PlotId> goToBuilding;
// The building offers its options, and the one with that id glows.
inline constinit Opener<PlotId, std::string_view> showBuildingMenu;

struct BuildingWanted
{
    std::string_view type;
    enum class Choice
    {
        Highest,
        Lowest,
        ToRaise // the highest that has not reached `level` yet
    } choice = Choice::Highest;
    int level = 0;
    // For who only wants to be shown an idle building: called in place of what the way leads to.
    std::function<void(PlotId)> then{};
};
// To its next level. A building that works offers its options instead, and the shop opens where none stands.
inline constinit Opener<BuildingWanted> goToKind;
// The same for the building on that plot; the function is as `then` above, and may be empty.
inline constinit Opener<PlotId, std::function<void(PlotId)>> jumpTypeByTarget;
// To the shop while the city has fewer of a kind, those under construction included; else to one of them.
inline constinit Opener<std::string_view, int> goToOwn;
