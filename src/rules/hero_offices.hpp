// Heroes in office: how many a kind of building takes, and what they do for it.
#pragma once

#include "data/config/buildings.hpp"
#include "data/config/heroes.hpp"

// 0 for a kind without offices.
[[nodiscard]] int slotsOf(const Config& config, const BuildingRow& building);

// Of several buildings of a kind the highest stands for all, and of equals the one on the first plot.
struct OfficeSeat
{
    PlotId plot;
    const BuildingRow* row = nullptr;
};
// One for each kind with offices.
[[nodiscard]] std::vector<OfficeSeat> seatsAmong(const Config& config, std::vector<OfficeSeat> buildings);

// Those for that kind of building, with the values that they have at the hero's level.
[[nodiscard]] std::vector<OfficeBonus> bonusesInOffice(const HeroRow& hero, int level,
                                                       std::string_view buildType);
