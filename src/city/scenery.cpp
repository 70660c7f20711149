// What makes the land change by itself: the crops of the common fields, and the weather, another one at every
// visit.
#include "city/city_view.hpp"
#include "engine/draw/particles.hpp"
#include "engine/draw/sprite.hpp"
#include "engine/scene/stage.hpp"
#include "game/actors/effects.hpp"
#include "kit/chance.hpp"

namespace {

constexpr int STAGES = 4; // of a field, from furrows to ripe corn
constexpr Seconds STAGE_TIME(8);
constexpr Seconds FADE(0.5);

class Scenery : public CityFeature
{
public:
    using CityFeature::CityFeature;
    void build() override
    {
        addStatue();
        addWeather();
        keepFresh([this] { sow(); });
    }

private:
    void addStatue();
    void addWeather();
    void sow();

    bool sown_ = false;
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

// A field passes through all its stages, for ever.
void grow(Sprite& field, int stage)
{
    field.setPictureAndSize(numbered("city/field-", stage));
    field.run(act::sequence(act::fadeIn(FADE), act::delay(STAGE_TIME), act::fadeOut(FADE),
                            act::call([&field, stage] { grow(field, stage % STAGES + 1); })));
}

void Scenery::sow()
{
    const Session& now = session();
    if (sown_ || now.user.city.buildingTypeNum(now.config, BUILDING_TYPE_FOOD) == 0)
        return;
    sown_ = true;
    int stage = getRandom(STAGES);
    for (const std::string_view name : {"arableland1", "arableland2"}) {
        Sprite& field = city().maplayer().floor().make<Sprite>();
        field.setName(name);
        field.setAnchor({0.5f, 0.5f});
        field.setPosition(cityMap().point(name));
        field.setOpacity(0);
        grow(field, stage);
        stage = stage % STAGES + 1;
    }
}

} // namespace
