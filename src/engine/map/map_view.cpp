#include "engine/map/map_view.hpp"

#include "engine/scene/stage.hpp"

#include <algorithm>
#include <cmath>

static constexpr float WHEEL_STEP = 0.05f; // of the zoom, for one notch
static constexpr Seconds WHEEL_EASE(0.06); // in which the zoom comes two thirds of the way

MapView::MapView(CameraRules rules) : rules_(std::move(rules)), land_(make<Node>("mNode"))
{
    land_.setSize(rules_.land);
    setTouchable(true);
}

void MapView::onEnter()
{
    frames_ = stage()->scheduler().every(Seconds(0), [this](Seconds time) { frame(time); });
}

void MapView::onExit()
{
    frames_.reset();
    fingers_.clear(); // it won't hear of their end
    glide_.stop();
}

// What lay in the middle stays there.
void MapView::onResize()
{
    const Size before = std::exchange(window_, size());
    lookAt(camera_.toLand({before.width / 2, before.height / 2}));
}

void MapView::setCamera(Camera camera)
{
    if (camera == camera_)
        return;
    camera_ = camera;
    land_.setPosition(camera.corner);
    land_.setScale(camera.zoom);
    if (const auto call = move_)
        call();
}

void MapView::lookAt(Vec2 onLand)
{
    setCamera(rules_.lookingAt(onLand, camera_.zoom, size()));
}

Scoped MapView::hold()
{
    ++holds_;
    return Scoped([map = Weak<MapView>(this)] {
        if (map)
            --map->holds_;
    });
}

// --- Journeys ---

void MapView::travelTo(Vec2 onLand, Report report, Journey journey)
{
    if (journey.waits && travelling()) {
        if (report)
            report(Arrival::Refused);
        return;
    }
    const float zoom = camera_.zoom;
    const Vec2 from = camera_.toLand(bounds().centre());
    const Vec2 to = rules_.lookingAt(onLand, zoom, size()).toLand(bounds().centre());
    startTravel({.place = [this, from, to, zoom](
                              float share) { return rules_.lookingAt(mix(from, to, share), zoom, size()); },
                 .length = Seconds(distance(from, to) * zoom / journey.speed),
                 .report = std::move(report)});
}

void MapView::zoomTo(float zoom, Seconds time, Report report)
{
    const float from = camera_.zoom;
    const Vec2 middle = camera_.toLand(bounds().centre());
    const auto place = [this, from, zoom, middle](float share) {
        return rules_.lookingAt(middle, from + (zoom - from) * share, size());
    };
    startTravel({.place = place, .length = time, .report = std::move(report)});
}

void MapView::startTravel(Travel travel)
{
    forgetFingers();
    glide_.stop();
    const Travel before = std::exchange(travel_, std::move(travel));
    if (before.report)
        before.report(Arrival::Replaced);
}

void MapView::frame(Seconds time)
{
    if (!travelling()) {
        followWheel(time);
        return glide(time);
    }
    travel_.passed += time;
    const bool there = travel_.passed >= travel_.length;
    setCamera(travel_.place(there ? 1.f : float(travel_.passed / travel_.length)));
    if (!there)
        return;
    const Travel done = std::exchange(travel_, {});
    if (done.report)
        done.report(Arrival::Arrived);
}

// --- Fingers ---

void MapView::glide(Seconds time)
{
    // Whole ticks, with what is over or missing kept for the next frame.
    ticksDue_ = std::min(ticksDue_ + time.count() * Glide::TICKS_A_SECOND, Glide::TICKS_A_SECOND);
    const int ticks = int(std::floor(ticksDue_ + 0.5));
    ticksDue_ -= ticks;
    lastFrame_ = stage()->clock().elapsed();
    if (ticks > 0 && !fingers_.empty())
        glide_.measure(float(ticks));
    for (int tick = 0; tick < ticks && !glide_.resting(); ++tick) {
        const Vec2 before = camera_.corner;
        const Vec2 step = glide_.tick(rules_.slowing);
        setCamera(rules_.moved(camera_, step, size()));
        glide_.came(camera_.corner - before, step);
    }
}

Answer MapView::touch(Touch& touch)
{
    switch (touch.phase) {
    case Phase::Began:
        fingerCame(touch);
        break;
    case Phase::Moved:
        fingerMoved(touch);
        break;
    default:
        fingerLeft(touch);
        break;
    }
    return Answer::Keep;
}

void MapView::fingerCame(const Touch& touch)
{
    if (travelling())
        return;
    wheeled_.reset();
    fingers_.push_back({touch.finger, fromStage(touch.position)});
    tapping_ = fingers_.size() == 1;
    dragged_ = dragged_ && !tapping_;
    glide_.hold();
    if (const auto call = touched_; call && tapping_)
        call(true);
}

void MapView::forgetFingers()
{
    const bool touched = !fingers_.empty();
    fingers_.clear();
    if (const auto call = touched_; call && touched)
        call(false);
}

void MapView::fingerMoved(Touch& touch)
{
    const auto finger = std::ranges::find(fingers_, touch.finger, &Finger::id);
    if (finger == fingers_.end())
        return;
    const Vec2 from = std::exchange(finger->place, fromStage(touch.position));
    if (holds_ > 0) {
        tapping_ = tapping_ && !touch.strayed();
        return;
    }
    if (fingers_.size() > 1) {
        touch.claim();
        if (rules_.farthest == rules_.nearest)
            return; // two fingers could only zoom
        beginDrag();
        const Finger& other = fingers_[finger == fingers_.begin() ? 1 : 0];
        return pinch(from, finger->place, other.place);
    }
    if (touch.strayed()) {
        touch.claim();
        tapping_ = false;
        beginDrag();
    }
    const Vec2 before = camera_.corner;
    setCamera(rules_.moved(camera_, finger->place - from, size()));
    glide_.drag(camera_.corner - before);
}

void MapView::beginDrag()
{
    if (const auto call = drag_; !std::exchange(dragged_, true) && call)
        call();
}

// What lay under both fingers stays under them.
void MapView::pinch(Vec2 from, Vec2 to, Vec2 other)
{
    const float spread = distance(from, other);
    const Vec2 middle = mix(to, other, 0.5f);
    Camera camera = rules_.moved(camera_, middle - mix(from, other, 0.5f), size());
    if (spread > 0)
        camera = rules_.zoomed(camera, camera.zoom * distance(to, other) / spread, middle, size());
    setCamera(camera);
}

void MapView::fingerLeft(const Touch& touch)
{
    const auto finger = std::ranges::find(fingers_, touch.finger, &Finger::id);
    if (finger == fingers_.end())
        return;
    const Vec2 place = finger->place;
    if (fingers_.size() > 1) {
        fingers_.erase(finger);
        glide_.hold(); // what is left of a pinch begins a drag of its own
        return;
    }
    forgetFingers();
    const bool tapped = tapping_ && touch.phase == Phase::Ended;
    const Seconds sinceFrame = stage()->clock().elapsed() - lastFrame_;
    glide_.release(rules_.glideResumes, std::max(1.f, float(sinceFrame.count() * Glide::TICKS_A_SECOND)));
    if (const auto call = tap_; call && tapped)
        call(camera_.toLand(place));
}

Answer MapView::wheel(WheelTurn& turn)
{
    turn.claim();
    if (!travelling() && holds_ == 0 && turn.steps.y != 0) {
        glide_.stop();
        const float zoom = (wheeled_ ? wheeled_->zoom : camera_.zoom) + turn.steps.y * WHEEL_STEP;
        wheeled_ = {std::clamp(zoom, rules_.farthest, rules_.nearest), fromStage(turn.position)};
    }
    return Answer::Keep;
}

void MapView::followWheel(Seconds time)
{
    constexpr float NEAR = 0.002f;
    if (!wheeled_)
        return;
    const Wheeled goal = *wheeled_;
    float left = (goal.zoom - camera_.zoom) * std::exp(-float(time / WHEEL_EASE));
    if (std::abs(left) < NEAR) {
        left = 0;
        wheeled_.reset();
    }
    setCamera(rules_.zoomed(camera_, goal.zoom - left, goal.place, size()));
}
