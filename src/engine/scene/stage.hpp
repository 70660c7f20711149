// Where the running scene stands: one frame after the other, with its clock, its timers and its touches.
#pragma once

#include "engine/base/clock.hpp"
#include "engine/base/signals.hpp"
#include "engine/scene/job.hpp"
#include "engine/scene/key.hpp"
#include "engine/scene/node.hpp"
#include "engine/scene/scheduler.hpp"
#include "engine/scene/touch.hpp"

#include <vector>

// Screens are drawn for this size. A narrower window keeps the width and shows more height, a wider one keeps
// the height and shows more width.
inline constexpr Size DESIGN_SIZE{1280, 720};
[[nodiscard]] Size stageSizeFor(Size window);

class Stage
{
public:
    explicit Stage(const Clock& clock, Size size = DESIGN_SIZE);
    ~Stage();
    Stage(const Stage&) = delete;
    Stage& operator=(const Stage&) = delete;

    // Puts another scene in place of the running one, which hears its exit at once and is freed after the
    // frame.
    void play(NodePtr scene);
    [[nodiscard]] Node& scene() { return *scene_; }
    [[nodiscard]] Size size() const { return size_; }
    void resize(Size size);
    Signal<Size> resized; // for what lies on the scene without being laid out by it
    [[nodiscard]] const Clock& clock() const { return clock_; }

    // One frame: timers, jobs and actions move on by what the clock says has passed.
    void advance();
    void draw(Canvas& canvas) const;

    [[nodiscard]] Scheduler& scheduler() { return scheduler_; }
    [[nodiscard]] Jobs& jobs() { return jobs_; }

    void touchBegan(int finger, Vec2 position) { touches_.begin(*scene_, finger, position); }
    void touchMoved(int finger, Vec2 position) { touches_.move(finger, position); }
    void touchEnded(int finger) { touches_.end(finger); }
    void touchesCancelled() { touches_.cancelAll(); }
    void windowsChanged() { touches_.windowsChanged(); }
    void trustNextTap() { touches_.trustNextTap(); } // however soon it comes
    void wheel(Vec2 position, Vec2 steps) { Touches::wheel(*scene_, position, steps); }

    // Who gets what is typed; forgotten when that node leaves.
    void setFocus(Node* node) { focus_ = node; }
    [[nodiscard]] Node* focus() const { return focus_.get(); }
    Signal<const Key&> keys; // pressed while nobody types

private:
    friend class Node;
    // Keeps something until no call-back of this frame can still be inside it.
    void bury(NodePtr node);
    void freeBuried();
    void advanceActions(Seconds time);
    void listActing(Node& node);
    void unlistActing(Node& node);

    const Clock& clock_;
    Millis last_;
    Size size_;
    Scheduler scheduler_;
    Jobs jobs_;
    Touches touches_{last_};
    std::vector<Node*> acting_;       // holes are closed once a frame
    std::vector<Weak<Node>> arrived_; // wait for onShown
    std::vector<NodePtr> buried_;
    Weak<Node> focus_;
    NodePtr scene_;
    NodePtr next_;         // while the running one leaves
    bool leaving_ = false; // the running one hears its exit
};
