#include "city/buildings/on_plot.hpp"

#include "city/building_pictures.hpp"
#include "city/city_view.hpp"
#include "engine/base/text.hpp"
#include "engine/ui/layout.hpp"
#include "model/plots.hpp"

OnPlot::OnPlot(CityView& city, const CityPlot& plot, std::string_view name, std::string_view signs)
    : plot_(&plot), picture_(&city.maplayer().buildLayer().make<Image>()),
      signs_(&city.maplayer().signLayer().add(loadLayout(signs)))
{
    picture_->setName(concat(name, '_', plot.index.number()));
    picture_->setHitsPicture(true);
    signs_->setName(concat("signs_", plot.index.number()));
    signs_->setAnchor({0, 0});
}

void OnPlot::show(std::string_view picture)
{
    picture_->setPictureAndSize(picture);
    MapLayer::stand(*picture_, *plot_);
    const Rect place = picture_->boundsInParent();
    signs_->setPosition({place.x, place.y});
    doLayout(*signs_, picture_->size());
}

void OnPlot::remove() const
{
    picture_->remove();
    signs_->remove();
}

Node* badgeOver(std::string_view type, std::string_view layout)
{
    const PlotId plot = plotOf(type);
    const Node* const signs = plot ? buildingSigns(plot) : nullptr;
    Node* const badge = signs ? signs->find(layout) : nullptr;
    return badge || !signs ? badge : &signs->find("Panel_badges")->add(loadLayout(layout));
}

void bob(Node& bubble)
{
    if (bubble.acting())
        return;
    constexpr Vec2 HEIGHT{0, 12};
    bubble.run(act::forever(act::sequence(act::moveBy(1.5s, HEIGHT, ease::sineInOut),
                                          act::moveBy(1.5s, HEIGHT * -1, ease::sineInOut))));
}
