// What makes the land change by itself: the crops of the common fields, and the weather, another one at every
// visit.
#include "city/city_view.hpp"
#include "engine/draw/particles.hpp"
#include "engine/draw/sprite.hpp"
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
        if (!std::exchange(built_, true)) {
            addStatue();
            addWeather();
            keepFresh([this] { sow(); });
        }
    }

private:
    void addStatue();
    void addWeather();
    void sow();

    bool built_ = false;
    bool sown_ = false;
};
const InCity<Scenery> scenery;

void Scenery::addStatue()
{
    Sprite& statue = city().maplayer().buildLayer().make<Sprite>("building/statue");
    statue.setName("Button_servant");
    statue.setAnchor({0.5f, 0});
    statue.setPosition(cityMap().point("Button_servant") - Vec2{0, CITY_FIELD.height});
}

void Scenery::addWeather()
{
    const Vec2 middle = city().bounds().centre();
    std::unique_ptr<Node> weather;
    switch (getRandom(3)) {
    case 1:
        weather = std::make_unique<Particles>("rain");
        weather->setSize(city().size());
        break;
    case 2:
        weather = createAnimation("scene_city_season_2-3", CitySummer);
        weather->setPosition(middle);
        break;
    default:
        weather = createAnimation("scene_city_season_3_3", cityAutumn);
        weather->setPosition({middle.x + 70, city().size().height - 70});
    }
    weather->setZOrder(city().maplayer().zOrder()); // above the land and below the display
    city().add(std::move(weather));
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
