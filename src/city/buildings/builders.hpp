// The hiring of the second crew of builders.
#pragma once

#include "data/player/city.hpp"

// How long the crew stays, as players read it.
[[nodiscard]] std::string hireLeft(const BuildingQueue& queue);
// An item of the backpack that hires it; none if the player can't get at one.
[[nodiscard]] ItemId ownedHireItem();
