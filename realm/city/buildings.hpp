// What stands in a lord's city, and who works there.
#pragma once

#include "data/config/buildings.hpp"
#include "realm/lord.hpp"
#include "rules/work.hpp"

namespace realm {

struct Building
{
    PlotId plot;
    const BuildingRow* row = nullptr; // its present level
    int workers = 0;

    [[nodiscard]] Staff staff() const { return staffOf(*row, workers); }
};

[[nodiscard]] std::vector<Building> buildingsOf(const Player& player);
// Refuses where none stands.
[[nodiscard]] Building buildingAt(const Player& player, PlotId plot);
[[nodiscard]] std::optional<Building> findBuildingAt(const Player& player, PlotId plot);
void keep(const Player& player, const Building& building);

// Of that type; an empty row where none stands.
[[nodiscard]] const BuildingRow& highestOf(const Player& player, std::string_view type);
[[nodiscard]] const BuildingRow& centreOf(const Player& player);
[[nodiscard]] int centreLevel(const Player& player);

// The rows alone, for the rules that look for buildings.
[[nodiscard]] std::vector<const BuildingRow*> rowsOf(const std::vector<Building>& buildings);

// After any change of buildings or workers.
void tellCity(const Player& player);

// A hook: further members of CITY_BUILDING_INIT.
struct WithBuildings
{
    void (*tell)(const Player&, JsonWriter& content);
};

} // namespace realm
