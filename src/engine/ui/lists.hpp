// Lists that scroll. ListView holds all its rows, each as high as it likes. TableView is for any number of
// equal ones: only those that can be seen exist, and are filled again when they come back. Both take their
// rows from a template in the layout.
#pragma once

#include "engine/ui/scroll_view.hpp"

#include <map>

class ListView : public ScrollView
{
public:
    explicit ListView(Direction direction = Direction::Vertical);

    // Fills `count` copies of the template, in place of the rows that were there. Rows that stay keep their
    // nodes.
    void show(int count, const std::function<void(Node& row, int index)>& fill);
    void setTemplate(NodePtr row) { template_ = std::move(row); }
    [[nodiscard]] const Node* rowTemplate() const { return template_.get(); }

    // Single rows; -1 for the end.
    Node& insert(NodePtr row, int index = -1);
    void clear();
    [[nodiscard]] int count() const;
    [[nodiscard]] Node* row(int index) const;
    void setGap(Vec2 gap);

    // A panel below a row, at most one at a time. The row moves to the top as far as the list's end allows.
    void unfold(const Node& row, NodePtr panel);
    void fold();
    [[nodiscard]] const Node* unfolded() const { return unfoldedRow_.get(); }

    void scrollToRow(int index, Seconds time = Seconds(0));

protected:
    ListView(const ListView& other);
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new ListView(*this)); }

private:
    // The rows that are still there; the unfolded panel is none.
    [[nodiscard]] std::vector<Node*> rows() const;

    NodePtr template_;
    Weak<Node> unfoldedRow_;
    Weak<Node> unfoldedPanel_;
};

class TableView : public ScrollView
{
public:
    explicit TableView(Direction direction = Direction::Vertical);

    using Fill = std::function<void(Node& cell, int index)>;
    // Shows that many cells. Called again, for instance with another number, it keeps the offset where it
    // can.
    void show(int count, Fill fill);
    // The same cells, filled anew.
    void refresh();
    void refresh(int index);
    [[nodiscard]] int count() const { return count_; }

    void setTemplate(NodePtr cell);
    [[nodiscard]] const Node* cellTemplate() const { return template_.get(); }
    // Cells beside each other in a vertical table, below each other in a horizontal one.
    void setColumns(int columns);
    void setGap(Vec2 gap);
    // Cells that don't fill the view stand in its middle.
    void setCentred(bool centred) { centred_ = centred; }
    // Lines of different height; asked again at every show().
    void setLengths(std::function<float(int index)> length) { length_ = std::move(length); }

    // A tap on a cell, but not on a button inside it.
    void onTap(std::function<void(int index)> call) { tap_ = std::move(call); }

    // nullptr while that cell can't be seen.
    [[nodiscard]] Node* cellAt(int index) const;
    [[nodiscard]] Rect placeOf(int index) const; // in content()
    // How many cells exist at all.
    [[nodiscard]] int built() const { return int(cells_.size() + spare_.size()); }

    // Puts the layout's marker around that cell; -1 hides it.
    void mark(int index);
    [[nodiscard]] int marked() const { return marked_; }
    void setMarker(NodePtr marker);

    // Scrolls so that the cell stands `before` cells after the start of the view, as far as the ends allow.
    void scrollToCell(int index, Seconds time = Seconds(0), int before = 0);

    Answer touch(Touch& touch) override;

protected:
    TableView(const TableView& other);
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new TableView(*this)); }
    void onResize() override;
    void onMoved() override;

private:
    [[nodiscard]] bool vertical() const { return direction() != Direction::Horizontal; }
    void measure();
    void update();
    void put(Node& node, int index) const; // where that cell stands
    Node& cellFor(int index);
    void fill(const std::map<int, Node*>& cells);
    void placeMarker();
    static constexpr int MARKER_TAG = 0x3A51;

    NodePtr template_;
    std::shared_ptr<const Fill> fill_; // another one when a cell's filling has shown the table anew
    std::function<float(int)> length_;
    std::function<void(int)> tap_;
    int count_ = 0;
    int columns_ = 1;
    Vec2 gap_;
    Size cell_;
    bool centred_ = false;
    std::vector<float> starts_; // of each line, and of the one that would follow the last
    std::map<int, Node*> cells_;
    std::vector<Node*> spare_; // hidden, to be filled again
    int marked_ = -1;
    bool updating_ = false;
};

// One page at a time. Each child of content() is a page as large as the view.
class PageView : public ScrollView
{
public:
    PageView();
    void addPage(NodePtr page);
    [[nodiscard]] int count() const;
    [[nodiscard]] Node* page(int index) const;
    void showPage(int index, Seconds time = Seconds(0));
    [[nodiscard]] int current() const { return current_; }
    // Heard when the player has turned to another page, which may still be on its way.
    void onTurn(std::function<void(int)> call) { turned_ = std::move(call); }
    void setDots(bool shown);

protected:
    PageView(const PageView& other);
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new PageView(*this)); }
    void onResize() override;
    [[nodiscard]] Vec2 restingPlace(Vec2 offset) const override;
    void onAimed(Vec2 end) override;
    void onMoved() override;

private:
    [[nodiscard]] float pageWidth() const { return std::max(1.f, size().width); }

    int current_ = 0;
    std::function<void(int)> turned_;
};

// A list that always settles on one item, which stands in the middle; the others get smaller towards the
// ends.
class WheelList : public ScrollView
{
public:
    WheelList();
    void show(int count, const std::function<void(Node& item, int index)>& fill);
    void setTemplate(NodePtr item) { template_ = std::move(item); }
    void choose(int index, Seconds time = Seconds(0)); // silent
    [[nodiscard]] int chosen() const;
    void onChoose(std::function<void(int)> call) { choose_ = std::move(call); }
    // How large the neighbours of the chosen item are.
    void setFactor(float factor);

protected:
    WheelList(const WheelList& other);
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new WheelList(*this)); }
    void onResize() override;
    void onMoved() override;
    [[nodiscard]] Vec2 restingPlace(Vec2 offset) const override;
    void onRested() override;

private:
    [[nodiscard]] float step() const;
    void layOut();

    NodePtr template_;
    float factor_ = 0.75f;
    int settled_ = 0;
    std::function<void(int)> choose_;
};
