// Where everything has its place in a lord's city: plots, ways and gathering points of `map/city.json`, in
// pixels of the land from its lower left corner.
#pragma once

#include "data/ids.hpp"
#include "engine/base/geometry.hpp"

#include <deque>
#include <map>
#include <string>
#include <vector>

inline constexpr Size CITY_LAND{3072, 3072};
inline constexpr Size CITY_FIELD{98, 50}; // plots are diamonds of so many by so many of these

struct CityPlot
{
    std::string name; // "bPace30001_2": the ground that the table of buildings names, and its number
    std::string kind; // of the building for which the land keeps it
    int range = 0;
    PlotId index; // range × 1000 + number: how the server calls it
    int fields = 1;
    Vec2 corner;          // the lower right one of its rectangle
    std::deque<Vec2> way; // from the square to its door
    [[nodiscard]] Size size() const { return CITY_FIELD * float(fields); }
    [[nodiscard]] Vec2 middle() const { return corner + Vec2{-size().width / 2, size().height / 2}; }
};

class CityMap
{
public:
    CityMap();
    [[nodiscard]] const std::vector<CityPlot>& plots() const { return plots_; }
    // nullptr for a plot that the land doesn't have.
    [[nodiscard]] const CityPlot* plot(PlotId index) const;
    [[nodiscard]] Vec2 center() const; // of the town centre's plot
    // The gathering points, the middles of fields, what can be tapped on the land, and the steps of
    // woodcutters from a tree to the road: "crowds_army1", "arableland1", "Button_servant", "woodPath1_2".
    [[nodiscard]] Vec2 point(std::string_view name) const;
    // The way along the `paht_p` points of these numbers.
    [[nodiscard]] std::deque<Vec2> path(const std::vector<int>& wayPoints) const;

private:
    std::vector<CityPlot> plots_;
    std::map<std::string, Vec2, std::less<>> points_;
    std::map<int, Vec2> wayPoints_;
};
// Read once.
[[nodiscard]] const CityMap& cityMap();
