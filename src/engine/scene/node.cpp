#include "engine/scene/node.hpp"

#include "engine/base/guard.hpp"
#include "engine/scene/canvas.hpp"
#include "engine/scene/stage.hpp"

#include <numbers>
#include <utility>

static thread_local std::uint64_t arrivals = 0; // of all nodes, for the order of equals

Node::Node() = default;
Node::~Node() = default;

Node::Node(const Node& other)
    : Tracked(), visible_(other.visible_), paints_(other.paints_), clips_(other.clips_),
      mirrored_(other.mirrored_), touchable_(other.touchable_), opacity_(other.opacity_),
      reach_(other.reach_), tint_(other.tint_), size_(other.size_), position_(other.position_),
      anchor_(other.anchor_), scale_(other.scale_), rotation_(other.rotation_), zOrder_(other.zOrder_),
      tag_(other.tag_), name_(other.name_)
{}

NodePtr Node::clone() const
{
    NodePtr twin = copy();
    for (const NodePtr& child : children())
        twin->add(child->clone());
    return twin;
}

Node& Node::add(NodePtr child)
{
    return take(std::move(child), ++arrivals);
}

Node& Node::addBefore(const Node& next, NodePtr child)
{
    const std::uint64_t place = next.arrival_;
    for (const NodePtr& other : children_)
        if (other->arrival_ >= place)
            ++other->arrival_;
    ++arrivals; // the last of them may have its number now
    unsorted_ = true;
    return take(std::move(child), place);
}

Node& Node::take(NodePtr child, std::uint64_t arrival)
{
    Node& kept = *child;
    kept.parent_ = this;
    kept.arrival_ = arrival;
    unsorted_ = unsorted_ || (!children_.empty() && children_.back()->zOrder_ > kept.zOrder_);
    children_.push_back(std::move(child));
    if (stage_)
        kept.enter(*stage_);
    onChildrenChanged();
    return kept;
}

void Node::remove()
{
    if (!parent_)
        return;
    const Node* root = parent_;
    while (root->parent_)
        root = root->parent_;
    Stage* const holder = root->holder_;
    NodePtr self = detach();
    if (holder && self)
        holder->bury(std::move(self));
}

void Node::removeChildren()
{
    while (!children_.empty())
        children_.back()->remove();
}

NodePtr Node::detach()
{
    if (!parent_)
        return nullptr;
    if (stage_)
        exit();
    if (!parent_)
        return nullptr; // what ended with the node has removed it already
    auto& siblings = parent_->children_;
    const auto place =
        std::ranges::find_if(siblings, [this](const NodePtr& node) { return node.get() == this; });
    NodePtr self = std::move(*place);
    siblings.erase(place);
    std::exchange(parent_, nullptr)->onChildrenChanged();
    return self;
}

const std::vector<NodePtr>& Node::children() const
{
    if (unsorted_)
        sortChildren();
    return children_;
}

void Node::sortChildren() const
{
    std::ranges::sort(children_, [](const NodePtr& a, const NodePtr& b) {
        return a->zOrder_ != b->zOrder_ ? a->zOrder_ < b->zOrder_ : a->arrival_ < b->arrival_;
    });
    unsorted_ = false;
}

Node* Node::find(std::string_view path) const
{
    const std::size_t slash = path.find('/');
    Node* const found = findBelow(path.substr(0, slash));
    return found && slash != path.npos ? found->find(path.substr(slash + 1)) : found;
}

Node* Node::findBelow(std::string_view name) const
{
    std::vector<const Node*> level{this};
    while (!level.empty()) {
        std::vector<const Node*> next;
        for (const Node* node : level) {
            for (const NodePtr& child : node->children()) {
                if (child->name_ == name)
                    return child.get();
                next.push_back(child.get());
            }
        }
        level = std::move(next);
    }
    return nullptr;
}

Node* Node::childByTag(int tag) const
{
    const auto found =
        std::ranges::find_if(children_, [tag](const NodePtr& child) { return child->tag_ == tag; });
    return found == children_.end() ? nullptr : found->get();
}

bool Node::isInside(const Node& ancestor) const
{
    const Node* node = this;
    while (node && node != &ancestor)
        node = node->parent_;
    return node != nullptr;
}

void Node::setZOrder(int order)
{
    if (order == zOrder_)
        return;
    zOrder_ = order;
    if (parent_)
        parent_->unsorted_ = true;
}

void Node::setSize(Size size)
{
    if (size == size_)
        return;
    change(size_, size);
    onResize();
    if (parent_)
        parent_->onChildrenChanged();
}

void Node::setVisible(bool visible)
{
    if (std::exchange(visible_, visible) != visible && parent_)
        parent_->onChildrenChanged();
}

bool Node::isShown() const
{
    return visible_ && opacity_ > 0 && (!parent_ || parent_->isShown());
}

void Node::moveAnchor(Vec2 anchor)
{
    const Vec2 place = local()({anchor.x * size_.width, anchor.y * size_.height});
    change(anchor_, anchor);
    setPosition(place);
}

Colour Node::tint() const
{
    const auto channel = [](int value) { return std::uint8_t(std::clamp(value, 0, 255)); };
    return {channel(tint_.r), channel(tint_.g), channel(tint_.b), 255};
}

void Node::changeTint(int red, int green, int blue)
{
    tint_ = {tint_.r + red, tint_.g + green, tint_.b + blue};
}

void Node::refreshLocal() const
{
    const float sx = mirrored_ ? -scale_.x : scale_.x;
    float cosine = 1;
    float sine = 0;
    if (rotation_ != 0) {
        const float angle = -rotation_ * std::numbers::pi_v<float> / 180;
        cosine = std::cos(angle);
        sine = std::sin(angle);
    }
    local_ = {cosine * sx, sine * sx, -sine * scale_.y, cosine * scale_.y, 0, 0};
    const Vec2 offset = local_({anchor_.x * size_.width, anchor_.y * size_.height});
    local_.tx = position_.x - offset.x;
    local_.ty = position_.y - offset.y;
    stale_ = false;
}

Transform Node::toStage() const
{
    return parent_ ? parent_->toStage() * local() : local();
}

void Node::draw(Canvas& canvas, const Transform& parent, Colour parentColour) const
{
    if (!visible_ || opacity_ <= 0)
        return;
    const Transform place = parent * local();
    const bool seen =
        (paints_ || clips_) &&
        canvas.shows(place.bounds({-reach_, -reach_, size_.width + 2 * reach_, size_.height + 2 * reach_}));
    if (children_.empty() && !seen)
        return;
    Colour colour = parentColour * tint();
    colour.a = std::uint8_t(float(parentColour.a) * opacity_ + 0.5f);
    if (clips_) {
        if (!seen)
            return;
        canvas.pushClip(place.bounds(bounds()));
    }
    auto child = children().begin();
    for (; child != children_.end() && (*child)->zOrder_ < 0; ++child)
        (*child)->draw(canvas, place, colour);
    if (paints_ && seen)
        paint(canvas, place, colour);
    for (; child != children_.end(); ++child)
        (*child)->draw(canvas, place, colour);
    if (clips_)
        canvas.popClip();
}

// What a node does when it enters or leaves may add, remove and reorder its siblings, or take their parent
// away. So both go through the children until none is left that has not heard it.
void Node::enter(Stage& stage)
{
    stage_ = &stage;
    if (actions_)
        stage.listActing(*this);
    for (bool again = true; std::exchange(again, false);)
        for (std::size_t i = 0; i < children_.size() && stage_; ++i)
            if (!children_[i]->stage_) {
                children_[i]->enter(stage);
                again = true;
            }
    if (!stage_)
        return;
    stage.arrived_.emplace_back(this);
    guarded("a node that enters", [this] { onEnter(); });
}

void Node::exit()
{
    if (std::exchange(leaving_, true))
        return; // onExit removes the node itself
    guarded("a node that leaves", [this] { onExit(); });
    stage_->unlistActing(*this);
    if (stage_->focus() == this)
        stage_->setFocus(nullptr);
    stage_ = nullptr;
    for (bool again = true; std::exchange(again, false);)
        for (std::size_t i = 0; i < children_.size(); ++i)
            if (children_[i]->stage_) {
                children_[i]->exit();
                again = true;
            }
    leaving_ = false;
}

void Node::run(ActionPtr action, int key)
{
    if (!actions_)
        actions_ = std::make_unique<Actions>();
    if (key != 0)
        stopAction(key);
    actions_->push_back({key, std::move(action)});
    if (stage_)
        stage_->listActing(*this);
}

void Node::stopActions()
{
    if (actions_)
        for (RunningAction& running : *actions_)
            running.action.reset();
}

void Node::stopAction(int key)
{
    if (actions_)
        for (RunningAction& running : *actions_)
            if (running.key == key)
                running.action.reset();
}

bool Node::acting() const
{
    return actions_ && std::ranges::any_of(*actions_, [](const auto& r) { return r.action != nullptr; });
}

bool Node::acting(int key) const
{
    return actions_ &&
           std::ranges::any_of(*actions_, [key](const auto& r) { return r.action && r.key == key; });
}

void Node::advanceActions(Seconds time)
{
    // Call-backs may start and stop actions of this very node; what they start has its first turn next frame.
    const std::size_t count = actions_->size();
    for (std::size_t i = 0; i < count && stage_; ++i) {
        const std::shared_ptr<Action> action = (*actions_)[i].action;
        if (action && action->advance(*this, time))
            (*actions_)[i].action.reset();
    }
    std::erase_if(*actions_, [](const RunningAction& running) { return !running.action; });
}
