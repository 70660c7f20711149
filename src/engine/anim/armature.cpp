/*
 * Plays the movements of a shared Figure, each armature keeping just its own place in time. That
 * place isn't counted up in frames: played() works it out from the stage's clock, starting from
 * played_ at since_, so whatever changes the pace has to call rebase() first. paint() turns it
 * into a pose, and report(), run by ArmatureWatch, into call-backs.
 */
#include "engine/anim/armature.hpp"

#include "engine/anim/figure.hpp"
#include "engine/scene/canvas.hpp"
#include "engine/scene/stage.hpp"

#include <utility>

namespace {

constexpr int WATCH = 7101;

} // namespace

// Only an armature with call-backs is looked at in every frame.
class ArmatureWatch : public Action
{
public:
    std::optional<Seconds> advance(Node& node, Seconds) override
    {
        return static_cast<Armature&>(node).report() ? std::nullopt : std::optional(Seconds(0));
    }
    void rewind() override {}
};

Armature::Armature(std::string_view figure) : figure_(loadFigure(figure))
{
    setPaints(true, figure_->reach);
}

Armature::~Armature() = default;

Armature::Armature(const Armature& other)
    : Node(other), figure_(other.figure_), movement_(other.movement_), once_(other.once_),
      stopped_(other.stopped_), speed_(other.speed_)
{}

bool Armature::exists(std::string_view figure)
{
    return hasFigure(figure);
}

// --- Playing ---

bool Armature::play(std::string_view movement, Repeat repeat)
{
    const Figure::Movement* const found = figure_->find(movement);
    return found && play(int(found - figure_->movements.data()), repeat);
}

bool Armature::play(int movement, Repeat repeat)
{
    if (movement < 0 || movement >= int(figure_->movements.size()))
        return false;
    movement_ = movement;
    once_ = repeat == Repeat::Once ||
            (repeat == Repeat::AsFile && figure_->movements[std::size_t(movement)].once);
    stopped_ = false;
    // Left at 5, say, the count would keep onLoop silent for the first five rounds of the new
    // movement.
    rounds_ = 0;
    rebase(0);
    watch();
    return true;
}

void Armature::stop()
{
    // Has to come before stopped_ is set, after which played() gives back the old played_.
    rebase(played());
    stopped_ = true;
}

bool Armature::playing() const
{
    return movement_ >= 0 && !stopped_ && !(once_ && played() >= length().count());
}

std::string_view Armature::movement() const
{
    return movement_ < 0 ? std::string_view() : figure_->movements[std::size_t(movement_)].name;
}

bool Armature::has(std::string_view movement) const
{
    return figure_->find(movement) != nullptr;
}

Seconds Armature::length() const
{
    return Seconds(movement_ < 0 ? 0 : figure_->movements[std::size_t(movement_)].length());
}

void Armature::setSpeed(float speed)
{
    // Books the time so far at the old speed: 2 s at speed 1 and then 1 s at speed 2 make 4 s, not
    // 6.
    rebase(played());
    speed_ = std::max(speed, 0.f);
}

double Armature::played() const
{
    if (!stage() || stopped_)
        return played_;
    return played_ + Seconds(stage()->clock().elapsed() - since_).count() * speed_;
}

void Armature::rebase(double played)
{
    played_ = played;
    since_ = stage() ? stage()->clock().elapsed() : Millis(0);
}

// A loop of 0.8 s is at 0.4 s after 2 s. Needs a movement, since without one the length is 0 and
// fmod gives no number.
float Armature::poseTime() const
{
    const double length = Armature::length().count();
    const double time = played();
    return float(once_ ? std::min(time, length) : std::fmod(time, length));
}

void Armature::onEnter()
{
    // Not played(): since_ is out of date here, and the time off the stage would be counted.
    rebase(played_);
    watch();
}

void Armature::onExit()
{
    rebase(played());
}

// --- Call-backs ---

void Armature::onLoop(std::function<void()> call)
{
    loop_ = std::move(call);
    watch();
}

void Armature::onEnd(std::function<void()> call)
{
    end_ = std::move(call);
    watch();
}

void Armature::watch()
{
    if (movement_ >= 0 && (loop_ || end_) && !acting(WATCH))
        run(std::make_unique<ArmatureWatch>(), WATCH);
}

// Tells what has happened since the last frame; false when there is nothing more to come.
bool Armature::report()
{
    if (movement_ < 0 || stopped_)
        return false;
    const int movement = movement_;
    const double length = Armature::length().count();
    const double now = once_ ? std::min(played(), length) : played();
    const Weak<Node> alive(this);
    const auto rounds = std::int64_t(now / length);
    // With a length of 0.8 s, 2.5 s make 3 rounds; if one was told, two calls follow. rounds_ is
    // set before them, as a call may start a movement and put it back to 0.
    for (std::int64_t left = rounds - std::exchange(rounds_, rounds); left > 0 && loop_; --left) {
        // A copy, as the call may replace loop_ or delete the armature; hence the check of alive
        // before any member is read again.
        const auto call = loop_;
        call();
        if (!alive || !stage())
            return false;
        if (movement_ != movement || stopped_)
            return true;
    }
    if (!once_ || now < length)
        return true;
    if (const auto call = end_)
        call();
    // The watch goes on only if the call has started a movement that still plays.
    return alive && playing();
}

// --- Drawing ---

void Armature::paint(Canvas& canvas, const Transform& place, Colour colour) const
{
    if (movement_ < 0)
        return;
    const Figure::Movement& movement = figure_->movements[std::size_t(movement_)];
    // One key and share do for all slots, as readMovement() lets in only slots with one key or one
    // for each time.
    const auto [key, share] = movement.moment(poseTime());
    for (const Figure::Slot& slot : movement.slots) {
        const Figure::Part& part = figure_->parts[slot.part];
        Transform pose = slot.still;
        float clearness = slot.keys.front().clearness;
        if (slot.keys.size() > 1) {
            const Figure::Key now = Figure::Key::between(slot.keys[key], slot.keys[key + 1], share);
            clearness = now.clearness;
            if (clearness > 0)
                pose = now.transform();
        }
        if (clearness <= 0)
            continue;
        Colour shade = colour;
        // The cap keeps the product within a byte; adding 0.5 rounds it, so half of 255 gives 128.
        shade.a = std::uint8_t(float(colour.a) * std::min(clearness, 1.f) + 0.5f);
        canvas.quad(part.picture->texture, place * pose, part.where, part.uv, shade);
    }
}
