// What shimmers on river and sea. On high quality it is bent by waves that pass over it.
#include "city/city_view.hpp"
#include "data/settings_keys.hpp"
#include "engine/draw/shader.hpp"
#include "engine/draw/sprite.hpp"
#include "engine/scene/canvas.hpp"

namespace {

constexpr int GROUPS = 3, CELLS = 4; // a side: groups of the land, and cells of a group
constexpr float CELL_SIZE = CITY_LAND.width / (GROUPS * CELLS);
constexpr float TIME_WRAPS = 51200;

// `second` holds the waves' normals and values.x the time. The cells meet at their edges, since the eye is straight
// above every point, and the water lies still there.
const Shader WaterMapping(R"(
    highp float scroll = values.x * 0.01 * 0.05;
    vec3 normal = normalize(2.0 * texture(second, uv + vec2(-scroll, scroll)).rgb - 1.0);
    vec2 fromEdge = min(uv, 1.0 - uv);
    float bent = 0.5 * smoothstep(0.0, 0.15, min(fromEdge.x, fromEdge.y));
    return texture(picture, uv + bent * refract(vec3(0.0, 0.0, -1.0), normal, 0.7).xy);
)");

class WaterSprite : public Sprite
{
public:
    WaterSprite(std::string_view picture, std::shared_ptr<const Effect> waves)
        : Sprite(picture), waves_(std::move(waves))
    {}

protected:
    void paint(Canvas& canvas, const Transform& place, Colour colour) const override
    {
        canvas.useEffect(*waves_);
        Sprite::paint(canvas, place, colour);
        canvas.useEffect({});
    }

private:
    std::shared_ptr<const Effect> waves_;
};

// Both count from 0, row by row from the upper left.
Vec2 placeOf(int group, int cell)
{
    const int column = group % GROUPS * CELLS + cell % CELLS, row = group / GROUPS * CELLS + cell / CELLS;
    return {float(column) * CELL_SIZE, CITY_LAND.height - float(row + 1) * CELL_SIZE};
}

class Water : public CityFeature
{
public:
    explicit Water(CityView& theCity) : CityFeature(theCity)
    {
        Node& water = city().maplayer().floor().make<Node>("water");
        for (int group = 0; group < GROUPS * GROUPS; ++group)
            for (int cell = 0; cell < CELLS * CELLS; ++cell)
                if (const std::string name = concat("city/water-", group + 1, '-', cell + 1);
                    textures().has(name))
                    water.make<WaterSprite>(name, waves_).setPosition(placeOf(group, cell));
        if (!session().device.settings.get(keys::userHighQuality))
            return;
        *waves_ = {.shader = &WaterMapping, .texture = textures().picture("city/maping2").texture};
        every(0s, [this] { refreshWaterShader(); });
    }

private:
    void refreshWaterShader() const
    {
        float& timeParam = waves_->values[0];
        timeParam = timeParam < TIME_WRAPS ? timeParam + 1 : 0;
    }

    const std::shared_ptr<Effect> waves_ = std::make_shared<Effect>();
};
const InCity<Water> water;

} // namespace
