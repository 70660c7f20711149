// The pictures of what comes and goes on the world map: the same on its tile, in its menu and in the search.
#pragma once

#include "data/config/map.hpp"
#include "engine/base/geometry.hpp"

struct CellFigure
{
    std::string_view name{};
    float scale = 1;
    Vec2 place{-16, -34}; // from the middle of the tile

    friend bool operator==(const CellFigure&, const CellFigure&) = default;
};

struct BuildingRow;

[[nodiscard]] std::string getMapRandEventIcon(const MapEventRow& row);
// Its lair. A row that is missing, or names a picture which is, gets a cave.
[[nodiscard]] std::string getBossIcon(const BossRow& row);
// A relay post and a city, by their lord's town centre.
[[nodiscard]] std::string getPostIcon(const BuildingRow& centre);
[[nodiscard]] std::string getCityIcon(const BuildingRow& centre);
[[nodiscard]] std::string getFortIcon(const FortRow& row);
[[nodiscard]] std::string getCityStateIcon(const UnionCityRow& row);
[[nodiscard]] std::string getHeroTaskIcon(const PveBuildRow& row);
// Who waits before that lair; some have nobody.
[[nodiscard]] CellFigure getBossFigure(const BossRow& row);
