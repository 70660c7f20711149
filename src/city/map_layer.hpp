// The land under the city, to be dragged and zoomed, with its layers: the ground, all that stands or walks on
// it, the signs over that, and what flies above.
#pragma once

#include "city/city_map.hpp"
#include "engine/map/map_view.hpp"

class Sprite;

class MapLayer : public MapView
{
public:
    MapLayer();
    [[nodiscard]] Node& floor() { return floor_; }
    // Buildings and figures, with the origin of their places in the land's corner. Who stands lower covers
    // who stands higher, by itself.
    [[nodiscard]] Node& buildLayer() { return buildLayer_; }
    // What buildings and groves say of themselves, above them all.
    [[nodiscard]] Node& signLayer() { return signs_; }
    [[nodiscard]] Node& skyLayer() { return sky_; }

    // The town grows in three steps, and the land with it.
    void setCenterLevel(int level);
    [[nodiscard]] int centerLevel() const { return centerLevel_; }
    [[nodiscard]] static std::vector<std::string> groundPictures(int centerLevel);
    // Those that can be seen when the city opens.
    [[nodiscard]] static std::vector<std::string> firstPictures(int centerLevel);

    // Puts a building's picture on its plot: pictures of one width have their ground at the same place.
    static void stand(Node& building, const CityPlot& plot);

protected:
    void onEnter() override;

private:
    void sortByDepth();

    Node& floor_;
    Node& buildLayer_;
    Node& signs_;
    Node& sky_;
    std::vector<Sprite*> ground_;
    int centerLevel_ = 0;
    Scoped sorting_;
};
