// Whatever lives in the scene of a world map: the source of its data, the cell menu, marches, bookmarks. It
// is made with the scene and ends with it. Its file registers it for the maps that have it, and no list names
// it:
//
//     class Marches : public MapFeature
//     {
//     public:
//         explicit Marches(WorldMapView& view) : MapFeature(view)
//         {
//             on<CellSelected>([this](const CellSelected& selected) { … });
//             world().skyLayer().make<Actor>(…).setPosition(world().placeOf(tile));
//         }
//     };
//     const OnMap<Marches> marches(ON_WORLD_MAP | ON_CROSS_MAP);
#pragma once

#include "display/buttons.hpp"
#include "kit/owner.hpp"
#include "kit/scene_parts.hpp"

class WorldMapView;

class MapFeature : public Owner
{
public:
    explicit MapFeature(WorldMapView& view) : world_(view) {}
    virtual ~MapFeature() = default;

protected:
    [[nodiscard]] WorldMapView& world() const { return world_; }
    // Whoever chooses a tile or taps a button of the display has given up what he had begun before: nothing
    // late must take the place of his choice, nor lie over the window that he has opened.
    void onOtherChoice(const std::function<void()>& giveUp);

private:
    WorldMapView& world_;
};

using MapFeatures = SceneParts<MapFeature, WorldMapView>;
template<class Feature>
using OnMap = MapFeatures::Registered<Feature>;

// The maps made of tiles, and those of them that a server fills.
inline constexpr unsigned ON_SERVED_MAPS = ON_WORLD_MAP | ON_CROSS_MAP;
inline constexpr unsigned ON_TILE_MAPS = ON_SERVED_MAPS | ON_STORY_MAP;
