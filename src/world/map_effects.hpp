// Effects for the things on a world map. The gallery shows them all.
#pragma once

#include "data/map/cells.hpp"
#include "engine/base/scoped.hpp"
#include "kit/map_geometry.hpp"

class Node;

// The node leaves the map with the handle.
[[nodiscard]] Scoped keptOnMap(Node& node);

// Flames over what WorldMapView::objectAt gives for a city.
void setStarFire(Node& city);
void endFire(Node& city);
// A relay post drops into its place, in a cloud of dust.
void showPostBuilt(Node& post);
// Clashes around a place, first many and then a few: a round of the god-generals' battle ends.
void addFightAnimation(Node& layer, Vec2 place);

// Now and then an item rises from the land that holds it.
class SpecialLandSigns
{
public:
    // `effectOf` gives no item for ordinary land.
    SpecialLandSigns(Node& layer, const TilePlaces& places, std::function<ItemId(Tile)> effectOf);

    // Puts signs on the tiles around one, and takes away those that have been built over.
    void checkSpecialLand(const MapState& map, Tile centre);

private:
    void setSpecialItemCell(Tile tile);

    Node& layer_;
    const TilePlaces places_;
    const std::function<ItemId(Tile)> effectOf_;
    std::map<TileId, Node*> specialMapSigns_;
};
