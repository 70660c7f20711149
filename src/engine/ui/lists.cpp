#include "engine/ui/lists.hpp"

#include "engine/draw/sprite.hpp"

#include <cmath>
#include <utility>

namespace {

constexpr std::string_view DOTS = "Panel_pageDots";
constexpr float DOT_SIZE = 16;
constexpr float DOT_GAP = 8;
constexpr float PAGE_TURNS = 0.12f; // see ScrollView::setGlideTime

// Gives a copy of a template the size that the layout asks for in this room.
void fitInto(Node& node, Size room)
{
    auto* const widget = node.asWidget();
    const Placement* const placement = widget ? widget->placement() : nullptr;
    if (placement)
        widget->fit(placement->across.length(room.width), placement->up.length(room.height));
}

NodePtr cloneOf(const NodePtr& node)
{
    return node ? node->clone() : nullptr;
}

} // namespace

// --- ListView ---

ListView::ListView(Direction direction) : ScrollView(direction)
{
    setGap({});
}

ListView::ListView(const ListView& other) : ScrollView(other), template_(cloneOf(other.template_)) {}

void ListView::setGap(Vec2 gap)
{
    content().setFlow({.order = direction() == Direction::Horizontal ? Order::Row : Order::Column,
                       .gap = gap,
                       .align = Flow::Across::Start});
    content().arrange();
}

std::vector<Node*> ListView::rows() const
{
    std::vector<Node*> rows;
    for (const NodePtr& child : content().children())
        if (child.get() != unfoldedPanel_.get())
            rows.push_back(child.get());
    return rows;
}

int ListView::count() const
{
    return int(rows().size());
}

Node* ListView::row(int index) const
{
    const std::vector<Node*> all = rows();
    return index >= 0 && index < int(all.size()) ? all[std::size_t(index)] : nullptr;
}

void ListView::show(int count, const std::function<void(Node&, int)>& fill)
{
    fold();
    content().arrangeAfter([&] {
        const std::vector<Node*> all = rows();
        for (std::size_t i = std::size_t(std::max(count, 0)); i < all.size(); ++i)
            all[i]->remove();
        for (int i = 0; i < count && template_; ++i)
            fill(i < int(all.size()) ? *all[std::size_t(i)] : insert(copyOf(*template_)), i);
    });
}

Node& ListView::insert(NodePtr row, int index)
{
    fitInto(*row, content().inside().size());
    const Node* const next = index < 0 ? nullptr : this->row(index);
    return next ? content().addBefore(*next, std::move(row)) : content().add(std::move(row));
}

void ListView::clear()
{
    fold();
    content().removeChildren();
}

void ListView::unfold(const Node& row, NodePtr panel)
{
    fold();
    const std::vector<Node*> all = rows();
    const auto place = std::ranges::find(all, &row);
    if (place == all.end())
        return;
    const int index = int(place - all.begin());
    unfoldedPanel_ = &insert(std::move(panel), index + 1);
    unfoldedRow_ = *place;
    scrollToRow(index);
}

void ListView::fold()
{
    unfoldedRow_ = {};
    if (Node* const panel = std::exchange(unfoldedPanel_, {}).get())
        panel->remove();
}

void ListView::scrollToRow(int index, Seconds time)
{
    const Node* const row = this->row(index);
    if (!row)
        return;
    const Rect place = row->boundsInParent();
    const Edges& pad = content().pad();
    scrollTo({place.x - pad.left, content().size().height - place.top() - pad.top}, time);
}

// --- TableView ---

TableView::TableView(Direction direction) : ScrollView(direction) {}

// A copy is as empty as the layout made it.
TableView::TableView(const TableView& other)
    : ScrollView(other), template_(cloneOf(other.template_)), columns_(other.columns_), gap_(other.gap_),
      cell_(other.cell_), centred_(other.centred_)
{}

void TableView::setTemplate(NodePtr cell)
{
    template_ = std::move(cell);
    if (template_)
        template_->setVisible(true);
}

void TableView::setColumns(int columns)
{
    columns_ = std::max(columns, 1);
    measure();
}

void TableView::setGap(Vec2 gap)
{
    gap_ = gap;
    measure();
}

void TableView::show(int count, Fill fill)
{
    fill_ = std::make_shared<const Fill>(std::move(fill));
    count_ = std::max(count, 0);
    // A cell that stays in view keeps its node: a finger may be on it, or its button wait for an answer.
    const std::map<int, Node*> before = cells_;
    measure();
    this->fill(before);
}

void TableView::refresh()
{
    fill(std::map(cells_));
}

void TableView::refresh(int index)
{
    if (Node* const cell = cellAt(index))
        fill({{index, cell}});
}

// Those that are still there, until one of them shows something else.
void TableView::fill(const std::map<int, Node*>& cells)
{
    const auto fill = fill_;
    for (const auto& [index, cell] : cells)
        if (fill && fill == fill_ && cellAt(index) == cell)
            (*fill)(*cell, index);
}

void TableView::measure()
{
    if (!template_)
        return;
    fitInto(*template_, content().inside().size());
    cell_ = template_->size();
    const float gap = vertical() ? gap_.y : gap_.x;
    const int lines = (count_ + columns_ - 1) / columns_;
    starts_.assign(1, 0);
    starts_.reserve(std::size_t(lines) + 1);
    for (int line = 0; line < lines; ++line) {
        const float length = length_ ? length_(line * columns_) : vertical() ? cell_.height : cell_.width;
        starts_.push_back(starts_.back() + length + gap);
    }
    const Edges& pad = content().pad();
    const float length = std::max(0.f, starts_.back() - (lines > 0 ? gap : 0));
    if (centred_) {
        const float room =
            vertical() ? size().height - pad.top - pad.bottom : size().width - pad.left - pad.right;
        for (float& start : starts_)
            start += std::max(0.f, (room - length) / 2);
    }
    updating_ = true;
    setContentSize(
        {vertical() ? 0 : length + pad.left + pad.right, vertical() ? length + pad.top + pad.bottom : 0});
    if (vertical()) { // a scroll bar that has come or gone
        fitInto(*template_, content().inside().size());
        cell_.width = template_->size().width;
    }
    for (const auto& [index, cell] : cells_) // another size moves them
        if (index < count_)
            put(*cell, index);
    updating_ = false;
    update();
    placeMarker();
}

void TableView::onResize()
{
    ScrollView::onResize();
    measure();
}

void TableView::onMoved()
{
    if (!updating_)
        update();
}

Rect TableView::placeOf(int index) const
{
    const std::size_t line = std::size_t(std::max(index, 0) / columns_);
    if (index < 0 || line + 1 >= starts_.size())
        return {};
    const float gap = vertical() ? gap_.y : gap_.x;
    const float start = starts_[line];
    const float length = starts_[line + 1] - start - gap;
    const float beside =
        float(index % columns_) * (vertical() ? cell_.width + gap_.x : cell_.height + gap_.y);
    const Rect room = content().inside();
    if (vertical())
        return {room.x + beside, room.top() - start - length, cell_.width, length};
    return {room.x + start, room.top() - beside - cell_.height, length, cell_.height};
}

// Brings in the cells that have come into view, in the place of those that have left it.
void TableView::update()
{
    if (!fill_ || !template_ || std::exchange(updating_, true))
        return;
    const Edges& pad = content().pad();
    const float from = vertical() ? offset().y - pad.top : offset().x - pad.left;
    const float to = from + (vertical() ? size().height : size().width);
    const auto lineAt = [&](float place) {
        return int(std::upper_bound(starts_.begin(), starts_.end(), place) - starts_.begin()) - 1;
    };
    const int first = std::max(0, lineAt(from)) * columns_;
    const int end = to <= 0 ? 0 : std::min(count_, (lineAt(std::nextafter(to, from)) + 1) * columns_);

    for (auto cell = cells_.begin(); cell != cells_.end();) {
        if (cell->first >= first && cell->first < end) {
            ++cell;
            continue;
        }
        spare_.push_back(cell->second);
        cell = cells_.erase(cell);
    }
    const auto fill = fill_;
    for (int index = first; index < end && fill == fill_; ++index)
        if (!cells_.contains(index))
            (*fill)(cellFor(index), index);
    for (Node* const cell : spare_)
        cell->setVisible(false);
    updating_ = false;
}

void TableView::put(Node& node, int index) const
{
    const Rect place = placeOf(index);
    node.setSize(place.size());
    node.setCorner(place.origin());
}

Node& TableView::cellFor(int index)
{
    Node* cell = nullptr;
    if (spare_.empty()) {
        cell = &content().add(template_->clone());
    } else {
        cell = spare_.back();
        spare_.pop_back();
        cell->setVisible(true);
    }
    put(*cell, index);
    if (auto* const panel = dynamic_cast<Panel*>(cell))
        panel->setEven(index % 2 == 1);
    cells_[index] = cell;
    return *cell;
}

Node* TableView::cellAt(int index) const
{
    const auto found = cells_.find(index);
    return found == cells_.end() ? nullptr : found->second;
}

void TableView::setMarker(NodePtr marker)
{
    marker->setVisible(false);
    marker->setTag(MARKER_TAG);
    if (marker->zOrder() == 0)
        marker->setZOrder(1);
    content().add(std::move(marker));
}

void TableView::mark(int index)
{
    marked_ = index;
    placeMarker();
}

void TableView::placeMarker()
{
    Node* const marker = content().childByTag(MARKER_TAG);
    if (!marker)
        return;
    marker->setVisible(marked_ >= 0 && marked_ < count_);
    put(*marker, marked_);
}

void TableView::scrollToCell(int index, Seconds time, int before)
{
    const std::size_t line = std::size_t(std::max(0, index / columns_ - before));
    if (line < starts_.size())
        scrollTo(vertical() ? Vec2{0, starts_[line]} : Vec2{starts_[line], 0}, time);
}

Answer TableView::touch(Touch& touch)
{
    const bool tapped =
        touch.phase == Phase::Ended && !dragging() && !touch.strayed(touch.reach() * 2) && !locked();
    const Answer answer = ScrollView::touch(touch);
    if (!tapped || !tap_)
        return answer;
    for (const auto& [index, cell] : cells_) {
        if (!cell->hit(cell->fromStage(touch.position)))
            continue;
        const auto call = tap_;
        playSound();
        call(index);
        break;
    }
    return answer;
}

// --- PageView ---

PageView::PageView() : ScrollView(Direction::Horizontal)
{
    content().setFlow({.order = Order::Row, .align = Flow::Across::Start});
    setScrollBar(false);
    setGlideTime(PAGE_TURNS);
}

PageView::PageView(const PageView& other) : ScrollView(other), current_(other.current_) {}

void PageView::setDots(bool shown)
{
    Node* const row = find(DOTS);
    if (shown && !row) {
        auto made = std::make_unique<Panel>(DOTS);
        made->setZOrder(1);
        made->setFlow({.order = Order::Row, .gap = {DOT_GAP, 0}, .hugsWidth = true, .hugsHeight = true});
        made->setAnchor({0.5f, 0});
        auto place = std::make_shared<Placement>();
        place->up.near = Length{0, DOT_GAP};
        made->setPlacement(place);
        add(std::move(made));
    } else if (!shown && row) {
        row->remove();
    }
    onMoved();
}

void PageView::onMoved()
{
    auto* const row = find<Panel>(DOTS);
    if (!row)
        return;
    while (int(row->children().size()) < count()) {
        auto& dot = row->make<Sprite>("ui/page-dot");
        dot.setSize({DOT_SIZE, DOT_SIZE});
    }
    while (int(row->children().size()) > count())
        row->children().back()->remove();
    row->arrange();
    arrange();
    const int now = int(std::lround(offset().x / pageWidth()));
    for (int i = 0; i < count(); ++i)
        row->children()[std::size_t(i)]->setOpacity(i == now ? 1 : 0.35f);
}

void PageView::addPage(NodePtr page)
{
    if (auto* const widget = page->asWidget())
        widget->setPlacement(fillsParent());
    page->setSize(size());
    content().add(std::move(page));
    setContentSize({pageWidth() * float(count()), size().height});
}

int PageView::count() const
{
    return int(content().children().size());
}

Node* PageView::page(int index) const
{
    const auto& pages = content().children();
    return index >= 0 && index < int(pages.size()) ? pages[std::size_t(index)].get() : nullptr;
}

void PageView::onResize()
{
    for (const NodePtr& page : content().children())
        page->setSize(size());
    setContentSize({pageWidth() * float(count()), size().height});
    ScrollView::onResize();
    scrollTo({pageWidth() * float(current_), 0});
}

void PageView::showPage(int index, Seconds time)
{
    current_ = std::clamp(index, 0, std::max(0, count() - 1));
    scrollTo({pageWidth() * float(current_), 0}, time);
}

// However hard the push: it turns one page.
Vec2 PageView::restingPlace(Vec2 offset) const
{
    const int nearest = int(std::lround(offset.x / pageWidth()));
    const int page = std::clamp(nearest, current_ - 1, current_ + 1);
    return within({pageWidth() * float(page), 0});
}

// At once, so that the next swipe counts from here.
void PageView::onAimed(Vec2 end)
{
    const int now = int(std::lround(end.x / pageWidth()));
    if (std::exchange(current_, now) == now)
        return;
    if (const auto call = turned_)
        call(now);
}

// --- WheelList ---

WheelList::WheelList()
{
    setScrollBar(false);
}

WheelList::WheelList(const WheelList& other)
    : ScrollView(other), template_(cloneOf(other.template_)), factor_(other.factor_)
{}

void WheelList::setFactor(float factor)
{
    factor_ = std::clamp(factor, 0.1f, 1.f);
    onMoved();
}

float WheelList::step() const
{
    return template_ ? std::max(1.f, template_->size().height * (1 + factor_) / 2) : 1;
}

void WheelList::show(int count, const std::function<void(Node&, int)>& fill)
{
    content().removeChildren();
    for (int i = 0; i < count && template_; ++i) {
        NodePtr item = copyOf(*template_);
        fitInto(*item, size());
        item->setAnchor({0.5f, 0.5f});
        fill(content().add(std::move(item)), i);
    }
    settled_ = std::clamp(settled_, 0, std::max(0, count - 1));
    layOut();
}

void WheelList::onResize()
{
    ScrollView::onResize();
    layOut();
}

// The first and the last item can stand in the middle too.
void WheelList::layOut()
{
    if (template_)
        fitInto(*template_, size());
    const auto& items = content().children();
    setContentSize({0, size().height + step() * float(std::max<std::size_t>(items.size(), 1) - 1)});
    float down = size().height / 2;
    for (const NodePtr& item : items) {
        item->setPosition({size().width / 2, content().size().height - down});
        down += step();
    }
    choose(settled_);
    onMoved();
}

int WheelList::chosen() const
{
    const int last = std::max(0, int(content().children().size()) - 1);
    return std::clamp(int(std::lround(offset().y / step())), 0, last);
}

void WheelList::choose(int index, Seconds time)
{
    settled_ = index;
    scrollTo({0, step() * float(index)}, time);
}

void WheelList::onMoved()
{
    int index = 0;
    for (const NodePtr& item : content().children()) {
        const float away = std::abs(offset().y / step() - float(index++));
        const float near = std::max(0.f, 1 - away);
        item->setScale(factor_ + (1 - factor_) * near);
        item->setOpacity(std::max(0.2f, 1 - 0.35f * away));
    }
}

Vec2 WheelList::restingPlace(Vec2 offset) const
{
    return within({0, std::round(offset.y / step()) * step()});
}

void WheelList::onRested()
{
    const int now = chosen();
    if (std::exchange(settled_, now) == now)
        return;
    if (const auto call = choose_)
        call(now);
}
