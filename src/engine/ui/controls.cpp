#include "engine/ui/controls.hpp"

#include "engine/draw/nine_slice.hpp"

#include <cmath>

CheckBox::CheckBox()
{
    setLook("check");
}

void CheckBox::setChecked(bool checked)
{
    checked_ = checked;
    setChosen(checked);
}

void CheckBox::onClicked()
{
    setChecked(!checked_);
    if (const auto call = change_)
        call(checked_);
}

Bar::Bar()
{
    setLook("bar-teal");
}

Bar::Bar(const Bar& other)
    : Panel(other), filling_(other.filling_ ? other.filling_->clone() : nullptr), margin_(other.margin_),
      least_(other.least_), percent_(other.percent_)
{}

void Bar::setLook(std::string_view name)
{
    Panel::setLook(name);
    if (const Style* const style = findStyle(name); style && !style->filling.empty()) {
        margin_ = style->margin;
        least_ = style->least;
        filling_ = std::make_unique<NineSlice>(style->filling);
        refreshFilling();
    }
}

void Bar::setPercent(float percent)
{
    percent_ = std::isfinite(percent) ? std::clamp(percent, 0.f, 100.f) : 0;
    refreshFilling();
}

float Bar::reached() const
{
    return margin_ + (size().width - 2 * margin_) * percent_ / 100;
}

void Bar::refreshFilling()
{
    if (!filling_)
        return;
    const float width = reached() - margin_;
    filling_->setVisible(width > 0);
    filling_->setPosition({margin_, margin_});
    // Narrower than its two round ends, it is squeezed: on a short bar they are a fifth of the way.
    filling_->setSize({std::max(width, least_), size().height - 2 * margin_});
    filling_->setScale({width > 0 && width < least_ ? width / least_ : 1, 1});
}

void Bar::onResize()
{
    Panel::onResize();
    refreshFilling();
}

void Bar::paint(Canvas& canvas, const Transform& place, Colour colour) const
{
    Panel::paint(canvas, place, colour);
    if (filling_)
        filling_->draw(canvas, place, colour);
}

Slider::Slider() : knob_(std::make_unique<Sprite>("ui/slider-knob"))
{
    knob_->setAnchor({0.5f, 0.5f});
    setEnabled(true);
}

Slider::Slider(const Slider& other)
    : Bar(other), knob_(other.knob_->clone()), lowest_(other.lowest_), highest_(other.highest_),
      value_(other.value_)
{}

void Slider::setHighest(int highest)
{
    highest_ = std::max(highest, 0);
    lowest_ = std::min(lowest_, highest_);
    setValue(value_);
}

void Slider::setLowest(int lowest)
{
    lowest_ = std::clamp(lowest, 0, highest_);
    setValue(value_);
}

void Slider::setValue(int value)
{
    value_ = std::clamp(value, lowest_, highest_);
    refreshFilling();
}

float Slider::reached() const
{
    const float inset = knob_->size().width / 2;
    const float share =
        highest_ > lowest_ ? float(value_ - lowest_) / float(highest_ - lowest_) : float(highest_ > 0);
    return inset + (size().width - 2 * inset) * share;
}

void Slider::paint(Canvas& canvas, const Transform& place, Colour colour) const
{
    Bar::paint(canvas, place, colour);
    knob_->setPosition({reached(), size().height / 2});
    knob_->draw(canvas, place, colour);
}

bool Slider::hit(Vec2 own) const
{
    const float above = std::max(0.f, SMALLEST_TOUCH - size().height) / 2;
    return Rect{0, -above, size().width, size().height + 2 * above}.contains(own);
}

void Slider::follow(Vec2 finger)
{
    const float inset = knob_->size().width / 2;
    const float way = std::max(1.f, size().width - 2 * inset);
    const float share = std::clamp((fromStage(finger).x - inset) / way, 0.f, 1.f);
    const int before = value_;
    setValue(lowest_ + int(std::lround(double(share) * (highest_ - lowest_))));
    if (value_ != before)
        if (const auto call = change_)
            call(value_);
}

Answer Slider::touch(Touch& touch)
{
    if (touch.phase == Phase::Began) {
        if ((!held_ || finger_ == touch.finger) && !locked()) {
            held_ = true;
            finger_ = touch.finger;
            dragging_ = false;
        }
        return Answer::Keep;
    }
    if (!held_ || touch.finger != finger_)
        return Answer::Keep;
    // Up and down it is a list around the slider that is meant.
    const Vec2 way = touch.moved();
    if (touch.phase == Phase::Moved && !dragging_ &&
        std::abs(way.x) > std::max(touch.reach(), std::abs(way.y))) {
        dragging_ = true;
        touch.claim();
    }
    const bool isMeant = dragging_ || (touch.phase == Phase::Ended && !touch.strayed(touch.reach()));
    if (isMeant && touch.phase != Phase::Cancelled)
        follow(touch.position);
    if (touch.phase == Phase::Moved)
        return isMeant ? Answer::Keep : Answer::Pass;
    held_ = false;
    if (const auto call = release_; call && isMeant)
        call(value_);
    return Answer::Keep;
}
