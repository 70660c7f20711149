// The statue of the heroes, and the weather, another one at every visit.
#include "city/city_view.hpp"
#include "engine/draw/particles.hpp"
#include "engine/draw/sprite.hpp"
#include "engine/scene/stage.hpp"
#include "game/actors/effects.hpp"
#include "kit/chance.hpp"

namespace {

class Scenery : public CityFeature
{
public:
    using CityFeature::CityFeature;
    void build() override
    {
        addStatue();
        addWeather();
    }

private:
    void addStatue();
    void addWeather();
};
const InCity<Scenery> scenery;

void Scenery::addStatue()
{
    Sprite& statue = city().maplayer().buildLayer().make<Sprite>("building/statue");
    statue.setAnchor({0.5f, 0});
    statue.setPosition(cityMap().point("Button_servant") - Vec2{0, CITY_FIELD.height});
}

void Scenery::addWeather()
{
    constexpr Vec2 SUN{0.5f, 0.5f}; // in shares of the window
    constexpr Vec2 WIND{0.55f, 0.9f};
    const auto add = [this](std::unique_ptr<Node> weather, Vec2 where) {
        weather->setZOrder(city().maplayer().zOrder()); // above the land and below the display
        const auto place = [&weather = city().add(std::move(weather)), where](Size window) {
            weather.setSize(window);
            weather.setPosition({window.width * where.x, window.height * where.y});
        };
        place(city().size());
        keep(session().device.stage.resized.add(place));
    };
    switch (getRandom(3)) {
    case 1:
        return add(std::make_unique<Particles>("rain"), {});
    case 2:
        return add(createAnimation("scene_city_season_2-3", CitySummer), SUN);
    default:
        return add(createAnimation("scene_city_season_3_3", cityAutumn), WIND);
    }
}

} // namespace
