// What a node does over time: node.run(act::sequence(act::moveBy(0.3s, {0, 20}), act::removeSelf()));
// An action lives and ends with its node, runs while the node is on the stage, and goes on while it is
// hidden.
#pragma once

#include "engine/base/clock.hpp"
#include "engine/base/geometry.hpp"

#include <functional>
#include <memory>
#include <optional>
#include <vector>

class Node;

class Action
{
public:
    virtual ~Action() = default;
    // Moves the node on by `time`. When the action is over, gives back the time that it did not need.
    virtual std::optional<Seconds> advance(Node& node, Seconds time) = 0;
    // Ready to run once more from the beginning.
    virtual void rewind() = 0;
};
using ActionPtr = std::unique_ptr<Action>;

// How progress from 0 to 1 is bent.
using Ease = float (*)(float);
namespace ease {
float linear(float t);
float sineIn(float t);
float sineOut(float t);
float sineInOut(float t);
float quadIn(float t);
float quadOut(float t);
float backOut(float t);
float elasticOut(float t);
} // namespace ease

namespace act {

[[nodiscard]] ActionPtr delay(Seconds time);
[[nodiscard]] ActionPtr call(std::function<void()> then);
[[nodiscard]] ActionPtr show();
[[nodiscard]] ActionPtr hide();
[[nodiscard]] ActionPtr removeSelf();

[[nodiscard]] ActionPtr moveTo(Seconds time, Vec2 place, Ease ease = ease::linear);
[[nodiscard]] ActionPtr moveBy(Seconds time, Vec2 way, Ease ease = ease::linear);
// A cubic curve from where the node stands, all points in its parent's space.
[[nodiscard]] ActionPtr bezierTo(Seconds time, Vec2 control1, Vec2 control2, Vec2 place,
                                 Ease ease = ease::linear);
[[nodiscard]] ActionPtr scaleTo(Seconds time, float scale, Ease ease = ease::linear);
[[nodiscard]] ActionPtr scaleTo(Seconds time, Vec2 scale, Ease ease = ease::linear);
[[nodiscard]] ActionPtr rotateTo(Seconds time, float degrees, Ease ease = ease::linear);
[[nodiscard]] ActionPtr rotateBy(Seconds time, float degrees, Ease ease = ease::linear);
[[nodiscard]] ActionPtr fadeTo(Seconds time, float opacity, Ease ease = ease::linear);
[[nodiscard]] ActionPtr fadeIn(Seconds time);
[[nodiscard]] ActionPtr fadeOut(Seconds time);
// Each channel moves by so much, even beyond its limits, so that the opposite comes back exactly.
[[nodiscard]] ActionPtr tintBy(Seconds time, int red, int green, int blue);
// As a card turns about its upright axis: narrow at 90 degrees, mirrored at 180.
[[nodiscard]] ActionPtr turn(Seconds time, float fromDegrees, float toDegrees);
// Any other change: `apply` gets the bent progress from 0 to 1.
[[nodiscard]] ActionPtr animate(Seconds time, std::function<void(Node&, float)> apply,
                                Ease ease = ease::linear);

[[nodiscard]] ActionPtr sequence(std::vector<ActionPtr> steps);
[[nodiscard]] ActionPtr parallel(std::vector<ActionPtr> all);
[[nodiscard]] ActionPtr repeat(int times, ActionPtr action);
[[nodiscard]] ActionPtr forever(ActionPtr action);

template<class... Steps>
[[nodiscard]] ActionPtr sequence(ActionPtr first, Steps... rest)
{
    std::vector<ActionPtr> steps;
    steps.push_back(std::move(first));
    (steps.push_back(std::move(rest)), ...);
    return sequence(std::move(steps));
}
template<class... Others>
[[nodiscard]] ActionPtr parallel(ActionPtr first, Others... rest)
{
    std::vector<ActionPtr> all;
    all.push_back(std::move(first));
    (all.push_back(std::move(rest)), ...);
    return parallel(std::move(all));
}

} // namespace act
