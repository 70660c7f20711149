// A window onto something larger. It follows the finger, glides on, springs back at the ends; a drag may
// start on a button inside. Offsets count from the start: 0 is the top or the left end, and they grow
// downwards and to the right.
#pragma once

#include "engine/ui/panel.hpp"

enum class Direction
{
    Vertical,
    Horizontal,
    Both
};

class ScrollView : public Panel
{
public:
    explicit ScrollView(Direction direction = Direction::Vertical);

    // What scrolls. Its children are placed like those of any panel.
    [[nodiscard]] Panel& content() const { return *content_; }
    // Never smaller than the view. Without it the content is as large as its children need.
    void setContentSize(Size size);

    [[nodiscard]] Vec2 offset() const { return offset_; }
    [[nodiscard]] Vec2 furthest() const;
    // Over a time, or at once. Places beyond the ends are kept within them.
    void scrollTo(Vec2 offset, Seconds time = Seconds(0));
    void scrollToStart(Seconds time = Seconds(0)) { scrollTo({0, 0}, time); }
    void scrollToEnd(Seconds time = Seconds(0)) { scrollTo(furthest(), time); }
    [[nodiscard]] bool atEnd() const;
    void onScroll(std::function<void(Vec2 offset)> call) { scrolled_ = std::move(call); }

    void setDirection(Direction direction) { direction_ = direction; }
    [[nodiscard]] Direction direction() const { return direction_; }
    void setBounces(bool bounces) { bounces_ = bounces; }
    // How far a finger moves before it drags; until then it still taps what it began on.
    void setTapReach(float reach) { tapReach_ = reach; }
    void setScrollBar(bool shown);
    [[nodiscard]] bool scrollBar() const { return barWanted_; }

    Answer touch(Touch& touch) override;
    Answer wheel(WheelTurn& turn) override;

protected:
    ScrollView(const ScrollView& other);
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new ScrollView(*this)); }
    void onResize() override;
    void onChildrenChanged() override;
    // The offset or the contents are others.
    virtual void onMoved() {}
    // Where a glide that would end at `offset` shall end instead: for pages and wheels.
    [[nodiscard]] virtual Vec2 restingPlace(Vec2 offset) const { return offset; }
    // The player has let go, and it will come to rest there.
    virtual void onAimed(Vec2 /*end*/) {}
    // What the player set in motion has come to rest.
    virtual void onRested() {}
    [[nodiscard]] Vec2 within(Vec2 offset) const;
    [[nodiscard]] bool dragging() const { return dragging_; }
    // After so many seconds a third of a glide's way is left.
    void setGlideTime(float seconds) { glideTime_ = seconds; }

private:
    friend class ScrollContent;
    friend class ScrollGlide;
    void fitContent();
    [[nodiscard]] Size wantedContent() const;
    void moveTo(Vec2 offset);
    void refreshBar();
    [[nodiscard]] Vec2 mine(Vec2 way) const;
    void startDrag(Touch& touch);
    void drag(Vec2 step);
    void letGo();
    bool glide(float seconds);
    void stopMoving();

    Panel* content_ = nullptr;
    Node* bar_ = nullptr;
    Direction direction_;
    std::optional<Size> contentSize_;
    Vec2 offset_;
    Vec2 speed_; // units a second
    Vec2 glideEnd_;
    Millis lastDrag_{0};
    int finger_ = 0;
    bool dragging_ = false;
    bool fitting_ = false;
    bool bounces_ = true;
    bool barWanted_ = true;
    float glideTime_ = 0.325f;
    float tapReach_ = TAP_REACH;
    std::function<void(Vec2)> scrolled_;
};
