// Fingers and the mouse. A touch belongs to the widgets it began on:
//
// - Where it begins, the widgets under it are asked from the top. One that keeps it hides it from all
//   beneath, except from those that it stands in: so a list sees the touch that began on its button.
// - Every later phase is offered to the same widgets, top first; each keeps or passes it anew.
// - Whoever saw the beginning gets exactly one `Ended` or `Cancelled`, unless it leaves the stage before:
//   when one keeps the end, the others beneath it are cancelled.
// - A widget that claims the touch (a list that starts to scroll) has it alone from then on.
// - A hasty second tap is still meant for what the first one reached. Where something else lies there since,
//   it is cancelled in place of ending.
#pragma once

#include "engine/base/clock.hpp"
#include "engine/base/geometry.hpp"
#include "engine/base/weak.hpp"

#include <memory>
#include <string>
#include <vector>

class Node;

enum class Phase
{
    Began,
    Moved,
    Ended,
    Cancelled
};
enum class Answer
{
    Pass,
    Keep
};

// A touch that moved further than this is a drag, not a tap.
inline constexpr float TAP_REACH = 5;

inline constexpr int MOUSE = 0; // its number as a finger; real ones follow

class Touch
{
public:
    int finger = MOUSE;
    Phase phase = Phase::Began;
    Vec2 position; // all places in the design units of the stage
    Vec2 previous;
    Vec2 start;

    [[nodiscard]] Vec2 step() const { return position - previous; }
    [[nodiscard]] Vec2 moved() const { return position - start; }
    // How far it may slip on a widget and still be a tap: a fingertip rolls further than a mouse.
    [[nodiscard]] float reach() const { return finger == MOUSE ? TAP_REACH : 14; }
    // Each axis is judged alone.
    [[nodiscard]] bool strayed(float reach = TAP_REACH) const
    {
        return std::abs(moved().x) > reach || std::abs(moved().y) > reach;
    }
    void claim() { claimed_ = true; }

private:
    friend class Touches;
    bool claimed_ = false;
};

// A turn of the mouse wheel. It finds its widgets as the beginning of a touch does; whoever claims it ends
// its way.
class WheelTurn
{
public:
    Vec2 position;
    Vec2 steps; // up and right are positive
    void claim() { claimed_ = true; }

private:
    friend class Touches;
    bool claimed_ = false;
};

class Touches
{
public:
    // `now` is the time of the running frame: who taps during a slow one hasn't seen what it will show.
    explicit Touches(const Millis& now) : now_(now) {}

    void begin(Node& scene, int finger, Vec2 position);
    void move(int finger, Vec2 position);
    void end(int finger);
    void cancel(int finger);
    void cancelAll();
    void windowsChanged(); // have come or gone, and who taps next may not have seen it
    void trustNextTap() { lastTap_.reset(); }
    static void wheel(Node& scene, Vec2 position, Vec2 steps);

private:
    struct Running
    {
        Touch touch;
        std::vector<Weak<Node>> chain; // who saw the beginning, top first

        Weak<Node> window;  // that holds the widget which keeps it
        std::string widget; // by its name: the rows of a list are made anew
        bool isHasty = false;
        Millis since{0}; // its end, or the last change of windows after it
        bool windowsChanged = false;
    };
    using RunningPtr = std::shared_ptr<Running>;
    [[nodiscard]] RunningPtr find(int finger) const;
    [[nodiscard]] bool isHasty(Vec2 place, Node& widget) const;
    static void offer(Running& running, Phase phase);
    static Answer tell(Running& running, const Weak<Node>& node, Phase phase);
    static void leaveTo(Running& running, const Weak<Node>& claimer);
    void finish(int finger, Phase phase);

    const Millis& now_;
    std::vector<RunningPtr> running_;
    RunningPtr lastTap_;
};

// Everything under a point that can be touched, top first. Clipping counts, hidden nodes don't.
[[nodiscard]] std::vector<Node*> touchablesAt(Node& scene, Vec2 position);
// What a node lies in on the scene itself: a window, the display, the land.
[[nodiscard]] Node& windowOf(Node& node);
