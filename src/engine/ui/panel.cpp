#include "engine/ui/panel.hpp"

#include "engine/draw/nine_slice.hpp"
#include "engine/draw/shapes.hpp"
#include "engine/draw/sprite.hpp"

#include <utility>

namespace {

const Placement ANYWHERE;

const Placement& placementOf(const Widget* widget)
{
    return widget && widget->placement() ? *widget->placement() : ANYWHERE;
}

float startOf(Flow::Across align, float room, float length)
{
    switch (align) {
    case Flow::Across::Start:
    case Flow::Across::Stretch:
        return 0;
    case Flow::Across::Centre:
        return (room - length) / 2;
    case Flow::Across::End:
        return room - length;
    }
    return 0;
}

// What a row and a column have in common: a direction along which the children follow each other.
struct Way
{
    bool row;

    [[nodiscard]] float along(Size size) const { return row ? size.width : size.height; }
    [[nodiscard]] float across(Size size) const { return row ? size.height : size.width; }
    [[nodiscard]] const AxisPlacement& alongOf(const Placement& p) const { return row ? p.across : p.up; }
    [[nodiscard]] const AxisPlacement& acrossOf(const Placement& p) const { return row ? p.up : p.across; }

    // An edge in the direction of the line is extra room before or behind the child.
    [[nodiscard]] float before(const Placement& p) const { return unitsOf(row ? p.across.near : p.up.far); }
    [[nodiscard]] float behind(const Placement& p) const { return unitsOf(row ? p.across.far : p.up.near); }

private:
    [[nodiscard]] static float unitsOf(const auto& edge) { return edge ? edge->units : 0; }
};

// The children of a row or column, while they find their sizes and places. Each is measured first; then the
// panel takes its own size, and each is placed.
class Line
{
public:
    Line(const Panel& panel, std::size_t count)
        : panel_(panel), flow_(panel.flow()), way_{flow_.order == Order::Row}, gaps_(float(count) - 1),
          gap_(way_.row ? flow_.gap.x : flow_.gap.y),
          hugsAlong_(way_.row ? flow_.hugsWidth : flow_.hugsHeight),
          hugsAcross_(way_.row ? flow_.hugsHeight : flow_.hugsWidth), used_(count > 0 ? gap_ * gaps_ : 0)
    {}

    void measure(Node& node, Widget* widget)
    {
        const Placement& placement = placementOf(widget);
        const auto& length = way_.alongOf(placement).size;
        fit(widget, length ? std::optional(length->of(way_.along(panel_.inside().size()))) : std::nullopt);
        grows_ += placement.grow;
        if (placement.grow == 0 || hugsAlong_)
            used_ += way_.along(node.size());
        used_ += way_.before(placement) + way_.behind(placement);
        thickest_ = std::max(thickest_, way_.across(node.size()));
    }
    [[nodiscard]] Size contents() const { return way_.row ? Size{used_, thickest_} : Size{thickest_, used_}; }

    void beginPlacing()
    {
        panelHasSize_ = true;
        left_ = std::max(0.f, way_.along(panel_.inside().size()) - used_);
        spread_ = flow_.spread && gaps_ > 0 && grows_ == 0 ? left_ / gaps_ : 0;
        at_ = flow_.centred ? left_ / 2 : 0;
    }
    void place(Node& node, Widget* widget)
    {
        const Placement& placement = placementOf(widget);
        auto* const panel = dynamic_cast<Panel*>(&node);
        if (panel && !way_.row && panel->alternates())
            panel->setEven(shaded_++ % 2 == 1);
        if (placement.grow > 0 && !hugsAlong_)
            fit(widget, left_ * placement.grow / grows_);
        else if (hugsAcross_) // what is given a length of its own no longer follows its contents
            fit(widget, panel || !way_.alongOf(placement).size ? std::nullopt
                                                               : std::optional(way_.along(node.size())));
        at_ += way_.before(placement);
        putAt(node, placement);
        at_ += way_.along(node.size()) + way_.behind(placement) + gap_ + spread_;
    }

private:
    void fit(Widget* widget, std::optional<float> along) const
    {
        if (!widget)
            return;
        const AxisPlacement& axis = way_.acrossOf(placementOf(widget));
        const float room = way_.across(panel_.inside().size());
        const bool isRoomKnown = !hugsAcross_ || panelHasSize_;
        std::optional<float> across;
        if (isRoomKnown || axis.size)
            across = axis.length(room);
        if (!across && isRoomKnown && flow_.align == Flow::Across::Stretch)
            across = room;
        way_.row ? widget->fit(along, across) : widget->fit(across, along);
    }
    void putAt(Node& node, const Placement& placement) const
    {
        const Rect room = panel_.inside();
        const float breadth = way_.across(room.size());
        const float thickness = way_.across(node.size());
        const AxisPlacement& across = way_.acrossOf(placement);
        const bool isPlaced = across.near || across.far || across.centre;
        const float aligned = startOf(flow_.align, breadth, thickness);
        if (way_.row) {
            const float up = isPlaced ? across.in(breadth, thickness).start : breadth - thickness - aligned;
            node.setCorner({room.x + at_, room.y + up});
        } else {
            const float right = isPlaced ? across.in(breadth, thickness).start : aligned;
            node.setCorner({room.x + right, room.top() - at_ - node.size().height});
        }
    }

    const Panel& panel_;
    const Flow& flow_;
    const Way way_;
    const float gaps_; // how many
    const float gap_;
    const bool hugsAlong_;
    const bool hugsAcross_;
    float used_;
    float thickest_ = 0;
    float grows_ = 0;
    bool panelHasSize_ = false;
    float left_ = 0;
    float spread_ = 0; // on top of each gap
    float at_ = 0;
    int shaded_ = 0;
};

} // namespace

Panel::Panel(const Panel& other)
    : WidgetOf(other), look_(other.look_), ground_(other.ground_ ? other.ground_->clone() : nullptr),
      flow_(other.flow_), pad_(other.pad_), even_(other.even_), arranged_(other.arranged_)
{}

void Panel::setLook(std::string_view name)
{
    look_ = name;
    const Style* const style = name.empty() ? nullptr : findStyle(name);
    if (!style) {
        ground_.reset();
        setPaints(false);
    } else if (!style->picture.empty()) {
        setGround(even_ && !style->even.empty() ? style->even : style->picture);
    } else if (style->colour.a > 0) {
        ground_ = std::make_unique<ColourBox>(style->colour, size());
        setPaints(true);
    }
}

void Panel::setEven(bool even)
{
    if (std::exchange(even_, even) != even && alternates())
        setLook(look_);
}

bool Panel::alternates() const
{
    const Style* const style = look_.empty() ? nullptr : findStyle(look_);
    return style && !style->even.empty();
}

void Panel::setGround(std::string_view picture, bool grey, Colour tint)
{
    const Picture& drawn = textures().picture(picture);
    if (drawn.sliced) {
        auto ground = std::make_unique<NineSlice>(picture, size());
        ground->setGrey(grey);
        ground_ = std::move(ground);
    } else {
        auto ground = std::make_unique<Sprite>(picture);
        ground->setGrey(grey);
        ground->setFit(Fit::Stretch);
        ground_ = std::move(ground);
    }
    ground_->setSize(size());
    ground_->setTint(tint);
    setPaints(true, drawn.air);
}

void Panel::paint(Canvas& canvas, const Transform& place, Colour colour) const
{
    if (ground_)
        ground_->draw(canvas, place, colour);
}

void Panel::setFlow(const Flow& flow)
{
    flow_ = flow;
    arranged_ = false;
}

void Panel::setPad(const Edges& pad)
{
    pad_ = pad;
    arranged_ = false;
}

void Panel::onResize()
{
    WidgetOf::onResize();
    if (ground_)
        ground_->setSize(size());
    if (!arranging_)
        arrange();
}

void Panel::onChildrenChanged()
{
    if (flow_.order != Order::Free && arranged_ && !arranging_)
        arrange();
}

void Panel::fit(std::optional<float> width, std::optional<float> height)
{
    flow_.hugsWidth = flow_.hugsWidth && !width;
    flow_.hugsHeight = flow_.hugsHeight && !height;
    const Size before = size();
    Widget::fit(width, height);
    if (!arranged_ && size() == before)
        arrange();
}

void Panel::arrange()
{
    const bool outer = !std::exchange(arranging_, true);
    arranged_ = true;
    beforeArranging();
    switch (flow_.order) {
    case Order::Free:
        placeChildren(*this, inside());
        break;
    case Order::Row:
    case Order::Column:
        arrangeLine();
        break;
    case Order::Grid:
        arrangeGrid();
        break;
    }
    afterArranging();
    if (outer)
        arranging_ = false;
}

void Panel::arrangeAfter(const std::function<void()>& changes)
{
    const Scoped after([this, outer = !std::exchange(arranging_, true)] {
        if (!outer)
            return;
        arranging_ = false;
        onChildrenChanged();
    });
    changes();
}

std::vector<Panel::Item> Panel::items() const
{
    std::vector<Item> found;
    for (const NodePtr& child : children()) {
        auto* const widget = child->asWidget();
        if (!placementOf(widget).skipped && child->visible())
            found.push_back({child.get(), widget});
    }
    return found;
}

void placeChildren(Node& holder, const Rect& inside)
{
    for (const NodePtr& node : holder.children()) {
        auto* const widget = node->asWidget();
        if (!widget || !widget->placement() || widget->placement()->skipped)
            continue; // placed by code, or a template
        const Placement& placement = *widget->placement();
        const Rect room = placement.overPad ? holder.bounds() : inside;
        widget->fit(placement.across.length(room.width), placement.up.length(room.height));
        node->setCorner({room.x + placement.across.in(room.width, node->size().width).start,
                         room.y + placement.up.in(room.height, node->size().height).start});
        if (placement.covers) {
            node->moveAnchor({0.5f, 0.5f});
            node->setScale(
                std::max({1.f, room.width / node->size().width, room.height / node->size().height}));
        }
    }
}

void Panel::arrangeLine()
{
    const std::vector<Item> all = items();
    Line line(*this, all.size());
    for (const auto& [node, widget] : all)
        line.measure(*node, widget);
    hug(line.contents());
    line.beginPlacing();
    for (const auto& [node, widget] : all)
        line.place(*node, widget);
}

void Panel::arrangeGrid()
{
    const std::vector<Item> all = items();
    Size cell;
    for (const auto& [node, widget] : all) {
        const Placement& placement = placementOf(widget);
        if (widget)
            widget->fit(placement.across.size ? placement.across.length(inside().width) : std::nullopt,
                        placement.up.size ? placement.up.length(inside().height) : std::nullopt);
        cell = {std::max(cell.width, node->size().width), std::max(cell.height, node->size().height)};
    }
    const int columns = std::max(1, flow_.columns);
    const int lines = (int(all.size()) + columns - 1) / columns;
    const int across = std::min(columns, int(all.size()));
    hug({float(across) * (cell.width + flow_.gap.x) - flow_.gap.x,
         float(lines) * (cell.height + flow_.gap.y) - flow_.gap.y});

    const Rect room = inside();
    for (int i = 0; i < int(all.size()); ++i) {
        Node& node = *all[std::size_t(i)].node;
        const float x =
            float(i % columns) * (cell.width + flow_.gap.x) + (cell.width - node.size().width) / 2;
        const float y =
            float(i / columns) * (cell.height + flow_.gap.y) + (cell.height - node.size().height) / 2;
        node.setCorner({room.x + x, room.top() - y - node.size().height});
    }
}

void Panel::hug(Size contents)
{
    contents_ = {std::max(0.f, contents.width) + pad_.left + pad_.right,
                 std::max(0.f, contents.height) + pad_.top + pad_.bottom};
    setSize({flow_.hugsWidth ? std::max(flow_.least.width, contents_.width) : size().width,
             flow_.hugsHeight ? std::max(flow_.least.height, contents_.height) : size().height});
}
