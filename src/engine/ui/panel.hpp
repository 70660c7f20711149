// A group of widgets on a ground that its style gives it. It places its children as their layout says, anew
// whenever its own size changes, or side by side, below each other or in a grid.
#pragma once

#include "engine/ui/style.hpp"
#include "engine/ui/widget.hpp"

enum class Order
{
    Free,
    Row,
    Column,
    Grid
};

struct Flow
{
    enum class Across
    {
        Start,
        Centre,
        End,
        Stretch
    };
    Order order = Order::Free;
    Vec2 gap{};
    Across align = Across::Centre;
    bool spread = false; // what is left goes between the children
    int columns = 1;
    bool hugsWidth = false; // as large as its contents, but at least `least`
    bool hugsHeight = false;
    Size least{};
    bool centred = false; // where that leaves room
};

class Panel : public WidgetOf<Node>
{
public:
    Panel() = default;
    explicit Panel(std::string_view name) { setName(name); }

    // The ground alone; decorations such as a window's title come with the layout.
    virtual void setLook(std::string_view name);
    [[nodiscard]] const std::string& look() const { return look_; }
    // Every second row has its own shade, where the style knows one. Columns, lists and tables see to that.
    void setEven(bool even);
    [[nodiscard]] bool alternates() const;

    void setFlow(const Flow& flow);
    [[nodiscard]] const Flow& flow() const { return flow_; }
    void setPad(const Edges& pad);
    [[nodiscard]] const Edges& pad() const { return pad_; }
    [[nodiscard]] Rect inside() const { return pad_.inside(size()); }

    // Places the children. Happens by itself when the size changes, and in rows, columns and grids whenever a
    // child does.
    void arrange();
    // Once after all that is done to the children here, and not after each of them.
    void arrangeAfter(const std::function<void()>& changes);

    // What the children of a row, column or grid take, with the pad around them.
    [[nodiscard]] Size contentsSize() const { return contents_; }

    void fit(std::optional<float> width, std::optional<float> height) override;

protected:
    Panel(const Panel& other);
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new Panel(*this)); }
    void paint(Canvas& canvas, const Transform& place, Colour colour) const override;
    void onResize() override;
    void onChildrenChanged() override;
    // Around every arrange(): for who moves the children besides.
    virtual void beforeArranging() {}
    virtual void afterArranging() {}

    void setGround(std::string_view picture, bool grey = false, Colour tint = WHITE);

private:
    struct Item
    {
        Node* node;
        Widget* widget;
    };
    // Who takes part: templates and hidden ones don't.
    [[nodiscard]] std::vector<Item> items() const;
    void arrangeLine();
    void arrangeGrid();
    void hug(Size contents);

    std::string look_;
    NodePtr ground_; // drawn by the panel, not one of its children
    Flow flow_;
    Edges pad_;
    Size contents_;
    bool even_ = false;
    bool arranged_ = false;
    bool arranging_ = false;
};

// Puts each child where its layout says, counted from `inside`.
void placeChildren(Node& holder, const Rect& inside);

// Sets a laid-out node to a new size; its relative places and sizes follow.
inline void doLayout(Node& node, Size size)
{
    node.setSize(size);
}
