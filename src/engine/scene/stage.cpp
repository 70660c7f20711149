#include "engine/scene/stage.hpp"

#include <utility>

Size stageSizeFor(Size window)
{
    if (window.width <= 0 || window.height <= 0)
        return DESIGN_SIZE;
    const float shape = window.width / window.height;
    if (shape < DESIGN_SIZE.width / DESIGN_SIZE.height)
        return {DESIGN_SIZE.width, DESIGN_SIZE.width / shape};
    return {DESIGN_SIZE.height * shape, DESIGN_SIZE.height};
}

Stage::Stage(const Clock& clock, Size size) : clock_(clock), last_(clock.elapsed()), size_(size)
{
    play(std::make_unique<Node>());
}

Stage::~Stage()
{
    touches_.cancelAll();
    leaving_ = true;
    scene_->exit();
    freeBuried();
    scene_->holder_ = nullptr; // from here on nothing waits
}

void Stage::play(NodePtr scene)
{
    if (next_)
        bury(std::move(next_));
    next_ = std::move(scene);
    if (leaving_)
        return; // shown by what the last scene does at its end: it comes in place of the one that was to come
    touches_.cancelAll();
    if (scene_) {
        leaving_ = true;
        scene_->exit();
        leaving_ = false;
        bury(std::move(scene_));
    }
    scene_ = std::move(next_);
    scene_->holder_ = this;
    scene_->setSize(size_);
    scene_->enter(*this);
    touches_.windowsChanged();
}

void Stage::resize(Size size)
{
    size_ = size;
    scene_->setSize(size);
    resized.call(size);
}

void Stage::advance()
{
    const Millis now = clock_.elapsed();
    const Seconds time = now - std::exchange(last_, now);
    for (const Weak<Node>& node : std::exchange(arrived_, {}))
        if (node && node->stage() == this)
            guarded("a new node", [&] { node->onShown(); });
    scheduler_.advance(time);
    jobs_.advance();
    advanceActions(time);
    freeBuried();
}

void Stage::bury(NodePtr node)
{
    node->holder_ = this;
    buried_.push_back(std::move(node));
}

void Stage::freeBuried()
{
    while (!buried_.empty())
        std::exchange(buried_, {}).clear(); // what is freed may bury more
}

void Stage::draw(Canvas& canvas) const
{
    scene_->draw(canvas);
}

void Stage::advanceActions(Seconds time)
{
    const std::size_t count = acting_.size();
    for (std::size_t i = 0; i < count; ++i) {
        if (Node* const node = acting_[i]) {
            node->advanceActions(time);
            if (acting_[i] && node->actions_->empty())
                unlistActing(*node);
        }
    }
    std::size_t kept = 0;
    for (Node* node : acting_) {
        if (!node)
            continue;
        node->actingIndex_ = int(kept);
        acting_[kept++] = node;
    }
    acting_.resize(kept);
}

void Stage::listActing(Node& node)
{
    if (node.actingIndex_ >= 0)
        return;
    node.actingIndex_ = int(acting_.size());
    acting_.push_back(&node);
}

void Stage::unlistActing(Node& node)
{
    if (node.actingIndex_ >= 0)
        acting_[std::size_t(std::exchange(node.actingIndex_, -1))] = nullptr;
}
