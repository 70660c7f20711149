// Soldiers: their training and healing, their cards, the army as a whole.
#pragma once

#include "data/ids.hpp"
#include "kit/opener.hpp"

// What that building trains. A kind that a task asks for is chosen and pointed at; none for the usual.
inline constinit Opener<PlotId, SoldierId> openTraining;
inline constinit Opener<> openHealing;
inline constinit Opener<> openArmyView;
// The dock's ships; with one that a task asks for, a hand points the way.
inline constinit Opener<PlotId, SoldierId> openShipyard;
// A kind's figures and skills, and how many of it to show as owned; of a ship, whether it is built.
inline constinit Opener<SoldierId, std::int64_t> openSoldierCard;
// The editor of preset 1, 2 or 3.
inline constinit Opener<int> openQuickTroops;
