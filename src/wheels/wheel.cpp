#include "wheels/wheel.hpp"

#include "kit/chance.hpp"
#include "kit/pieces.hpp"

namespace wheels {
namespace {

constexpr float FULL_TURN = 360;
constexpr Seconds LIGHTS_UP = 0.5s, GOES_OUT = 0.2s;
constexpr int FADING = 1;

} // namespace

Wheel::Wheel(Panel& panel, const WheelKind& kind, ItemAmounts prizes)
    : form_(panel), kind_(kind), prizes_(std::move(prizes))
{
    for (int slot = 0; slot < kind.slots; ++slot) {
        Panel& cell = Form(form_.the(numbered("Node_", slot + 1))).the("Button_item");
        if (std::size_t(slot) < prizes_.size())
            showItem(cell, prizes_[std::size_t(slot)].first, prizes_[std::size_t(slot)].second);
        else
            showNoItem(cell);
        lightOf(slot).setOpacity(0);
    }
}

void Wheel::spinTo(const Prize& prize, std::function<void()> stopped)
{
    turning_ = true;
    if (lit_)
        lightOf(*lit_).run(act::sequence(act::fadeOut(GOES_OUT), act::hide()), FADING);
    lit_ = getIndexByItemId(prize);

    Panel& plate = form_.the("Panel_plate");
    plate.run(rotationAnim(-FULL_TURN));
    const auto untouchable = std::make_shared<Scoped>(plate.lock());
    const auto rotationAnimEnd = [this, untouchable, then = std::move(stopped)] {
        untouchable->reset();
        turning_ = false;
        if (lit_)
            lightOf(*lit_).run(act::sequence(act::show(), act::fadeIn(LIGHTS_UP)), FADING);
        then();
    };
    ActionPtr landing = lit_ ? rotationToTarget(*lit_) : act::delay(0s);
    form_.the<Node>("Image_pointer")
        .run(act::sequence(rotationAnim(FULL_TURN), std::move(landing), act::call(rotationAnimEnd)));
}

// One item may lie on the wheel in several amounts; doubled prizes have an amount that no slot shows.
std::optional<int> Wheel::getIndexByItemId(const Prize& prize) const
{
    const auto shown = std::span(prizes_).first(std::min(prizes_.size(), std::size_t(kind_.slots)));
    auto found = std::ranges::find(shown, prize);
    if (found == shown.end())
        found = std::ranges::find(shown, prize.first, &Prize::first);
    return found == shown.end() ? std::nullopt : std::optional(int(found - shown.begin()));
}

ActionPtr Wheel::rotationAnim(float degrees) const
{
    std::vector<ActionPtr> turns;
    for (const float time : kind_.turns)
        turns.push_back(act::rotateBy(Seconds(time), degrees));
    return act::sequence(std::move(turns));
}

// Always forwards: a whole turn where the same slot wins again.
ActionPtr Wheel::rotationToTarget(int target)
{
    const int steps = target > preIndex_ ? target - preIndex_ : kind_.slots - preIndex_ + target;
    const int size = getRandom(kind_.offsets) - 1, offset = size % 2 == 0 ? -size : size;
    const float degrees = float(steps) * FULL_TURN / float(kind_.slots) + float(offset - lastRotationOff_);
    preIndex_ = target;
    lastRotationOff_ = offset;
    return act::rotateBy(kind_.landing, degrees);
}

Node& Wheel::lightOf(int slot) const
{
    return Form(form_.the(numbered("Node_", slot + 1))).the("Image_night");
}

} // namespace wheels
