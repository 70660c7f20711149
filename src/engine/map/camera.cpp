#include "engine/map/camera.hpp"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr float LEAST_THROW = 5; // pixels a tick: what is slower doesn't glide
constexpr float LAST_STEP = 2;   // a glide this slow takes a double step and ends

bool within(Vec2 step, float limit)
{
    return std::abs(step.x) <= limit && std::abs(step.y) <= limit;
}

// A land that is smaller than the window lies in its middle.
float keptAxis(float corner, float land, float window)
{
    return land < window ? (window - land) / 2 : std::clamp(corner, window - land, 0.f);
}

Vec2 middle(Size window)
{
    return {window.width / 2, window.height / 2};
}

} // namespace

Camera CameraRules::kept(Camera camera, Size window) const
{
    if (!mayBeMiddle)
        camera.corner = {keptAxis(camera.corner.x, land.width * camera.zoom, window.width),
                         keptAxis(camera.corner.y, land.height * camera.zoom, window.height)};
    return camera;
}

Camera CameraRules::moved(Camera camera, Vec2 step, Size window) const
{
    const Camera next = kept({camera.corner + step, camera.zoom}, window);
    return mayBeMiddle && !mayBeMiddle(next.toLand(middle(window))) ? camera : next;
}

Camera CameraRules::zoomed(Camera camera, float zoom, Vec2 place, Size window) const
{
    const float allowed = std::clamp(zoom, farthest, nearest);
    return kept({place - camera.toLand(place) * allowed, allowed}, window);
}

Camera CameraRules::lookingAt(Vec2 onLand, float zoom, Size window) const
{
    return kept({middle(window) - onLand * zoom, zoom}, window);
}

void Glide::hold()
{
    held_ = true;
    thrown_ = false;
    dragged_ = speed_ = {};
}

void Glide::measure(float ticks)
{
    if (!(dragged_ == Vec2{}))
        thrown_ = true;
    // The mean of the last moments: who holds still before lifting the finger throws nothing.
    const Vec2 latest = dragged_ / ticks;
    speed_ = speed_ == Vec2{} ? latest : mix(latest, speed_, std::exp2(-ticks));
    dragged_ = {};
}

void Glide::release(bool resumes, float ticks)
{
    // It has left somewhere within the last frame: however slow that was, it weighs as one tick.
    if (!(dragged_ == Vec2{})) {
        dragged_ = dragged_ / ticks;
        measure(1);
    }
    held_ = false;
    if (thrown_)
        step_ = speed_;
    else if (!resumes)
        step_ = {};
    if (within(step_, LEAST_THROW))
        step_ = {};
}

Vec2 Glide::tick(float slowing)
{
    if (within(step_, LAST_STEP))
        return std::exchange(step_, Vec2{}) * 2;
    return step_ = step_ / slowing;
}

void Glide::came(Vec2 way, Vec2 step)
{
    constexpr float ROUNDING = 0.1f; // far out on a large land, a float is that coarse
    if (std::abs(way.x - step.x) > ROUNDING)
        step_.x = 0;
    if (std::abs(way.y - step.y) > ROUNDING)
        step_.y = 0;
}
