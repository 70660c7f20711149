// The goals that a city's buildings show.
#include "realm/city/buildings.hpp"
#include "realm/deeds.hpp"

#include <algorithm>

namespace realm {
namespace {

std::int64_t countOf(const Player& player, std::string_view type, std::int64_t level)
{
    return std::ranges::count_if(buildingsOf(player), [&](const Building& building) {
        return building.row->type == type && building.row->level >= level;
    });
}

// "creBuilding:TYPE|COUNT"
Progress measureCount(const Player& player, const Goal& goal)
{
    return {countOf(player, goal.word(0), 1), goal.number(1, 1)};
}

// "upBuilding:TYPE|LEVEL"
Progress measureLevel(const Player& player, const Goal& goal)
{
    return {highestOf(player, goal.word(0)).level, goal.number(1, 1)};
}

// "creOrUpBuilding:ROW"
Progress measureRow(const Player& player, const Goal& goal)
{
    const BuildingRow& row = player.config()[BuildingId(goal.number(0, 0))];
    return {highestOf(player, row.type).level, row.level};
}

// "upBuildNum:TYPE|LEVEL|COUNT"
Progress measureCountAtLevel(const Player& player, const Goal& goal)
{
    return {countOf(player, goal.word(0), goal.number(1, 1)), goal.number(2, 1)};
}

const Feature cityGoals({
    .name = "city goals",
    .hooks = {Measure{"creBuilding", measureCount}, Measure{"upBuilding", measureLevel},
              Measure{"creOrUpBuilding", measureRow}, Measure{"upBuildNum", measureCountAtLevel}},
});

} // namespace
} // namespace realm
