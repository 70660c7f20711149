// What everything in a layout can do besides being a node: keep its place when the screen changes its size,
// and react to a finger.
//
// Three switches are apart from each other:
// - enabled: whether it takes touches at all. If not, they go on to what lies beneath.
// - locked: it takes touches, but nothing happens; for the time after a tap and while an answer is awaited.
//   A lock holds for everything inside, and leaves a touch alone that began before it.
// - swallowing: whether what lies beneath stays untouched.
// How a button looks is a fourth matter: Button::setDimmed.
#pragma once

#include "engine/base/clock.hpp"
#include "engine/base/scoped.hpp"
#include "engine/scene/node.hpp"
#include "engine/ui/placement.hpp"

#include <functional>
#include <memory>
#include <optional>
#include <string>

class Widget
{
public:
    Widget() = default;
    virtual ~Widget() = default;
    Widget& operator=(const Widget&) = delete;

    [[nodiscard]] virtual Node& node() = 0;
    [[nodiscard]] const Node& node() const { return const_cast<Widget*>(this)->node(); }

    // A tap: pressed and released on this widget, without a list scrolling away under the finger.
    void onClick(std::function<void()> call);
    // True when the finger comes down, and in any case false afterwards: for what shows only while pressed.
    void onHold(std::function<void(bool down)> call);
    // As if the player had tapped it: does nothing while it is disabled or locked.
    bool click();

    // By default what has a call-back is enabled; kinds that are there to be touched enable themselves.
    void setEnabled(bool enabled);
    [[nodiscard]] bool enabled() const { return enabled_.value_or(click_ || hold_); }
    [[nodiscard]] Scoped lock();
    void lock(Seconds time);
    [[nodiscard]] bool locked() const; // also by a widget that this one lies in
    void setSwallowing(bool swallowing) { swallows_ = swallowing; }
    [[nodiscard]] bool swallowing() const { return swallows_; }

    // What is heard at a tap: that of a button, unless it is given another one; an empty name for silence.
    void setSound(std::string_view sound) { sound_ = sound; }

    // --- For panels and the layout loader ---
    void setPlacement(std::shared_ptr<const Placement> placement) { placement_ = std::move(placement); }
    [[nodiscard]] const Placement* placement() const { return placement_.get(); }
    // Gives the node the size that the layout asks for; what the layout leaves open stays as the node wants
    // it. A fixed size gives way to one that code has set since.
    virtual void fit(std::optional<float> width, std::optional<float> height);

protected:
    Widget(const Widget& other)
        : enabled_(other.enabled_), swallows_(other.swallows_), resized_(other.resized_),
          sound_(other.sound_), placement_(other.placement_)
    {}
    [[nodiscard]] Answer handleTouch(Touch& touch);
    virtual void onPressed(bool /*pressed*/) {}
    virtual void onClicked() {} // before the call-back
    void playSound() const;

    void noteResize() { resized_ = placement_ && !fitting_; }

private:
    void refreshTouchable();
    void setPressed(bool pressed);
    void fire();

    static constexpr int NO_FINGER = -1000;

    std::optional<bool> enabled_;
    bool swallows_ = true;
    bool fitting_ = false;
    bool resized_ = false; // by code, after the layout placed it
    bool pressed_ = false;
    int finger_ = NO_FINGER; // whose touch began here while nothing was locked; others don't count
    int locks_ = 0;
    Millis lockedUntil_{0};
    std::function<void()> click_;
    std::function<void(bool)> hold_;
    std::optional<std::string> sound_;
    std::shared_ptr<const Placement> placement_;
};

// A node of any kind as a widget.
template<class Kind>
class WidgetOf : public Kind, public Widget
{
public:
    using Kind::Kind;
    [[nodiscard]] Node& node() override { return *this; }
    using Widget::node;
    [[nodiscard]] Widget* asWidget() override { return this; }
    using Kind::asWidget;
    Answer touch(Touch& touch) override { return handleTouch(touch); }

protected:
    WidgetOf(const WidgetOf&) = default;
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new WidgetOf(*this)); }
    void onResize() override
    {
        Kind::onResize();
        noteResize();
    }
};

// A copy of a hidden template of a layout: visible, with everything in it, without call-backs.
[[nodiscard]] NodePtr copyOf(const Node& original);
