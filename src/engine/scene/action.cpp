#include "engine/scene/action.hpp"

#include "engine/base/guard.hpp"
#include "engine/scene/node.hpp"

#include <numbers>

namespace ease {

constexpr float PI = std::numbers::pi_v<float>;

float linear(float t)
{
    return t;
}
float sineIn(float t)
{
    return 1 - std::cos(t * PI / 2);
}
float sineOut(float t)
{
    return std::sin(t * PI / 2);
}
float sineInOut(float t)
{
    return (1 - std::cos(t * PI)) / 2;
}
float quadIn(float t)
{
    return t * t;
}
float quadOut(float t)
{
    return t * (2 - t);
}

float backOut(float t)
{
    constexpr float OVERSHOOT = 1.70158f;
    const float left = t - 1;
    return left * left * ((OVERSHOOT + 1) * left + OVERSHOOT) + 1;
}

float elasticOut(float t)
{
    constexpr float PERIOD = 0.3f;
    if (t <= 0 || t >= 1)
        return t;
    return std::pow(2.f, -10 * t) * std::sin((t - PERIOD / 4) * 2 * PI / PERIOD) + 1;
}

} // namespace ease

namespace {

class Instant : public Action
{
public:
    explicit Instant(std::function<void(Node&)> effect) : effect_(std::move(effect)) {}
    std::optional<Seconds> advance(Node& node, Seconds time) override
    {
        effect_(node);
        return time;
    }
    void rewind() override {}

private:
    std::function<void(Node&)> effect_;
};

// A change over some time. `begin` looks at the node once and gives back what to do at each progress.
class Interval : public Action
{
public:
    using Apply = std::function<void(Node&, float)>;
    using Begin = std::function<Apply(Node&)>;

    Interval(Seconds length, Begin begin, Ease ease) : length_(length), begin_(std::move(begin)), ease_(ease)
    {}

    std::optional<Seconds> advance(Node& node, Seconds time) override
    {
        if (!apply_)
            apply_ = begin_(node);
        passed_ += time;
        const bool over = passed_ >= length_;
        apply_(node, over ? ease_(1) : ease_(float(passed_ / length_)));
        return over ? std::optional(passed_ - length_) : std::nullopt;
    }
    void rewind() override
    {
        passed_ = Seconds(0);
        apply_ = nullptr;
    }

private:
    Seconds length_;
    Seconds passed_{0};
    Begin begin_;
    Apply apply_;
    Ease ease_;
};

class Sequence : public Action
{
public:
    explicit Sequence(std::vector<ActionPtr> steps) : steps_(std::move(steps)) {}
    std::optional<Seconds> advance(Node& node, Seconds time) override
    {
        for (; current_ < steps_.size(); ++current_) {
            const auto left = steps_[current_]->advance(node, time);
            if (!left)
                return std::nullopt;
            time = *left;
            if (!node.stage())
                return std::nullopt; // the step took the node away: what follows is not to happen
        }
        return time;
    }
    void rewind() override
    {
        current_ = 0;
        for (const ActionPtr& step : steps_)
            step->rewind();
    }

private:
    std::vector<ActionPtr> steps_;
    std::size_t current_ = 0;
};

class Parallel : public Action
{
public:
    explicit Parallel(std::vector<ActionPtr> all) : all_(std::move(all)), left_(all_.size()) {}
    std::optional<Seconds> advance(Node& node, Seconds time) override
    {
        bool over = true;
        Seconds spare = time;
        for (std::size_t i = 0; i < all_.size() && node.stage(); ++i) {
            if (!left_[i])
                left_[i] = all_[i]->advance(node, time);
            else
                *left_[i] += time;
            over = over && left_[i];
            spare = std::min(spare, left_[i].value_or(Seconds(0)));
        }
        return over ? std::optional(spare) : std::nullopt;
    }
    void rewind() override
    {
        left_.assign(all_.size(), std::nullopt);
        for (const ActionPtr& action : all_)
            action->rewind();
    }

private:
    std::vector<ActionPtr> all_;
    std::vector<std::optional<Seconds>> left_; // time since each one's end
};

class Repeat : public Action
{
public:
    static constexpr int FOREVER = -1;
    Repeat(int times, ActionPtr action) : times_(times), action_(std::move(action)) {}
    std::optional<Seconds> advance(Node& node, Seconds time) override
    {
        // A device may have slept for a week: nobody waits until a pulse has made up for a million rounds.
        if (times_ == FOREVER)
            time = std::min(time, Seconds(1min));
        while (done_ != times_) {
            const auto left = action_->advance(node, time);
            if (!left || !node.stage())
                return std::nullopt;
            ++done_;
            action_->rewind();
            if (times_ == FOREVER && *left == time)
                return std::nullopt; // a round that takes no time runs once a frame
            time = *left;
        }
        return time;
    }
    void rewind() override
    {
        done_ = 0;
        action_->rewind();
    }

private:
    int times_;
    int done_ = 0;
    ActionPtr action_;
};

ActionPtr instant(std::function<void(Node&)> effect)
{
    return std::make_unique<Instant>(std::move(effect));
}
ActionPtr interval(Seconds time, Interval::Begin begin, Ease ease)
{
    return std::make_unique<Interval>(time, std::move(begin), ease);
}

// From what the node has when the action begins to what `target` makes of it.
template<class Value, class Get, class Set, class Target>
ActionPtr glide(Seconds time, Ease ease, Get get, Set set, Target target)
{
    return interval(
        time,
        [=](Node& node) -> Interval::Apply {
            const Value from = get(node);
            const Value to = target(from);
            return [=](Node& moving, float t) { set(moving, from + (to - from) * t); };
        },
        ease);
}

template<class Target>
ActionPtr glidePosition(Seconds time, Ease ease, Target target)
{
    return glide<Vec2>(
        time, ease, [](const Node& node) { return node.position(); },
        [](Node& node, Vec2 place) { node.setPosition(place); }, target);
}

template<class Target>
ActionPtr glideRotation(Seconds time, Ease ease, Target target)
{
    return glide<float>(
        time, ease, [](const Node& node) { return node.rotation(); },
        [](Node& node, float degrees) { node.setRotation(degrees); }, target);
}

} // namespace

namespace act {

ActionPtr delay(Seconds time)
{
    return interval(
        time, [](Node&) { return [](Node&, float) {}; }, ease::linear);
}
ActionPtr call(std::function<void()> then)
{
    return instant([then = std::move(then)](Node&) { guarded("an action", then); });
}
ActionPtr show()
{
    return instant([](Node& node) { node.setVisible(true); });
}
ActionPtr hide()
{
    return instant([](Node& node) { node.setVisible(false); });
}
ActionPtr removeSelf()
{
    return instant([](Node& node) { node.remove(); });
}

ActionPtr moveTo(Seconds time, Vec2 place, Ease ease)
{
    return glidePosition(time, ease, [place](Vec2) { return place; });
}
ActionPtr moveBy(Seconds time, Vec2 way, Ease ease)
{
    return glidePosition(time, ease, [way](Vec2 from) { return from + way; });
}
ActionPtr bezierTo(Seconds time, Vec2 control1, Vec2 control2, Vec2 place, Ease ease)
{
    return interval(
        time,
        [=](Node& node) -> Interval::Apply {
            const Vec2 from = node.position();
            return [=](Node& moving, float t) {
                const float s = 1 - t;
                moving.setPosition(from * (s * s * s) + control1 * (3 * s * s * t) +
                                   control2 * (3 * s * t * t) + place * (t * t * t));
            };
        },
        ease);
}
ActionPtr scaleTo(Seconds time, float scale, Ease ease)
{
    return scaleTo(time, Vec2{scale, scale}, ease);
}
ActionPtr scaleTo(Seconds time, Vec2 scale, Ease ease)
{
    return glide<Vec2>(
        time, ease, [](const Node& node) { return node.scale(); },
        [](Node& node, Vec2 value) { node.setScale(value); }, [scale](Vec2) { return scale; });
}
ActionPtr rotateTo(Seconds time, float degrees, Ease ease)
{
    return glideRotation(time, ease, [degrees](float) { return degrees; });
}
ActionPtr rotateBy(Seconds time, float degrees, Ease ease)
{
    return glideRotation(time, ease, [degrees](float from) { return from + degrees; });
}
ActionPtr fadeTo(Seconds time, float opacity, Ease ease)
{
    return glide<float>(
        time, ease, [](const Node& node) { return node.opacity(); },
        [](Node& node, float value) { node.setOpacity(value); }, [opacity](float) { return opacity; });
}
ActionPtr fadeIn(Seconds time)
{
    return fadeTo(time, 1);
}
ActionPtr fadeOut(Seconds time)
{
    return fadeTo(time, 0);
}

ActionPtr tintBy(Seconds time, int red, int green, int blue)
{
    return interval(
        time,
        [=](Node&) -> Interval::Apply {
            return [=, r = 0, g = 0, b = 0](Node& node, float t) mutable {
                const auto share = [t](int whole) { return int(std::lround(float(whole) * t)); };
                node.changeTint(share(red) - r, share(green) - g, share(blue) - b);
                r = share(red);
                g = share(green);
                b = share(blue);
            };
        },
        ease::linear);
}

ActionPtr turn(Seconds time, float fromDegrees, float toDegrees)
{
    const auto cosine = [](float degrees) { return std::cos(degrees * std::numbers::pi_v<float> / 180); };
    return interval(
        time,
        [=](Node& node) -> Interval::Apply {
            const float before = cosine(fromDegrees);
            const float width = std::abs(before) > 0.01f ? node.scale().x / before : node.scale().y;
            return [=](Node& moving, float t) {
                const float degrees = fromDegrees + (toDegrees - fromDegrees) * t;
                moving.setScale({width * cosine(degrees), moving.scale().y});
            };
        },
        ease::linear);
}

ActionPtr animate(Seconds time, std::function<void(Node&, float)> apply, Ease ease)
{
    return interval(
        time, [apply = std::move(apply)](Node&) { return apply; }, ease);
}

ActionPtr sequence(std::vector<ActionPtr> steps)
{
    return std::make_unique<Sequence>(std::move(steps));
}
ActionPtr parallel(std::vector<ActionPtr> all)
{
    return std::make_unique<Parallel>(std::move(all));
}
ActionPtr repeat(int times, ActionPtr action)
{
    return std::make_unique<Repeat>(times, std::move(action));
}
ActionPtr forever(ActionPtr action)
{
    return std::make_unique<Repeat>(Repeat::FOREVER, std::move(action));
}

} // namespace act
