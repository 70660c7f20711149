#include "engine/scene/touch.hpp"

#include "engine/base/guard.hpp"
#include "engine/scene/node.hpp"

#include <algorithm>
#include <utility>

// The second tap of a double one begins up to half a second later, and not quite at the same point.
static constexpr Millis HASTY_TAP = 500ms;
static constexpr float SAME_PLACE = 40;

static void collect(Node& node, Vec2 position, std::vector<Node*>& found)
{
    if (!node.visible())
        return;
    const Vec2 own = node.fromStage(position);
    if (node.clips() && !node.bounds().contains(own))
        return;
    const auto& children = node.children();
    auto child = children.rbegin();
    for (; child != children.rend() && (*child)->zOrder() >= 0; ++child)
        collect(**child, position, found);
    if (node.touchable() && node.hit(own))
        found.push_back(&node);
    for (; child != children.rend(); ++child)
        collect(**child, position, found);
}

std::vector<Node*> touchablesAt(Node& scene, Vec2 position)
{
    std::vector<Node*> found;
    collect(scene, position, found);
    return found;
}

Node& windowOf(Node& node)
{
    Node* window = &node;
    while (window->parent() && window->parent()->parent())
        window = window->parent();
    return *window;
}

// Goes through the widgets under a point, top first. One that keeps what it is offered hides it from all
// beneath, but for the containers that it stands in.
template<class Offer>
static void offerDown(Node& scene, Vec2 position, Offer offer)
{
    const std::vector<Node*> found = touchablesAt(scene, position);
    const std::vector<Weak<Node>> widgets(found.begin(), found.end());
    Weak<Node> keeper;
    for (const Weak<Node>& widget : widgets) {
        if (!widget || !widget->stage() || (keeper && !keeper->isInside(*widget)))
            continue;
        const Answer answer = offer(widget);
        if (answer == Answer::Keep && widget)
            keeper = widget;
    }
}

void Touches::begin(Node& scene, int finger, Vec2 position)
{
    cancel(finger);
    const auto running = std::make_shared<Running>();
    running->touch.finger = finger;
    running->touch.position = running->touch.previous = running->touch.start = position;
    running_.push_back(running);
    Weak<Node> claimer;
    bool isKept = false;
    offerDown(scene, position, [&](const Weak<Node>& widget) {
        if (claimer)
            return Answer::Keep;
        running->chain.push_back(widget);
        if (!isKept) { // before this touch itself closes anything
            running->window = &windowOf(*widget);
            running->widget = widget->name();
            running->isHasty = isHasty(position, *widget);
        }
        const Answer answer = tell(*running, widget, Phase::Began);
        isKept = isKept || answer == Answer::Keep;
        if (running->touch.claimed_)
            claimer = widget;
        return answer;
    });
    if (claimer)
        leaveTo(*running, claimer);
}

void Touches::move(int finger, Vec2 position)
{
    const RunningPtr running = find(finger);
    if (!running || running->touch.position == position)
        return;
    running->touch.previous = running->touch.position;
    running->touch.position = position;
    offer(*running, Phase::Moved);
}

void Touches::end(int finger)
{
    const RunningPtr running = find(finger);
    if (!running)
        return;
    running->since = now_;
    if (!running->isHasty)
        lastTap_ = running->touch.strayed(running->touch.reach()) ? nullptr : running;
    finish(finger, running->isHasty ? Phase::Cancelled : Phase::Ended);
}

void Touches::windowsChanged()
{
    for (const RunningPtr& running : running_) // a menu closes as soon as a finger comes down beside it
        running->windowsChanged = true;
    if (!lastTap_)
        return;
    lastTap_->since = now_;
    lastTap_->windowsChanged = true;
}

bool Touches::isHasty(Vec2 place, Node& widget) const
{
    if (!lastTap_ || now_ - lastTap_->since >= HASTY_TAP ||
        distance(place, lastTap_->touch.start) >= SAME_PLACE)
        return false;
    // A window that already lay there was just missed by the first tap.
    if (&windowOf(widget) != lastTap_->window.get())
        return lastTap_->windowsChanged || !lastTap_->window;
    // So was a widget beside the first one, but not another that now lies in its place.
    return widget.name() != lastTap_->widget && widget.hit(widget.fromStage(lastTap_->touch.start));
}

void Touches::cancel(int finger)
{
    finish(finger, Phase::Cancelled);
}

void Touches::cancelAll()
{
    while (!running_.empty())
        cancel(running_.back()->touch.finger);
}

void Touches::wheel(Node& scene, Vec2 position, Vec2 steps)
{
    WheelTurn turn;
    turn.position = position;
    turn.steps = steps;
    offerDown(scene, position, [&](const Weak<Node>& widget) {
        Answer answer = Answer::Keep;
        if (!turn.claimed_)
            guarded("the wheel", [&] { answer = widget->wheel(turn); });
        return answer;
    });
}

Touches::RunningPtr Touches::find(int finger) const
{
    const auto found =
        std::ranges::find_if(running_, [&](const auto& r) { return r->touch.finger == finger; });
    return found == running_.end() ? nullptr : *found;
}

void Touches::finish(int finger, Phase phase)
{
    const RunningPtr running = find(finger);
    if (!running)
        return;
    std::erase(running_, running);
    running->touch.previous = running->touch.position;
    offer(*running, phase);
}

Answer Touches::tell(Running& running, const Weak<Node>& node, Phase phase)
{
    if (!node || !node->stage())
        return Answer::Pass;
    running.touch.phase = phase;
    running.touch.claimed_ = false;
    Answer answer = Answer::Keep;
    guarded("a touch", [&] { answer = node->touch(running.touch); });
    return answer;
}

void Touches::offer(Running& running, Phase phase)
{
    const auto chain = running.chain;
    for (const Weak<Node>& node : chain) {
        const Answer answer = tell(running, node, phase);
        if (running.touch.claimed_ && phase == Phase::Moved)
            return leaveTo(running, node);
        if (answer == Answer::Pass)
            continue;
        if (phase == Phase::Moved)
            return;
        phase = Phase::Cancelled; // one has the end; the others beneath still hear that it is over
    }
}

void Touches::leaveTo(Running& running, const Weak<Node>& claimer)
{
    const auto chain = std::exchange(running.chain, {claimer});
    for (const Weak<Node>& node : chain)
        if (node.get() != claimer.get())
            tell(running, node, Phase::Cancelled);
}
