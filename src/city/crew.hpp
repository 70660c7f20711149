// Workers who are seen at a plot. They walk there from the square, on a way that is marked until they arrive,
// and work until they are called home. All crews together have eight figures; who comes later shows fewer.
#pragma once

#include "city/figures.hpp"

class Crew
{
public:
    struct Order
    {
        int count = 0;
        std::string_view action;
        float first = 0; // where the first one stands at the plot's rim, and how far apart, in degrees
        float apart = 0;
        bool isThere = false; // they are found at work, and don't walk
    };
    Crew(MapLayer& map, const CityPlot& plot, const Order& order);
    void callHome() const;

private:
    const CityPlot* plot_;
    std::vector<Actor*> workers_;
    Weak<Node> marks_;
};

[[nodiscard]] Vec2 onRim(const CityPlot& plot, float degrees);
// To the square, along the plot's way from wherever the worker is on it. There the figure ends.
void walkHome(Actor& worker, const CityPlot& plot);
// Figures that set out together leave so long after each other.
inline constexpr Seconds WALKERS_GAP(0.9);
