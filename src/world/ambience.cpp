// Now and then a cloud drifts over the map near where the player looks, and an eagle crosses it. There is at
// most one of each.
#include "data/player/guide.hpp"
#include "engine/base/text.hpp"
#include "engine/draw/sprite.hpp"
#include "game/actors/actor.hpp"
#include "kit/chance.hpp"
#include "world/world_view.hpp"

namespace {

constexpr Seconds PAUSE = 60s;
constexpr int CLOUDS_IN_1000 = 163;
constexpr float THIN = 0.45f; // what stands under a cloud is seen through it
constexpr float EAGLE_SPEED = 88;
constexpr Vec2 EAGLE_SHADOW{100, -100};
constexpr int EAGLE_BAND = 4; // tiles to each side

// Two numbers of tiles of which exactly one is odd. An odd one counts backwards.
struct Course
{
    explicit Course(int least)
    {
        int x = least + getRandom(10) - 1;
        int y = least + getRandom(10) - 1;
        if (x % 2 == 0 && y % 2 == 0)
            ++x;
        if (x % 2 == 1 && y % 2 == 1)
            ++y;
        tiles = {float(x), float(y)};
        sign = {x % 2 == 0 ? 1.f : -1.f, y % 2 == 0 ? 1.f : -1.f};
    }
    [[nodiscard]] Vec2 withSigns(Vec2 way) const { return {way.x * sign.x, way.y * sign.y}; }

    Vec2 tiles;
    Vec2 sign;
};

// A multiple whose shorter side exceeds the limit.
Vec2 getStart(Vec2 way, float limit)
{
    const float shorter = std::min(way.x, way.y);
    return shorter > 1 && shorter < limit ? way * (std::floor(limit / shorter) + 1) : way;
}

Vec2 getStartMax(Vec2 way)
{
    const float longer = std::max(way.x, way.y);
    if (std::min(way.x, way.y) <= 3 || longer <= 6)
        return way;
    return way / (longer > 9 ? 3 : 2);
}

// A way in tiles, on the land.
Vec2 onLand(Vec2 tiles)
{
    return {(tiles.x - tiles.y) * cellSize.width / 2, -(tiles.x + tiles.y) * cellSize.height / 2};
}

class Ambience : public MapFeature
{
public:
    explicit Ambience(WorldMapView& view) : MapFeature(view)
    {
        every(PAUSE, [this] {
            const bool isGuided = session().user.get<GuidePart>().isCurrentInGuideState;
            if (!cloud_ && !isGuided && getRandom(1000) <= CLOUDS_IN_1000)
                randCloud(world().placeOf(world().mCur()));
            if (!eagle_)
                eagMode(world().placeOf(world().mCur()));
        });
    }

private:
    void randCloud(Vec2 near)
    {
        const Course course(0);
        const Seconds time = 4s * course.tiles.length();
        Sprite& cloud = world().skyLayer().make<Sprite>("map/drifting-cloud");
        cloud_ = &cloud;
        cloud.setName("cloud");
        cloud.setAnchor({0.5f, 0.5f});
        cloud.setPosition(near + onLand(course.withSigns(
                                     {std::floor(course.tiles.x / 2), std::floor(course.tiles.y / 2)})));
        cloud.setOpacity(0);
        cloud.run(act::sequence(
            act::parallel(act::moveTo(0.8 * time, near + onLand(course.tiles * 0.8f)), act::fadeTo(2s, THIN)),
            act::parallel(act::moveTo(0.2 * time, near + onLand(course.tiles)), act::fadeOut(0.2 * time)),
            act::removeSelf()));
    }

    void eagMode(Vec2 near)
    {
        const Course course(1);
        const Vec2 leg = getStartMax(getStart(course.tiles, 3));
        Actor& eagle = world().skyLayer().make<Actor>("ying_fx");
        eagle_ = &eagle;
        eagle.setName("eagle");
        Actor& shadow = eagle.make<Actor>("ying_fxy");
        shadow.setPosition(EAGLE_SHADOW);
        eagle.setWalkingSpeed(EAGLE_SPEED);
        eagle.setPosition(near + onLand(course.withSigns(leg)));
        const float turn = getRandom(2) == 1 ? 1 : -1;
        fly(shadow, near + onLand(leg * turn), -onLand(course.withSigns(getStart(course.tiles, 8))));
    }

    // It goes on by `step` for as long as it arrives near the middle.
    void fly(Actor& shadow, Vec2 goal, Vec2 step)
    {
        const auto arrived = [this, &shadow, goal, step] {
            const float aside = std::abs(goal.x - world().placeOf(world().mCur()).x);
            if (aside < EAGLE_BAND * cellSize.width / 2)
                fly(shadow, goal + step, step);
            else
                eagle_->run(act::sequence(act::fadeOut(1s), act::removeSelf()));
        };
        eagle_->moveToPoint(goal, arrived, "dh");
        shadow.play(concat("dh", drawingOf(eagle_->direction()))); // it is mirrored with the eagle
    }

    Weak<Node> cloud_;
    Weak<Actor> eagle_;
};
const OnMap<Ambience> ambience(ON_TILE_MAPS);

} // namespace
