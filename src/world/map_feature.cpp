/*
 * Runs one callback for both kinds of choice; each handler keeps its own copy.
 */
#include "world/map_feature.hpp"

#include "display/display.hpp"
#include "world/world_view.hpp"

void MapFeature::onOtherChoice(const std::function<void()>& giveUp)
{
    on<CellSelected>([giveUp](const CellSelected&) { giveUp(); });
    on<DisplayTapped>([giveUp](const DisplayTapped&) { giveUp(); });
}
