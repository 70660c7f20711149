// What farms, sawmills, quarries and the coach yield is collected by hand. A while after the last harvest a
// building offers the next one, and a tap collects from all of its kind.
#pragma once

#include "city/city_feature.hpp"

#include <map>

class Node;
struct BuildingRow;

// Whether a building of that kind yields anything.
[[nodiscard]] bool yields(const BuildingRow& building);
// Neither short of workers nor under work.
[[nodiscard]] bool isProducing(PlotId plot);
// The record learns what lies there, if a building that yields anything stands at the plot.
void askForHarvest(PlotId plot);
// Particles of what is collected fly up from a building.
void scatterHarvest(const Node& picture, std::string_view particles);

class Harvest : public CityFeature
{
public:
    explicit Harvest(CityView& city);
    void build() override;

    // The picture of what can be collected there now; empty if nothing can.
    [[nodiscard]] std::string_view offerAt(PlotId plot) const;
    // From all buildings of its kind that have something to offer.
    void collect(PlotId plot);
    // From this one alone, before it is upgraded.
    void collectOnly(PlotId plot);
    void ripen(PlotId plot);
    // Without the usual wait, if the server says that something lies there.
    void ripenEarly(PlotId plot);

private:
    void gather(PlotId plot);
    void unloadCoach(PlotId plot);
    void askServer(PlotId plot, const Request& request);

    std::map<PlotId, Millis> ripe_; // when each offers its next harvest
};
