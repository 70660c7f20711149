// The buildings on their plots, with what hangs over them: level, work under way, what a tap can bring. All
// of it is drawn from the player's record, anew whenever that has changed.
#pragma once

#include "city/buildings/on_plot.hpp"
#include "city/city_feature.hpp"
#include "data/ids.hpp"

#include <map>
#include <set>

class Buildings : public CityFeature
{
public:
    explicit Buildings(CityView& city);
    void build() override { refresh(); }

    // nullptr where nothing stands.
    [[nodiscard]] Node* pictureAt(PlotId plot) const;
    // nullptr for what the land has no place for; the player is told once.
    [[nodiscard]] const CityPlot* groundAt(PlotId plot);
    // Made at once if the record has it and the map not yet: a feature may hear of a building first.
    [[nodiscard]] const OnPlot* ensure(PlotId plot);
    // The camera goes there; then the building offers its options, of which one may glow.
    void offer(PlotId plot, std::string_view aniTag = {});
    // The same, but work that can be finished free of charge is finished.
    void visit(PlotId plot);

private:
    void refresh();
    void show(PlotId plot);
    void noteWork(PlotId plot, bool busy);
    OnPlot& place(const CityPlot& plot);

    void tap(PlotId plot);
    void showOptions(PlotId plot, std::string_view aniTag = {});
    void tapTopBadge(PlotId plot);
    void askForHelp(PlotId plot);
    void finishFree(PlotId plot);
    void sendFromBadge(PlotId plot, const Request& request);
    void celebrate(const Content& finish, std::string_view sound, std::string_view words);

    std::map<PlotId, OnPlot> shown_;
    std::set<PlotId> busy_;
    std::set<PlotId> homeless_; // of which the player has been told
};
