#include "engine/ui/widget.hpp"

#include "engine/scene/stage.hpp"
#include "engine/ui/services.hpp"

#include <utility>

namespace {
constexpr std::string_view TAP = "tap";
}

void Widget::onClick(std::function<void()> call)
{
    click_ = std::move(call);
    refreshTouchable();
}

void Widget::onHold(std::function<void(bool)> call)
{
    hold_ = std::move(call);
    refreshTouchable();
}

void Widget::setEnabled(bool enabled)
{
    enabled_ = enabled;
    refreshTouchable();
    if (!enabled)
        setPressed(false);
}

void Widget::refreshTouchable()
{
    node().setTouchable(enabled());
}

Scoped Widget::lock()
{
    ++locks_;
    return Scoped([this, alive = Weak<Node>(&node())] {
        if (alive)
            --locks_;
    });
}

void Widget::lock(Seconds time)
{
    if (const Stage* const stage = node().stage())
        lockedUntil_ = std::max(lockedUntil_, stage->clock().elapsed() + std::chrono::ceil<Millis>(time));
}

bool Widget::locked() const
{
    const Stage* const stage = node().stage();
    const Millis now = stage ? stage->clock().elapsed() : Millis(0);
    for (const Node* place = &node(); place; place = place->parent())
        if (const auto* const widget = place->asWidget())
            if (widget->locks_ > 0 || (stage && widget->lockedUntil_ > now))
                return true;
    return false;
}

bool Widget::click()
{
    if (!enabled() || locked())
        return false;
    const bool acts = click_ || hold_;
    fire();
    return acts;
}

void Widget::playSound() const
{
    const std::string_view sound = sound_ ? std::string_view(*sound_) : TAP;
    if (!sound.empty() && uiServices().sound)
        uiServices().sound(sound);
}

void Widget::fire()
{
    const Weak<Node> alive(&node());
    const Stage* const stage = node().stage();
    if (click_ || sound_)
        playSound();
    onClicked();
    if (!alive || node().stage() != stage)
        return; // that has removed it
    if (const auto call = click_)
        call();
}

void Widget::setPressed(bool pressed)
{
    if (std::exchange(pressed_, pressed) == pressed)
        return;
    onPressed(pressed);
    if (const auto call = hold_)
        call(pressed);
}

Answer Widget::handleTouch(Touch& touch)
{
    const Answer answer = swallows_ ? Answer::Keep : Answer::Pass;
    if (touch.phase == Phase::Began) {
        // The same finger again: the widget was off the stage when it left.
        if ((finger_ == NO_FINGER || finger_ == touch.finger) && !locked()) {
            finger_ = touch.finger;
            setPressed(true);
        }
        return answer;
    }
    if (touch.finger != finger_)
        return touch.phase == Phase::Ended ? answer : Answer::Pass;

    const bool inside = node().hit(node().fromStage(touch.position));
    if (touch.phase == Phase::Moved) {
        setPressed(inside);
        return Answer::Pass; // a list around this widget decides whether it scrolls
    }
    finger_ = NO_FINGER;
    setPressed(false);
    if (touch.phase == Phase::Cancelled)
        return Answer::Pass;
    if (inside && enabled() && node().stage())
        fire();
    return answer;
}

void Widget::fit(std::optional<float> width, std::optional<float> height)
{
    const Size own = node().size();
    if (resized_ && placement_->across.fixed())
        width = own.width;
    if (resized_ && placement_->up.fixed())
        height = own.height;
    const bool resized = resized_;
    fitting_ = true;
    node().setSize({width.value_or(own.width), height.value_or(own.height)});
    fitting_ = false;
    resized_ = resized;
}

NodePtr copyOf(const Node& original)
{
    NodePtr twin = original.clone();
    twin->setVisible(true);
    auto* const widget = twin->asWidget();
    if (widget && widget->placement() && widget->placement()->skipped) {
        auto place = std::make_shared<Placement>(*widget->placement());
        place->skipped = false;
        widget->setPlacement(std::move(place));
    }
    return twin;
}
