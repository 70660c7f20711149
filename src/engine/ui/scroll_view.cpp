#include "engine/ui/scroll_view.hpp"

#include "engine/draw/nine_slice.hpp"
#include "engine/scene/stage.hpp"

#include <cmath>
#include <utility>

namespace {

enum ActionKey
{
    GLIDE = 7001,
    SCROLL,
};

constexpr float PUSH = 0.325f;       // a finger's speed carries on for so many seconds
constexpr float RETURN_TIME = 0.09f; // the glide's time while it springs back
constexpr float STOPPING_SPEED = 12; // units a second
constexpr float CATCHING_SPEED = 150;
constexpr float WHEEL_STEP = 72;
constexpr float BAR_WIDTH = 12;
constexpr float BAR_MARGIN = 4;
constexpr float BAR_ROOM = BAR_WIDTH + 2 * BAR_MARGIN;
constexpr float THIN_BAR = 6; // below a strip, over the edge of its cells
constexpr float SMALLEST_THUMB = 40;

} // namespace

// Grows with its children, and tells the view around it.
class ScrollContent : public Panel
{
public:
    ScrollContent() = default;

    // Keeps the rows clear of the bar. True when that has changed their room.
    bool makeRoomForBar(bool shown)
    {
        if (shown == padWithoutBar_.has_value() || (shown && pad().right >= BAR_ROOM))
            return false;
        Edges pad = this->pad();
        pad.right = shown ? BAR_ROOM : *padWithoutBar_;
        padWithoutBar_ = shown ? std::optional(this->pad().right) : std::nullopt;
        setPad(pad);
        arrange();
        return true;
    }

protected:
    ScrollContent(const ScrollContent&) = default;
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new ScrollContent(*this)); }
    void onChildrenChanged() override
    {
        Panel::onChildrenChanged();
        if (auto* const view = dynamic_cast<ScrollView*>(parent()))
            view->fitContent();
    }

private:
    std::optional<float> padWithoutBar_; // at the right
};

// A mouse can drag its thumb, and a press beside it brings it there. Fingers move the rows instead.
class ScrollBar : public Node
{
public:
    explicit ScrollBar(ScrollView& view)
        : view_(view), track_(make<NineSlice>("ui/scroll")), thumb_(make<NineSlice>("ui/scroll-thumb"))
    {
        setZOrder(1);
    }

    // `share` of the whole can be seen, and `passed` of what can't lies before it. It lies along the longer
    // side.
    void show(const Rect& place, float share, float passed)
    {
        setPosition(place.origin());
        setSize(place.size());
        track_.setSize(place.size());
        const bool lies = place.width > place.height;
        setTouchable(!lies); // too thin for a finger, and the cells are beneath
        const float whole = lies ? place.width : place.height;
        const float length = std::min(whole, std::max(SMALLEST_THUMB, whole * share));
        const float before = (whole - length) * std::clamp(passed, 0.f, 1.f);
        thumb_.setSize(lies ? Size{length, place.height} : Size{place.width, length});
        thumb_.setPosition(lies ? Vec2{before, 0} : Vec2{0, whole - length - before});
    }

    [[nodiscard]] bool hit(Vec2 own) const override
    {
        return Rect{-BAR_MARGIN, 0, BAR_ROOM, size().height}.contains(own);
    }
    Answer touch(Touch& touch) override
    {
        if (touch.finger != MOUSE)
            return Answer::Pass;
        const float place = fromStage(touch.position).y;
        const Rect thumb = thumb_.boundsInParent();
        if (touch.phase == Phase::Began) {
            touch.claim(); // the rows don't move with it
            const bool onThumb = place >= thumb.y && place <= thumb.top();
            grip_ = onThumb ? place - thumb.y : thumb.height / 2;
        }
        const float way = size().height - thumb.height;
        if (way > 0 && (touch.phase == Phase::Began || touch.phase == Phase::Moved))
            view_.scrollTo({view_.offset().x, view_.furthest().y * (1 - (place - grip_) / way)});
        return Answer::Keep;
    }

private:
    ScrollView& view_;
    NineSlice& track_;
    NineSlice& thumb_;
    float grip_ = 0; // how far above its lower end the thumb is held
};

class ScrollGlide : public Action
{
public:
    std::optional<Seconds> advance(Node& node, Seconds time) override
    {
        if (static_cast<ScrollView&>(node).glide(float(time.count())))
            return std::nullopt;
        return Seconds(0);
    }
    void rewind() override {}
};

ScrollView::ScrollView(Direction direction) : direction_(direction)
{
    setClips(true);
    setEnabled(true);
    content_ = &make<ScrollContent>();
}

ScrollView::ScrollView(const ScrollView& other)
    : Panel(other), direction_(other.direction_), contentSize_(other.contentSize_), bounces_(other.bounces_),
      barWanted_(other.barWanted_), glideTime_(other.glideTime_), tapReach_(other.tapReach_)
{}

void ScrollView::onChildrenChanged()
{
    if (!content_) // a copy gets its children one after the other
        for (const NodePtr& child : children())
            if (auto* const content = dynamic_cast<ScrollContent*>(child.get()))
                content_ = content;
}

void ScrollView::setContentSize(Size size)
{
    contentSize_ = size;
    fitContent();
}

void ScrollView::onResize()
{
    Panel::onResize();
    fitContent();
}

Size ScrollView::wantedContent() const
{
    if (contentSize_)
        return *contentSize_;
    if (content_->flow().order != Order::Free)
        return content_->contentsSize();
    Size needed;
    for (const NodePtr& child : content_->children()) {
        const auto* const widget = child->asWidget();
        const Placement* const placement = widget ? widget->placement() : nullptr;
        if (!child->visible() || !placement || placement->skipped)
            continue;
        const float left = placement->across.near ? placement->across.near->units : 0;
        const float top = placement->up.far ? placement->up.far->units : 0;
        needed.width = std::max(needed.width, left + child->size().width);
        needed.height = std::max(needed.height, top + child->size().height);
    }
    const Edges& pad = content_->pad();
    return {needed.width + pad.left + pad.right, needed.height + pad.top + pad.bottom};
}

void ScrollView::fitContent()
{
    if (!content_ || std::exchange(fitting_, true))
        return;
    // First as wide as the view, then as long as what that makes of the contents.
    const Size view = size();
    const auto fitOnce = [&] {
        const Size wanted = wantedContent();
        content_->setSize(
            {direction_ == Direction::Vertical ? view.width : std::max(view.width, wanted.width),
             direction_ == Direction::Horizontal ? view.height : std::max(view.height, wanted.height)});
    };
    fitOnce();
    fitOnce();
    const bool scrolls = barWanted_ && direction_ == Direction::Vertical && furthest().y > 0.5f;
    if (static_cast<ScrollContent*>(content_)->makeRoomForBar(scrolls)) {
        fitOnce();
        fitOnce();
    }
    fitting_ = false;
    moveTo(acting(GLIDE) || dragging_ ? offset_ : within(offset_));
}

Vec2 ScrollView::furthest() const
{
    return {std::max(0.f, content_->size().width - size().width),
            std::max(0.f, content_->size().height - size().height)};
}

Vec2 ScrollView::within(Vec2 offset) const
{
    const Vec2 end = furthest();
    return {std::clamp(offset.x, 0.f, end.x), std::clamp(offset.y, 0.f, end.y)};
}

bool ScrollView::atEnd() const
{
    return distance(within(offset_), furthest()) < 1;
}

void ScrollView::moveTo(Vec2 offset)
{
    const bool moved = std::exchange(offset_, offset) != offset;
    content_->setPosition({-offset.x, size().height - content_->size().height + offset.y});
    refreshBar();
    onMoved();
    if (moved)
        if (const auto call = scrolled_)
            call(offset_);
}

void ScrollView::refreshBar()
{
    const bool lies = direction_ == Direction::Horizontal;
    const float end = lies ? furthest().x : furthest().y;
    const bool needed = barWanted_ && direction_ != Direction::Both && end > 0.5f;
    if (needed && !bar_)
        bar_ = &make<ScrollBar>(*this);
    if (!bar_)
        return;
    bar_->setVisible(needed);
    if (!needed)
        return;
    auto& bar = static_cast<ScrollBar&>(*bar_);
    if (lies)
        return bar.show({0, 0, size().width, THIN_BAR}, size().width / content_->size().width,
                        offset_.x / end);
    const Edges& pad = content_->pad();
    const float top = std::max(pad.top, 2.f);
    const float bottom = std::max(pad.bottom, 2.f);
    bar.show({size().width - BAR_MARGIN - BAR_WIDTH, bottom, BAR_WIDTH,
              std::max(0.f, size().height - top - bottom)},
             size().height / content_->size().height, offset_.y / end);
}

void ScrollView::setScrollBar(bool shown)
{
    barWanted_ = shown;
    refreshBar();
}

void ScrollView::stopMoving()
{
    stopAction(GLIDE);
    stopAction(SCROLL);
}

void ScrollView::scrollTo(Vec2 offset, Seconds time)
{
    stopMoving();
    const Vec2 from = offset_;
    const Vec2 to = within(offset);
    if (time <= Seconds(0) || !stage())
        return moveTo(to);
    run(act::animate(
            time,
            [from, to](Node& node, float progress) {
                static_cast<ScrollView&>(node).moveTo(mix(from, to, progress));
            },
            ease::quadOut),
        SCROLL);
}

// Which part of a movement this view follows.
Vec2 ScrollView::mine(Vec2 way) const
{
    const Vec2 end = furthest();
    return {direction_ != Direction::Vertical && end.x > 0 ? way.x : 0,
            direction_ != Direction::Horizontal && end.y > 0 ? way.y : 0};
}

Answer ScrollView::touch(Touch& touch)
{
    if (dragging_ && touch.finger != finger_)
        return touch.phase == Phase::Moved ? Answer::Pass : Answer::Keep;
    switch (touch.phase) {
    case Phase::Began:
        if (acting(GLIDE) && speed_.length() > CATCHING_SPEED)
            startDrag(touch); // caught in full flight: that is no tap on what passes by
        stopMoving();
        return Answer::Keep;
    case Phase::Moved: {
        const Vec2 way = mine(touch.moved());
        const Vec2 other = touch.moved() - way;
        if (!dragging_ && way.length() > std::max(tapReach_, touch.reach()) && way.length() >= other.length())
            startDrag(touch);
        if (!dragging_)
            return Answer::Pass;
        drag(touch.step());
        return Answer::Keep;
    }
    case Phase::Ended:
    case Phase::Cancelled: {
        const Answer answer = dragging_ || swallowing() ? Answer::Keep : Answer::Pass;
        // A tap may have stopped it beyond its end, or between two pages.
        if (dragging_ || (!acting(SCROLL) && restingPlace(within(offset_)) != offset_))
            letGo();
        return answer;
    }
    }
    return Answer::Keep;
}

void ScrollView::startDrag(Touch& touch)
{
    touch.claim();
    dragging_ = true;
    finger_ = touch.finger;
    speed_ = {};
    lastDrag_ = stage()->clock().elapsed();
}

void ScrollView::drag(Vec2 step)
{
    const Vec2 way = mine({-step.x, step.y});
    Vec2 next = offset_ + way;
    const Vec2 allowed = within(next);
    // Beyond the ends it follows half as far, or not at all.
    next = bounces_ ? mix(allowed, next, distance(within(offset_), offset_) > 0 ? 0.75f : 0.5f) : allowed;

    const Millis now = stage()->clock().elapsed();
    const float seconds = std::max(0.004f, float(Seconds(now - std::exchange(lastDrag_, now)).count()));
    speed_ = mix(way / seconds, speed_, std::exp(-seconds / 0.05f));
    moveTo(next);
}

void ScrollView::letGo()
{
    dragging_ = false;
    // A finger that rested before it left gives no push.
    if (!stage() || stage()->clock().elapsed() - lastDrag_ > Millis(80))
        speed_ = {};
    const Vec2 free = offset_ + speed_ * PUSH;
    glideEnd_ = restingPlace(within(free));
    if (bounces_ && within(offset_) == offset_ && within(free) != free && glideEnd_ == within(free))
        glideEnd_ = mix(glideEnd_, free, std::min(0.15f, 60 / std::max(1.f, distance(glideEnd_, free))));
    run(std::make_unique<ScrollGlide>(), GLIDE);
    onAimed(glideEnd_);
}

// One step towards where the glide ends; false when it has come to rest.
bool ScrollView::glide(float seconds)
{
    const bool beyond = within(offset_) != offset_;
    const float keeps = std::exp(-seconds / (beyond ? RETURN_TIME : glideTime_));
    const Vec2 next = mix(glideEnd_, offset_, keeps);
    speed_ = seconds > 0 ? (next - offset_) / seconds : speed_;
    const bool slow = speed_.length() < STOPPING_SPEED || distance(next, glideEnd_) < 0.5f;
    if (!slow) {
        moveTo(next);
        return true;
    }
    if (within(glideEnd_) != glideEnd_) {
        glideEnd_ = within(glideEnd_);
        return true;
    }
    speed_ = {};
    moveTo(glideEnd_);
    onRested();
    return false;
}

Answer ScrollView::wheel(WheelTurn& turn)
{
    const bool sideways = direction_ == Direction::Horizontal;
    const Vec2 way = sideways ? Vec2{turn.steps.x - turn.steps.y, 0} : Vec2{turn.steps.x, -turn.steps.y};
    const Vec2 to = within(offset_ + way * WHEEL_STEP);
    if (to == offset_)
        return Answer::Pass;
    turn.claim();
    stopMoving();
    glideEnd_ = restingPlace(to);
    moveTo(glideEnd_);
    onAimed(glideEnd_);
    onRested();
    return Answer::Keep;
}
