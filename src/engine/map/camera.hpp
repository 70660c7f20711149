// Which part of a land the window shows: a place and a zoom, as plain data. The rules of the land say how it
// may change; a node that follows it is in map_view.hpp.
#pragma once

#include "engine/base/geometry.hpp"

#include <functional>

struct Camera
{
    Vec2 corner; // where the land's lower left corner lies in the window
    float zoom = 1;

    [[nodiscard]] Vec2 toLand(Vec2 inWindow) const { return (inWindow - corner) / zoom; }
    [[nodiscard]] Vec2 toWindow(Vec2 onLand) const { return corner + onLand * zoom; }
    friend bool operator==(const Camera&, const Camera&) = default;
};

struct CameraRules
{
    Size land;
    float farthest = 1; // the limits of the zoom
    float nearest = 1;
    float slowing = 1.2f;      // a glide's step is divided by this, 60 times a second
    bool glideResumes = false; // a glide that a touch has stopped goes on if the touch didn't move
    // Whether this point of the land may lie in the middle of the window; a step that breaks it is refused
    // whole. Without it the land always covers the window, and slides along its edges.
    std::function<bool(Vec2 onLand)> mayBeMiddle{};

    // The nearest that the rules allow.
    [[nodiscard]] Camera kept(Camera camera, Size window) const;
    [[nodiscard]] Camera moved(Camera camera, Vec2 step, Size window) const;
    // What lies at `place` of the window stays there.
    [[nodiscard]] Camera zoomed(Camera camera, float zoom, Vec2 place, Size window) const;
    // With a point of the land in the middle of the window.
    [[nodiscard]] Camera lookingAt(Vec2 onLand, float zoom, Size window) const;
};

// How the land glides on after a finger has thrown it. It moves in ticks, so it feels alike at every frame
// rate.
class Glide
{
public:
    static constexpr double TICKS_A_SECOND = 60;

    void hold(); // a finger comes down: the land stands
    void drag(Vec2 step) { dragged_ += step; }
    // The speed of the finger that is down. So many ticks have passed since the last call: a slow frame
    // brings the way of them all at once.
    void measure(float ticks);
    // The finger leaves. Without a drag the glide that it had stopped goes on, or not.
    void release(bool resumes, float ticks);
    void stop() { *this = {}; }

    [[nodiscard]] Vec2 tick(float slowing); // how far the land glides in it
    // How far the land really came of that step: an edge ends the movement towards it.
    void came(Vec2 way, Vec2 step);
    [[nodiscard]] bool resting() const { return held_ || step_ == Vec2{}; }

private:
    bool held_ = false;
    bool thrown_ = false;
    Vec2 dragged_; // since the last measurement
    Vec2 speed_;   // of the finger, a tick
    Vec2 step_;    // of the land, a tick
};
