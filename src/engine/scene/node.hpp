// The tree of everything on the screen. A node owns its children; whoever keeps a reference that may outlive
// the node keeps a Weak<Node>.
//
// A node's own space begins at the lower left corner of its size, with y upwards. `position` is where its
// anchor (a fraction of the size) lies in the parent's space; scale and rotation turn about the anchor.
#pragma once

#include "engine/base/colour.hpp"
#include "engine/base/geometry.hpp"
#include "engine/base/weak.hpp"
#include "engine/scene/action.hpp"
#include "engine/scene/touch.hpp"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Canvas;
class Node;
class Stage;
class Widget;
using NodePtr = std::unique_ptr<Node>;

class Node : public Tracked
{
public:
    Node();
    explicit Node(std::string_view name) : Node() { setName(name); }
    virtual ~Node();
    Node& operator=(const Node&) = delete;

    // The same look, with copies of all children; no call-backs, no running actions, no parent.
    [[nodiscard]] NodePtr clone() const;

    // --- The tree ---
    Node& add(NodePtr child);
    template<class Kind>
    Kind& add(std::unique_ptr<Kind> child)
    {
        Kind& kept = *child;
        add(NodePtr(std::move(child)));
        return kept;
    }
    template<class Kind, class... Arguments>
    Kind& make(Arguments&&... arguments)
    {
        return add(std::make_unique<Kind>(std::forward<Arguments>(arguments)...));
    }
    // Among its equals the child stands before that one, as if it had been added earlier.
    Node& addBefore(const Node& next, NodePtr child);
    // Ends this node. Safe anywhere, also inside its own call-backs, and after something around it was
    // removed: it hears nothing more, and is freed later.
    void remove();
    void removeChildren();
    // Takes the node out of the tree alive, to be added elsewhere.
    [[nodiscard]] NodePtr detach();

    [[nodiscard]] Node* parent() const { return parent_; }
    [[nodiscard]] const std::vector<NodePtr>& children() const; // in drawing order
    // The first descendant of that name, nearest levels first; or nullptr. "box/Button_ok" names a way down.
    [[nodiscard]] Node* find(std::string_view path) const;
    template<class Kind>
    [[nodiscard]] Kind* find(std::string_view path) const
    {
        return dynamic_cast<Kind*>(find(path));
    }
    [[nodiscard]] Node* childByTag(int tag) const;
    [[nodiscard]] bool isInside(const Node& ancestor) const; // also true for the node itself
    [[nodiscard]] Stage* stage() const { return stage_; }    // nullptr while not on the stage

    // What it is besides, if it comes from a layout; see ui/widget.hpp.
    [[nodiscard]] virtual Widget* asWidget() { return nullptr; }
    [[nodiscard]] const Widget* asWidget() const { return const_cast<Node*>(this)->asWidget(); }

    // --- Properties ---
    [[nodiscard]] const std::string& name() const { return name_; }
    void setName(std::string_view name) { name_ = name; }
    [[nodiscard]] int tag() const { return tag_; }
    void setTag(int tag) { tag_ = tag; }
    // Higher is nearer; equals stand in the order in which they were added. Below 0 lies behind the parent's
    // own picture.
    [[nodiscard]] int zOrder() const { return zOrder_; }
    void setZOrder(int order);

    [[nodiscard]] Vec2 position() const { return position_; }
    void setPosition(Vec2 position) { change(position_, position); }
    // Moves the lower left corner there, wherever the anchor is.
    void setCorner(Vec2 place)
    {
        setPosition(place + Vec2{anchor_.x * size_.width, anchor_.y * size_.height});
    }
    [[nodiscard]] Size size() const { return size_; }
    void setSize(Size size);
    [[nodiscard]] Vec2 anchor() const { return anchor_; }
    void setAnchor(Vec2 anchor) { change(anchor_, anchor); }
    // The node stays where it is on the screen while its anchor changes.
    void moveAnchor(Vec2 anchor);
    [[nodiscard]] Vec2 scale() const { return scale_; }
    void setScale(Vec2 scale) { change(scale_, scale); }
    void setScale(float scale) { setScale({scale, scale}); }
    [[nodiscard]] float rotation() const { return rotation_; } // degrees, clockwise
    void setRotation(float degrees) { change(rotation_, degrees); }
    [[nodiscard]] bool mirrored() const { return mirrored_; } // left and right exchanged, with all children
    void setMirrored(bool mirrored) { change(mirrored_, mirrored); }

    [[nodiscard]] bool visible() const { return visible_; }
    void setVisible(bool visible);
    // With all that it lies in: none is hidden, and none has faded away.
    [[nodiscard]] bool isShown() const;
    // Opacity (0 to 1) and tint pass down to the children.
    [[nodiscard]] float opacity() const { return opacity_; }
    void setOpacity(float opacity) { opacity_ = std::clamp(opacity, 0.f, 1.f); }
    [[nodiscard]] Colour tint() const;
    void setTint(Colour tint) { tint_ = {tint.r, tint.g, tint.b}; }
    // May leave the range of a colour for a while; what is drawn is kept within it.
    void changeTint(int red, int green, int blue);
    // Nothing outside the node's rectangle is seen or touched.
    [[nodiscard]] bool clips() const { return clips_; }
    void setClips(bool clips) { clips_ = clips; }

    // --- Places ---
    [[nodiscard]] Rect bounds() const { return {0, 0, size_.width, size_.height}; }
    [[nodiscard]] Rect boundsInParent() const { return local().bounds(bounds()); }
    [[nodiscard]] Rect boundsOnStage() const { return toStage().bounds(bounds()); }
    [[nodiscard]] Transform toStage() const;
    [[nodiscard]] Vec2 toStage(Vec2 own) const { return toStage()(own); }
    [[nodiscard]] Vec2 fromStage(Vec2 place) const { return toStage().inverse()(place); }
    [[nodiscard]] Vec2 convertTo(const Node& other, Vec2 own) const { return other.fromStage(toStage(own)); }

    // --- Actions ---
    // A key names the action: another one with that key takes its place.
    void run(ActionPtr action, int key = 0);
    void stopActions();
    void stopAction(int key);
    [[nodiscard]] bool acting() const;
    [[nodiscard]] bool acting(int key) const;

    // --- Touch ---
    [[nodiscard]] bool touchable() const { return touchable_; }
    void setTouchable(bool touchable) { touchable_ = touchable; }
    [[nodiscard]] virtual bool hit(Vec2 own) const { return bounds().contains(own); }
    virtual Answer touch(Touch&) { return Answer::Keep; }
    virtual Answer wheel(WheelTurn&) { return Answer::Keep; }

    // Draws the node and all below it.
    void draw(Canvas& canvas, const Transform& parent = {}, Colour parentColour = WHITE) const;

protected:
    // For clone(): copies the properties, not the tree.
    Node(const Node& other);
    [[nodiscard]] virtual NodePtr copy() const { return NodePtr(new Node(*this)); }
    // A class that shows something says so once, with how far that may reach beyond the node's rectangle.
    void setPaints(bool paints, float reach = 0)
    {
        paints_ = paints;
        reach_ = reach;
    }
    virtual void paint(Canvas&, const Transform& /*place*/, Colour) const {}

    virtual void onEnter() {}  // now on the stage, with all its children
    virtual void onShown() {}  // the first frame after that
    virtual void onExit() {}   // about to leave the stage
    virtual void onResize() {} // the size is another one
    // A child came or went, was shown or hidden, or has another size: rows and columns close up.
    virtual void onChildrenChanged() {}

private:
    friend class Stage;
    friend class Touches;

    struct RunningAction
    {
        int key;
        std::shared_ptr<Action> action; // none: ended, and soon taken off the list
    };
    using Actions = std::vector<RunningAction>;
    struct Tint
    {
        int r = 255, g = 255, b = 255;
    };

    template<class Value>
    void change(Value& field, const Value& value)
    {
        field = value;
        stale_ = true;
    }
    [[nodiscard]] const Transform& local() const
    {
        if (stale_)
            refreshLocal();
        return local_;
    }
    void refreshLocal() const;
    Node& take(NodePtr child, std::uint64_t arrival);
    void sortChildren() const;
    void enter(Stage& stage);
    void exit();
    void advanceActions(Seconds time);
    [[nodiscard]] Node* findBelow(std::string_view name) const;

    // What drawing reads comes first.
    mutable Transform local_;
    mutable bool stale_ = true;
    bool visible_ = true;
    bool paints_ = false;
    bool clips_ = false;
    bool mirrored_ = false;
    bool touchable_ = false;
    bool leaving_ = false; // between onExit and the last child's
    mutable bool unsorted_ = false;
    float opacity_ = 1;
    float reach_ = 0;
    Tint tint_;
    Size size_;
    mutable std::vector<NodePtr> children_;
    Vec2 position_;
    Vec2 anchor_;
    Vec2 scale_{1, 1};
    float rotation_ = 0;
    int zOrder_ = 0;
    std::uint64_t arrival_ = 0;
    Node* parent_ = nullptr;
    Stage* stage_ = nullptr;
    Stage* holder_ = nullptr; // of a scene, and of what was removed: the stage that frees it
    std::unique_ptr<Actions> actions_;
    int actingIndex_ = -1; // where the stage lists this node among those with actions
    int tag_ = -1;
    std::string name_;
};
