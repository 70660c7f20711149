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
      stopped_(other.stopped_), speed_(other.speed_), replacements_(other.replacements_)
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
    reported_ = 0;
    rebase(0);
    watch();
    return true;
}

void Armature::stop()
{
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

float Armature::poseTime() const
{
    const double length = Armature::length().count();
    const double time = played();
    return float(once_ ? std::min(time, length) : std::fmod(time, length));
}

void Armature::onEnter()
{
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

void Armature::onEvent(std::function<void(std::string_view)> call)
{
    event_ = std::move(call);
    watch();
}

void Armature::watch()
{
    if (movement_ >= 0 && (loop_ || end_ || event_) && !acting(WATCH))
        run(std::make_unique<ArmatureWatch>(), WATCH);
}

// Tells what has happened since the last frame; false when there is nothing more to come.
bool Armature::report()
{
    if (movement_ < 0 || stopped_)
        return false;
    const std::shared_ptr<const Figure> figure = figure_;
    const int movement = movement_;
    const Figure::Movement& running = figure->movements[std::size_t(movement)];
    const double length = running.length();
    const double now = once_ ? std::min(played(), length) : played();
    const Weak<Node> alive(this);
    // A call-back may end the node, or start something else.
    const auto goesOn = [&] { return alive && stage() && movement_ == movement && !stopped_; };

    while (reported_ < now) {
        double number = std::floor(reported_ / length);
        if ((number + 1) * length <= reported_) // the division has fallen a hair short of a whole number
            ++number;
        const double round = number * length, next = (number + 1) * length;
        const double until = std::min(now, next);
        const double from = std::exchange(reported_, until);
        for (const Figure::Event& event : running.events) {
            const double at = round + event.at;
            if (const auto call = event_; call && at >= from && at < until) {
                call(event.name);
                if (!goesOn())
                    return alive && stage() != nullptr;
            }
        }
        if (until < next)
            break;
        if (const auto call = loop_) {
            call();
            if (!goesOn())
                return alive && stage() != nullptr;
        }
    }
    if (!once_ || now < length)
        return true;
    if (const auto call = end_)
        call();
    return alive && playing();
}

// --- Drawing ---

void Armature::replacePart(std::string_view part, std::string_view picture)
{
    const auto index = figure_->partIndex(part);
    if (!index)
        return;
    std::erase_if(replacements_, [&](const Replacement& old) { return old.part == *index; });
    if (!picture.empty())
        replacements_.push_back({*index, &textures().picture(picture)});
}

Transform Armature::partPlace(std::string_view part) const
{
    const auto index = figure_->partIndex(part);
    if (!index || movement_ < 0)
        return {};
    const Figure::Movement& movement = figure_->movements[std::size_t(movement_)];
    const auto [key, share] = movement.moment(poseTime());
    for (const Figure::Slot& slot : movement.slots)
        if (slot.part == *index)
            return slot.keys.size() == 1
                       ? slot.still
                       : Figure::Key::between(slot.keys[key], slot.keys[key + 1], share).transform();
    return {};
}

void Armature::paint(Canvas& canvas, const Transform& place, Colour colour) const
{
    if (movement_ < 0)
        return;
    const Figure::Movement& movement = figure_->movements[std::size_t(movement_)];
    const auto [key, share] = movement.moment(poseTime());
    for (const Figure::Slot& slot : movement.slots) {
        const Figure::Part* part = &figure_->parts[slot.part];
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
        shade.a = std::uint8_t(float(colour.a) * std::min(clearness, 1.f) + 0.5f);
        const Picture* picture = part->picture;
        Rect where = part->where;
        Rect uv = part->uv;
        for (const Replacement& replacement : replacements_) {
            if (replacement.part != slot.part)
                continue;
            picture = replacement.picture;
            where = picture->drawnAround(part->middle);
            uv = picture->uv;
        }
        canvas.quad(picture->texture, place * pose, where, uv, shade);
    }
}
