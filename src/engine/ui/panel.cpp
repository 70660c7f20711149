#include "engine/ui/panel.hpp"

#include "engine/draw/nine_slice.hpp"
#include "engine/draw/shapes.hpp"
#include "engine/draw/sprite.hpp"
#include "engine/ui/services.hpp"

#include <utility>

namespace {

// What a row and a column have in common: a direction along which the children follow each other.
struct Way
{
    bool row;

    [[nodiscard]] float along(Size size) const { return row ? size.width : size.height; }
    [[nodiscard]] float across(Size size) const { return row ? size.height : size.width; }
    [[nodiscard]] const AxisPlacement& alongOf(const Placement& p) const { return row ? p.across : p.up; }
    [[nodiscard]] const AxisPlacement& acrossOf(const Placement& p) const { return row ? p.up : p.across; }
};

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

std::vector<Panel::Item> Panel::items() const
{
    std::vector<Item> found;
    for (const NodePtr& child : children()) {
        auto* const widget = dynamic_cast<Widget*>(child.get());
        if (!placementOf(widget).skipped && child->visible())
            found.push_back({child.get(), widget});
    }
    return found;
}

void placeChildren(Node& holder, const Rect& inside)
{
    for (const NodePtr& node : holder.children()) {
        auto* const widget = dynamic_cast<Widget*>(node.get());
        if (!widget || !widget->placement() || widget->placement()->skipped)
            continue; // placed by code, or a template
        const Placement& placement = *widget->placement();
        Rect room = placement.overPad ? holder.bounds() : inside;
        if (placement.safe) {
            const Rect safe = uiServices().unsafe.inside(room.size());
            room = {room.x + safe.x, room.y + safe.y, safe.width, safe.height};
        }
        widget->fit(placement.across.length(room.width), placement.up.length(room.height));
        node->setCorner({room.x + placement.across.in(room.width, node->size().width).start,
                         room.y + placement.up.in(room.height, node->size().height).start});
    }
}

void Panel::arrangeLine()
{
    const Way way{flow_.order == Order::Row};
    const std::vector<Item> all = items();
    const bool hugsAlong = way.row ? flow_.hugsWidth : flow_.hugsHeight;
    const bool hugsAcross = way.row ? flow_.hugsHeight : flow_.hugsWidth;
    const float gap = way.row ? flow_.gap.x : flow_.gap.y;
    float used = all.empty() ? 0 : gap * float(all.size() - 1);
    float thickest = 0;
    float grows = 0;
    bool hugged = false; // the line knows how thick it is

    const auto fitItem = [&](const Item& item, std::optional<float> along) {
        const Placement& placement = placementOf(item.widget);
        if (!item.widget)
            return;
        const AxisPlacement& axis = way.acrossOf(placement);
        const float room = way.across(inside().size());
        std::optional<float> across;
        if (!hugsAcross || hugged || axis.size)
            across = axis.length(room);
        if (!across && flow_.align == Flow::Across::Stretch && (!hugsAcross || hugged))
            across = room;
        if (way.row)
            item.widget->fit(along, across);
        else
            item.widget->fit(across, along);
    };
    // An edge in the direction of the line is extra room before or behind the child.
    const auto before = [&](const Placement& p) {
        const auto& edge = way.row ? p.across.near : p.up.far;
        return edge ? edge->units : 0;
    };
    const auto behind = [&](const Placement& p) {
        const auto& edge = way.row ? p.across.far : p.up.near;
        return edge ? edge->units : 0;
    };

    for (const Item& item : all) {
        const Placement& placement = placementOf(item.widget);
        const AxisPlacement& axis = way.alongOf(placement);
        grows += placement.grow;
        fitItem(item, axis.size ? std::optional(axis.size->of(way.along(inside().size()))) : std::nullopt);
        if (placement.grow == 0 || hugsAlong)
            used += way.along(item.node->size());
        used += before(placement) + behind(placement);
        thickest = std::max(thickest, way.across(item.node->size()));
    }
    hug(way.row ? Size{used, thickest} : Size{thickest, used});
    hugged = true;

    const Rect room = inside();
    const float left = std::max(0.f, way.along(room.size()) - used);
    const float spread = flow_.spread && all.size() > 1 && grows == 0 ? left / float(all.size() - 1) : 0;
    float at = flow_.centred ? left / 2 : 0;
    int index = 0;
    for (const Item& item : all) {
        const Placement& placement = placementOf(item.widget);
        auto* const panel = dynamic_cast<Panel*>(item.node);
        if (panel && !way.row && panel->alternates())
            panel->setEven(index++ % 2 == 1);
        if (placement.grow > 0 && !hugsAlong)
            fitItem(item, left * placement.grow / grows);
        else if (hugsAcross) // what is given a length of its own no longer follows its contents
            fitItem(item, panel || !way.alongOf(placement).size
                              ? std::nullopt
                              : std::optional(way.along(item.node->size())));
        const Size size = item.node->size();
        const float length = way.along(size);
        const float thickness = way.across(size);
        const float breadth = way.across(room.size());
        const AxisPlacement& across = way.acrossOf(placement);
        const bool placed = across.near || across.far || across.centre;
        at += before(placement);
        if (way.row) {
            const float up = placed ? across.in(breadth, thickness).start
                                    : breadth - thickness - startOf(flow_.align, breadth, thickness);
            item.node->setCorner({room.x + at, room.y + up});
        } else {
            const float right =
                placed ? across.in(breadth, thickness).start : startOf(flow_.align, breadth, thickness);
            item.node->setCorner({room.x + right, room.top() - at - length});
        }
        at += length + behind(placement) + gap + spread;
    }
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
