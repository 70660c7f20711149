#include "city/map_layer.hpp"

#include "engine/base/text.hpp"
#include "engine/draw/sprite.hpp"
#include "engine/scene/stage.hpp"

#include <utility>

namespace {

const CameraRules CITY_CAMERA{.land = CITY_LAND, .farthest = 0.75f, .nearest = 1.5f, .glideResumes = true};

constexpr int GROUND_ROWS = 6;
constexpr float GROUND_SIZE = CITY_LAND.width / GROUND_ROWS;
constexpr Seconds SORTING_PAUSE(0.2);

int lookOf(int centerLevel)
{
    if (centerLevel >= 15)
        return 3;
    return centerLevel >= 6 ? 2 : 1;
}

// Pictures are numbered row by row from the upper left.
Vec2 placeOfTile(int index)
{
    return {float(index % GROUND_ROWS) * GROUND_SIZE,
            float(GROUND_ROWS - 1 - index / GROUND_ROWS) * GROUND_SIZE};
}

// A node's feet are at the foot of its bounds; a quarter of its height stands for how far back they reach.
float depthOf(const Node& node)
{
    const Rect bounds = node.boundsInParent();
    return bounds.y + bounds.height / 4;
}

} // namespace

MapLayer::MapLayer()
    : MapView(CITY_CAMERA), floor_(land().make<Node>("floor")), buildLayer_(land().make<Node>("buildLayer")),
      signs_(land().make<Node>("signs")), sky_(land().make<Node>("sky"))
{
    for (Node* const layer : {&floor_, &buildLayer_, &signs_, &sky_})
        layer->setSize(CITY_LAND);
    for (int i = 0; i < GROUND_ROWS * GROUND_ROWS; ++i) {
        Sprite& picture = floor_.make<Sprite>();
        picture.setName(numbered("m", i + 1));
        picture.setPosition(placeOfTile(i));
        ground_.push_back(&picture);
    }
}

std::vector<std::string> MapLayer::groundPictures(int centerLevel)
{
    std::vector<std::string> names;
    for (int i = 1; i <= GROUND_ROWS * GROUND_ROWS; ++i)
        names.push_back(concat("city/neicheng_", lookOf(centerLevel), '_', i));
    return names;
}

std::vector<std::string> MapLayer::firstPictures(int centerLevel)
{
    const Vec2 center = cityMap().center();
    const Rect view{center.x - DESIGN_SIZE.width / 2, center.y - DESIGN_SIZE.height / 2, DESIGN_SIZE.width,
                    DESIGN_SIZE.height};
    const std::vector<std::string> all = groundPictures(centerLevel);
    std::vector<std::string> seen;
    for (int i = 0; i < int(all.size()); ++i) {
        const Vec2 corner = placeOfTile(i);
        if (view.overlaps({corner.x, corner.y, GROUND_SIZE, GROUND_SIZE}))
            seen.push_back(all[std::size_t(i)]);
    }
    return seen;
}

void MapLayer::setCenterLevel(int level)
{
    if (std::exchange(centerLevel_, level) == level)
        return;
    const std::vector<std::string> names = groundPictures(level);
    for (std::size_t i = 0; i < ground_.size(); ++i)
        ground_[i]->setPictureAndSize(names[i]);
}

void MapLayer::stand(Node& building, const CityPlot& plot)
{
    constexpr Vec2 RIM{40, -24}; // what a picture shows beyond its plot
    building.setAnchor({1, 0});
    building.setPosition(plot.corner + RIM);
}

void MapLayer::onEnter()
{
    MapView::onEnter();
    sorting_ = stage()->scheduler().every(SORTING_PAUSE, [this](Seconds) { sortByDepth(); });
    sortByDepth();
}

void MapLayer::sortByDepth()
{
    for (const NodePtr& node : buildLayer_.children())
        node->setZOrder(int(CITY_LAND.height - depthOf(*node)));
}
