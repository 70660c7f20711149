/*
 * Turns the elements of a layout file into a tree of widgets. loadLayout reads the file, lets a
 * Builder make the tree from its root and fits the result to the design size. For each element the
 * Builder looks up a maker by kind; the maker creates the widget, applies its style and builds the
 * children by coming back to build. Common attributes and the placement follow after the maker,
 * because the style's defaults are added to the attributes in there. Faults are collected on the
 * way and leave the rest of the tree standing. A layout used inside another gets a Builder of its
 * own, one level deeper.
 */
#include "engine/ui/layout.hpp"

#include "engine/anim/armature.hpp"
#include "engine/base/log.hpp"
#include "engine/draw/particles.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/attributes.hpp"
#include "engine/ui/controls.hpp"
#include "engine/ui/layout_files.hpp"
#include "engine/ui/lists.hpp"
#include "engine/ui/rich_text.hpp"
#include "engine/ui/services.hpp"
#include "engine/ui/style_sheet.hpp"
#include "engine/ui/text_input.hpp"
#include "engine/ui/web_view.hpp"

namespace {

constexpr float SMALLEST_TEXT = 18;
constexpr float CIRCLE = 1e6;       // a radius
constexpr int DEEPEST_NESTING = 16; // a layout that uses itself

// Where the parent puts its children decides what a missing place means.
enum class Inside
{
    Panel,
    Line, // row, column or grid
};

// Works on one file: file_ carries its name for the complaints and the list they go to, and depth_
// says how many uses lie between it and the outermost layout, which has 0.
class Builder
{
public:
    Builder(std::string file, std::vector<LayoutProblem>& problems, int depth)
        : file_{std::move(file), problems}, depth_(depth)
    {}

    // nullptr for what is left out.
    NodePtr build(const Element& element, const Attributes* user, Inside inside = Inside::Panel);
    // A whole file.
    NodePtr buildRoot(const Element& root, const Attributes* user);

private:
    using Maker = NodePtr (Builder::*)(Attributes&);
    static Maker makerOf(std::string_view kind);

    NodePtr makePanel(Attributes&);
    // These three exist because the table in makerOf holds pointers to members of one signature,
    // which has no room for the order.
    NodePtr makeRow(Attributes& a) { return makeFlow(a, Order::Row); }
    NodePtr makeColumn(Attributes& a) { return makeFlow(a, Order::Column); }
    NodePtr makeGrid(Attributes& a) { return makeFlow(a, Order::Grid); }
    NodePtr makeTabs(Attributes&);
    NodePtr makeFlow(Attributes&, Order);
    NodePtr makeImage(Attributes&);
    NodePtr makeText(Attributes&);
    NodePtr makeRich(Attributes&);
    NodePtr makeButton(Attributes&);
    NodePtr makeCheck(Attributes&);
    NodePtr makeSlider(Attributes&);
    NodePtr makeBar(Attributes&);
    NodePtr makeRing(Attributes&);
    NodePtr makeInput(Attributes&);
    NodePtr makeScroll(Attributes&);
    NodePtr makeList(Attributes&);
    NodePtr makeTable(Attributes&);
    NodePtr makePages(Attributes&);
    NodePtr makeWheel(Attributes&);
    NodePtr makeWeb(Attributes&);
    NodePtr makeArmature(Attributes&);
    NodePtr makeParticles(Attributes&);
    NodePtr makeUse(Attributes&);

    void dressPanel(Panel& panel, Attributes& a, std::string_view usualStyle = "");
    void dressButton(Button& button, Attributes& a, std::string_view usualStyle);
    void setFlow(Panel& panel, Attributes& a, Order order);
    void dressScroll(ScrollView& view, Attributes& a);
    void addChildren(Node& holder, const Attributes& a, Inside inside);
    void setCommon(Node& node, const Attributes& a);
    // Lets axisPlacement serve both axes: near is left or bottom, far is right or top. The index
    // picks the part of a pair, so "center" and "size" give their first number across and their
    // second one up.
    struct AxisNames
    {
        std::string_view near, far, centre, size;
        std::size_t index; // in "center" and "size"
    };
    [[nodiscard]] AxisPlacement axisPlacement(const Attributes& a, const AxisNames& names);
    void setPlacement(Node& node, const Attributes& a, Inside inside);

    LayoutFile file_;
    int depth_;
};

// --- The parts that all elements share ---

NodePtr Builder::build(const Element& element, const Attributes* user, Inside inside)
{
    Attributes a(element, user, file_);
    // Looks at what the element says itself, not at its style. Any value but an empty one and "no"
    // counts as yes, even "0": `if=""` leaves the element out, while a missing `if` keeps it.
    const auto says = [&a](std::string_view name, bool otherwise) {
        const auto value = a.getOwn(name);
        return value ? !value->empty() && *value != "no" : otherwise;
    };
    // Judged before the maker runs, so nothing inside a left-out element is built or complained
    // about.
    if (!says("if", true) || says("unless", false) || (says("sample-only", false) && !uiServices().samples))
        return nullptr;
    const Maker maker = makerOf(element.kind);
    if (!maker) {
        a.complain(concat("there is no element <", element.kind, ">"));
        return nullptr;
    }
    NodePtr node = (this->*maker)(a);
    if (!node)
        return nullptr;
    // Must follow the maker, which may have added the defaults of a style to the attributes. The
    // search for unknown names comes last, since an attribute is known by having been read.
    setCommon(*node, a);
    setPlacement(*node, a, inside);
    for (const std::string_view name : a.unknown())
        a.complain(concat("<", element.kind, "> has no attribute ", name));
    return node;
}

// Most values fall back on what the node already has. That matters for a used layout, which passes
// here twice: first with the attributes of its root, then with those of the element that uses it.
// An opacity set by the root thus stays unless the user gives another.
void Builder::setCommon(Node& node, const Attributes& a)
{
    if (const auto name = a.get("name"))
        node.setName(*name);
    node.setTag(int(a.number("tag", float(node.tag()))));
    node.setZOrder(int(a.number("z", float(node.zOrder()))));
    node.setRotation(a.number("rotation", node.rotation()));
    node.setOpacity(a.number("opacity", node.opacity()));
    // The tint is touched only if a colour is named and found; a wrong name is reported and leaves
    // the node as it was.
    if (const std::string tint = a.text("tint"); !tint.empty()) {
        if (const auto colour = styleSheet().colour(&tint))
            node.setTint(*colour);
        else
            a.complain(concat("there is no colour \"", tint, "\""));
    }
    node.setMirrored(a.flag("mirrored", node.mirrored()));
    node.setClips(a.flag("clips", node.clips()));
    // A template is hidden whatever `visible` says, as it is a pattern for rows or cells.
    node.setVisible(a.flag("visible", node.visible()) && !a.flag("template", false));
    // One number serves both directions: "2" scales by 2 and 2, "2 1" by 2 across and 1 up.
    if (const std::vector<float> scale = a.numbers("scale", 1, 2); !scale.empty())
        node.setScale({scale.front(), scale.back()});

    (void)a.getOwn("role"); // read by the table around it
    // The cast to a reference throws if the node is no Widget, so each maker has to return one.
    Widget& widget = dynamic_cast<Widget&>(node);
    widget.setSwallowing(a.flag("swallows", widget.swallowing()));
    if (const auto sound = a.get("sound"))
        widget.setSound(*sound);
    if (a.get("enabled"))
        widget.setEnabled(a.flag("enabled", true));
}

// Reads one axis in two rounds, first from the element itself, then from its style. If the style
// says left="10" width="200" and the element right="5", the first round finds far = 5, the second
// skips the place, so that left is dropped, and still takes the width of 200.
AxisPlacement Builder::axisPlacement(const Attributes& a, const AxisNames& names)
{
    AxisPlacement axis;
    const auto part = [&](const std::optional<std::string>& value, std::string_view name, std::size_t index) {
        if (!value || value->empty())
            return std::optional<Length>();
        const std::vector<std::string_view> parts = split(*value, ' ');
        // A single length is used for both axes: with "40" index 1 is cut down to 0. With "40 20"
        // the axis across gets 40 and the one up gets 20.
        if (parts.size() <= 2)
            return a.length(name, parts[std::min(index, parts.size() - 1)]);
        a.complain(concat(name, "=\"", *value, "\": one or two lengths were expected"));
        return std::optional<Length>();
    };
    // A place that the element gives itself replaces the whole one of its style, and so does a size.
    for (const auto source : {&Attributes::getOwn, &Attributes::getDefault}) {
        const auto get = [&](std::string_view name) { return (a.*source)(name); };
        if (!axis.near && !axis.far && !axis.centre) {
            axis.near = part(get(names.near), names.near, 0);
            axis.far = part(get(names.far), names.far, 0);
            const auto both = get("center");
            // "center" goes before centerX and centerY within the same round; they are looked at
            // only where it is missing.
            axis.centre = both ? part(both, "center", names.index) : part(get(names.centre), names.centre, 0);
        }
        if (!axis.size)
            axis.size = part(get(names.size), names.size, 0);
        // The size of one axis goes before the pair: width="80" size="100 50" gives 80 by 50.
        if (!axis.size)
            axis.size = part(get("size"), "size", names.index);
    }
    return axis;
}

// Gathers all that the parent needs to place the node, then sets the anchor and the alignment of
// texts that follow from it. It needs the finished node, since the flow of a panel and the
// placement of a used layout's root are asked for here.
void Builder::setPlacement(Node& node, const Attributes& a, Inside inside)
{
    Placement placement;
    placement.across = axisPlacement(a, {"left", "right", "centerX", "width", 0});
    placement.up = axisPlacement(a, {"bottom", "top", "centerY", "height", 1});
    // What a used layout says itself stands behind what its user says.
    if (const Placement* const own = dynamic_cast<Widget&>(node).placement()) {
        placement.across = placement.across.over(own->across);
        placement.up = placement.up.over(own->up);
    }
    // Merging stops at places and sizes. These four are taken from the present element alone and
    // replace what the root of a used layout said.
    placement.grow = a.number("grow", 0);
    placement.overPad = a.flag("over-pad", false);
    placement.covers = a.flag("covers", false);
    placement.skipped = a.flag("template", false);

    const auto* const panel = dynamic_cast<Panel*>(&node);
    // Each axis is judged for itself: a free panel with a height but no width fills across and
    // keeps its height. Buttons are panels by type, yet they are left out here, and so are rows,
    // columns and grids, whose order isn't Free.
    const bool fills = panel && panel->flow().order == Order::Free && !dynamic_cast<Button*>(&node) &&
                       !dynamic_cast<RichText*>(&node);
    placement.across.fills = fills && !placement.across.size;
    placement.up.fills = fills && !placement.up.size;

    // What takes its own size grows away from where it is pinned; all else turns and scales about its middle.
    const bool ownSize = dynamic_cast<Label*>(&node) || dynamic_cast<RichText*>(&node) ||
                         (panel && panel->flow().order != Order::Free);
    // A text with right="20" and no width gets 1 across, so its right edge stays while a longer
    // text reaches further left. With left alone it gets 0. A size, both edges or neither of them
    // give 0.5.
    const auto anchor = [ownSize](const AxisPlacement& axis) {
        return !ownSize || axis.size || (axis.near && axis.far) ||
                       axis.near.has_value() == axis.far.has_value()
                   ? 0.5f
               : axis.near ? 0.f
                           : 1.f;
    };
    node.setAnchor({anchor(placement.across), anchor(placement.up)});

    if (auto* const label = dynamic_cast<Text*>(&node)) {
        static constexpr std::array ACROSS{std::pair<std::string_view, Align>{"left", Align::Start},
                                           std::pair<std::string_view, Align>{"center", Align::Middle},
                                           std::pair<std::string_view, Align>{"right", Align::End}};
        static constexpr std::array DOWN{std::pair<std::string_view, Align>{"top", Align::Start},
                                         std::pair<std::string_view, Align>{"middle", Align::Middle},
                                         std::pair<std::string_view, Align>{"bottom", Align::End}};
        // Near is asked first, so a text pinned at both edges starts at the left. In a row, column
        // or grid it starts there too, even if only `right` is given. `align` overrules all this.
        const Align usual = placement.across.near || inside == Inside::Line ? Align::Start
                            : placement.across.far                          ? Align::End
                                                                            : Align::Middle;
        label->setAlign(a.choice("align", ACROSS, usual), a.choice("valign", DOWN, Align::Middle));
    }
    // Handed over as const, so everything has to be in it by now; a later change takes a new
    // Placement.
    dynamic_cast<Widget&>(node).setPlacement(std::make_shared<const Placement>(placement));
}

// Children get the user of this element, not the element itself, so everything in one file sees
// the same user. What build leaves out is skipped.
void Builder::addChildren(Node& holder, const Attributes& a, Inside inside)
{
    for (const Element& child : a.element().children)
        if (NodePtr node = build(child, a.user(), inside))
            holder.add(std::move(node));
}

// --- One function for each element ---

void Builder::dressPanel(Panel& panel, Attributes& a, std::string_view usualStyle)
{
    const std::string style = a.get("style").value_or(std::string(usualStyle));
    if (!style.empty()) {
        const Element* const defaults = styleSheet().element(style);
        // An unknown style ends the dressing here, before the look and the pad are set; the panel
        // itself is still used.
        if (!defaults)
            return a.complain(concat("there is no style \"", style, "\""));
        a.addDefaults(defaults);
        panel.setLook(style);
        // Ribbon, close button and the like.
        for (const Element& decoration : defaults->children)
            if (NodePtr node = build(decoration, &a))
                panel.add(std::move(node));
    }
    // Read after addDefaults, so a pad given by the style counts as well.
    panel.setPad(a.pad());
}

// Reads gap, columns and the like, so it has to run after dressPanel if the style is to supply
// them.
void Builder::setFlow(Panel& panel, Attributes& a, Order order)
{
    static constexpr std::array ALIGN{
        std::pair<std::string_view, Flow::Across>{"start", Flow::Across::Start},
        std::pair<std::string_view, Flow::Across>{"center", Flow::Across::Centre},
        std::pair<std::string_view, Flow::Across>{"end", Flow::Across::End},
        std::pair<std::string_view, Flow::Across>{"stretch", Flow::Across::Stretch}};
    Flow flow;
    flow.order = order;
    flow.align = a.choice("align", ALIGN, Flow::Across::Centre);
    flow.spread = a.flag("spread", false);
    flow.gap = a.gap();
    flow.columns = int(a.number("columns", 1));
    flow.hugsWidth = flow.hugsHeight = true; // until the layout or the parent gives a size
    // Two numbers or nothing: min="300 60" makes 300 by 60 the least size.
    if (const std::vector<float> least = a.numbers("min", 2, 2); !least.empty()) {
        flow.least = {least[0], least[1]};
        flow.centred = true; // a title that is shorter than its ribbon
    }
    panel.setFlow(flow);
}

NodePtr Builder::makePanel(Attributes& a)
{
    auto panel = std::make_unique<Panel>();
    dressPanel(*panel, a);
    addChildren(*panel, a, Inside::Panel);
    return panel;
}

NodePtr Builder::makeFlow(Attributes& a, Order order)
{
    auto panel = std::make_unique<Panel>();
    dressPanel(*panel, a);
    setFlow(*panel, a, order);
    addChildren(*panel, a, Inside::Line);
    return panel;
}

NodePtr Builder::makeTabs(Attributes& a)
{
    auto tabs = std::make_unique<Tabs>();
    dressPanel(*tabs, a, "tabs");
    setFlow(*tabs, a, Order::Row);
    addChildren(*tabs, a, Inside::Line);
    return tabs;
}

NodePtr Builder::makeImage(Attributes& a)
{
    static constexpr std::array FIT{std::pair<std::string_view, Fit>{"inside", Fit::Inside},
                                    std::pair<std::string_view, Fit>{"cover", Fit::Cover},
                                    std::pair<std::string_view, Fit>{"stretch", Fit::Stretch}};
    auto image = std::make_unique<Image>();
    const std::string picture = a.text("picture");
    if (!picture.empty()) {
        // A missing picture is reported but still handed on, here as in the button and the ring.
        if (!textures().has(picture))
            a.complain(concat("there is no picture \"", picture, "\""));
        image->setPictureAndSize(picture);
    }
    image->setFit(a.choice("fit", FIT, Fit::Inside));
    // "yes" stands for the huge radius; anything else is read as a number, 0 if it is missing.
    image->setRadius(a.text("round") == "yes" ? CIRCLE : a.number("round", 0));
    image->setHitsPicture(a.flag("hit", false));
    image->setGrey(a.flag("dimmed", false));
    addChildren(*image, a, Inside::Panel);
    return image;
}

// The order counts: the look comes first because the smallest size is worked out from its style,
// and `shrinks` comes after the usual limits because it replaces them.
NodePtr Builder::makeText(Attributes& a)
{
    auto label = std::make_unique<Text>();
    const std::string style = a.get("style").value_or("text");
    bool known = true;
    (void)styleSheet().text(style, known);
    if (!known)
        a.complain(concat("style=\"", style, "\": a text style and a colour were expected"));
    label->setLook(style);
    label->setStruck(a.flag("struck", false));
    // Kept as text because it may be a word: "1", also the default, forbids wrapping, "any" is
    // passed on as 0, and "3" as three lines.
    const std::string lines = a.get("lines").value_or("1");
    if (lines == "1")
        label->setWrap(Wrap::Never);
    else
        label->setMaxLines(lines == "any" ? 0 : int(a.number("lines", 0)));
    // The limit can't exceed the size of the style itself: a style of 30 gives 18, one of 14 gives
    // 14.
    label->setSmallestSize(std::min(SMALLEST_TEXT, label->style().size));
    label->setWidest(a.number("widest", 0));
    // An explicit limit replaces the one above, so shrinks="12" allows 12 even for a style of 30.
    // Zero, a negative number or no attribute leaves the usual limit.
    if (const float smallest = a.number("shrinks", 0); smallest > 0) {
        label->setSmallestSize(smallest);
        label->setMaxLines(int(a.number("lines", 1)));
    }
    label->setText(a.words("text"));
    return label;
}

NodePtr Builder::makeRich(Attributes& a)
{
    auto rich = std::make_unique<RichText>();
    rich->setCentred(a.text("align") == "center");
    const std::string style = a.get("style").value_or("text");
    if (const std::string shown = a.words("text"); !shown.empty())
        rich->show({rich::text(shown, style)});
    return rich;
}

NodePtr Builder::makeButton(Attributes& a)
{
    auto button = std::make_unique<Button>();
    dressButton(*button, a, "plain");
    return button;
}

void Builder::dressButton(Button& button, Attributes& a, std::string_view usualStyle)
{
    dressPanel(button, a, usualStyle);
    // Asks for the element's own picture; one that comes from the style is not taken for this.
    if (const auto picture = a.getOwn("picture"); picture && !picture->empty()) {
        if (!textures().has(*picture))
            a.complain(concat("there is no picture \"", *picture, "\""));
        button.setPicture(*picture);
        // Only a first size: the placement set later by build can bring another.
        button.setSize(textures().picture(*picture).size); // unless the layout or the style knows better
    }
    if (const std::string caption = a.words("caption"); !caption.empty())
        button.setCaption(caption);
    addChildren(button, a, Inside::Panel);
    button.setDimmed(a.flag("dimmed", false));
}

NodePtr Builder::makeCheck(Attributes& a)
{
    auto box = std::make_unique<CheckBox>();
    dressPanel(*box, a, "check");
    box->setChecked(a.flag("checked", false));
    return box;
}

NodePtr Builder::makeSlider(Attributes& a)
{
    auto slider = std::make_unique<Slider>();
    dressPanel(*slider, a, "bar-teal");
    // Both ends of the range are set before the value, so that setValue meets the final ones.
    slider->setHighest(int(a.number("max", 100)));
    slider->setLowest(int(a.number("min", 0)));
    slider->setValue(int(a.number("value", 0)));
    return slider;
}

NodePtr Builder::makeBar(Attributes& a)
{
    auto bar = std::make_unique<Bar>();
    dressPanel(*bar, a, "bar-teal");
    bar->setLook(a.get("style").value_or("bar-teal"));
    bar->setPercent(a.number("value", 0));
    addChildren(*bar, a, Inside::Panel);
    return bar;
}

NodePtr Builder::makeRing(Attributes& a)
{
    const std::string picture = a.text("picture");
    if (!textures().has(picture))
        a.complain(concat("there is no picture \"", picture, "\""));
    auto ring = std::make_unique<Ring>(picture);
    // The layout speaks in percent, the ring in parts of one: value="75" becomes 0.75. Without a
    // value the ring is full, whereas a bar starts at 0.
    ring->setProgress(a.number("value", 100) / 100);
    return ring;
}

NodePtr Builder::makeInput(Attributes& a)
{
    auto input = std::make_unique<TextInput>();
    dressPanel(*input, a, "input");
    input->setPlaceholder(a.words("placeholder"));
    input->setLimit(int(a.number("limit", 0)));
    // Only tells one line from several: lines="2" and lines="5" do the same here.
    input->setManyLines(a.number("lines", 1) > 1);
    input->setNumeric(a.flag("numeric", false));
    input->setMasked(a.flag("masked", false));
    return input;
}

// Shared by scroll views, lists, tables, pages and wheels. None of them has a usual style, so
// without `style` dressPanel is not called at all.
void Builder::dressScroll(ScrollView& view, Attributes& a)
{
    if (a.get("style"))
        dressPanel(view, a);
    // The pad belongs to the content, so it moves along when scrolled. The view's own is cleared
    // afterwards because dressPanel may have set it; otherwise it would count twice.
    view.content().setPad(a.pad());
    view.setPad({});
    view.setDirection(a.direction());
    view.setBounces(a.flag("bounce", true));
    view.setScrollBar(a.flag("scrollbar", view.scrollBar()));
}

NodePtr Builder::makeScroll(Attributes& a)
{
    auto view = std::make_unique<ScrollView>();
    dressScroll(*view, a);
    if (const std::vector<float> size = a.numbers("content", 2, 2); !size.empty())
        view->setContentSize({size[0], size[1]});
    addChildren(view->content(), a, Inside::Panel);
    return view;
}

// Sorts its children by `template`: those without it become rows at once, the first with it
// becomes the pattern for rows, and further ones are added under their names.
NodePtr Builder::makeList(Attributes& a)
{
    auto list = std::make_unique<ListView>();
    dressScroll(*list, a);
    list->setGap(a.gap());
    for (const Element& element : a.element().children) {
        NodePtr row = build(element, a.user(), Inside::Line);
        if (!row)
            continue;
        // build has given each node a placement by now, so the pointer can be followed without a
        // test.
        if (!dynamic_cast<const Widget&>(*row).placement()->skipped)
            list->insert(std::move(row));
        else if (!list->rowTemplate())
            list->setTemplate(std::move(row));
        else
            list->add(std::move(row)); // a second kind of row, found by its name
    }
    return list;
}

NodePtr Builder::makeTable(Attributes& a)
{
    auto table = std::make_unique<TableView>();
    dressScroll(*table, a);
    table->setGap(a.gap());
    table->setColumns(int(a.number("columns", 1)));
    table->setCentred(a.flag("centred", false));
    for (const Element& element : a.element().children) {
        // Asked of the element, since the built node doesn't carry the role. Its mere presence
        // makes a marker; the value isn't compared. setCommon reads the attribute as well, which
        // keeps it from being reported as unknown.
        const bool marker = element.attribute("role") != nullptr;
        NodePtr node = build(element, a.user(), Inside::Line);
        if (!node)
            continue;
        if (marker)
            table->setMarker(std::move(node));
        else if (!table->cellTemplate())
            table->setTemplate(std::move(node));
        else
            a.complain("a table has one cell and one element with role=\"marker\"");
    }
    if (!table->cellTemplate())
        a.complain("the cell of the table was expected inside of it");
    return table;
}

NodePtr Builder::makePages(Attributes& a)
{
    auto pages = std::make_unique<PageView>();
    dressScroll(*pages, a);
    // Overrules the direction that dressScroll has just taken from the layout.
    pages->setDirection(Direction::Horizontal);
    pages->setDots(a.flag("dots", false));
    for (const Element& element : a.element().children)
        if (NodePtr page = build(element, a.user()))
            pages->addPage(std::move(page));
    return pages;
}

NodePtr Builder::makeWheel(Attributes& a)
{
    auto wheel = std::make_unique<WheelList>();
    dressScroll(*wheel, a);
    wheel->setFactor(a.number("factor", 0.75f));
    // Counts the elements in the file, before their conditions are judged: two items with opposite
    // `if` and `unless` are two and bring the complaint.
    if (a.element().children.size() == 1)
        wheel->setTemplate(build(a.element().children.front(), a.user(), Inside::Line));
    else
        a.complain("one element, the item of the wheel, was expected inside of it");
    return wheel;
}

NodePtr Builder::makeWeb(Attributes& a)
{
    auto web = std::make_unique<WebView>();
    dressPanel(*web, a, "web");
    return web;
}

NodePtr Builder::makeArmature(Attributes& a)
{
    const std::string figure = a.text("figure");
    if (!Armature::exists(figure))
        a.complain(concat("there is no figure \"", figure, "\""));
    auto armature = std::make_unique<WidgetOf<Armature>>(figure);
    armature->setSpeed(a.number("speed", 1));
    const std::string movement = a.text("play");
    const bool loops = a.flag("loop", true);
    // `loop` can only take repetition away: "no" plays the movement once, while the default leaves
    // it to the figure's file. Without `play` no movement is started.
    if (!movement.empty() &&
        !armature->play(movement, loops ? Armature::Repeat::AsFile : Armature::Repeat::Once))
        a.complain(concat("the figure \"", figure, "\" has no movement \"", movement, "\""));
    return armature;
}

NodePtr Builder::makeParticles(Attributes& a)
{
    return std::make_unique<WidgetOf<Particles>>(a.text("kind"));
}

// Puts another layout in the place of this element. The inner root gets its own attributes and
// placement in buildRoot; then build applies those of this element on top.
NodePtr Builder::makeUse(Attributes& a)
{
    const std::string name = a.text("layout");
    // Cycles are caught by counting: each use goes one deeper from 0, and a use met at depth 16 is
    // refused. A chain of different layouts that long is refused as well.
    if (depth_ == DEEPEST_NESTING) {
        a.complain(concat("the layout \"", name, "\" uses itself"));
        return nullptr;
    }
    const std::optional<Element>& root = readLayout(name, file_.problems);
    // No complaint is added here, as readLayout was handed the list of problems.
    if (!root)
        return nullptr;
    // The new Builder bears the name of the inner file, so complaints point there, and the
    // attributes of this element go along as the user of everything inside.
    return Builder(layoutFile(name), file_.problems, depth_ + 1).buildRoot(*root, &a);
}

// Does for the root what build does for other elements, but asks for no kind and no conditions. It
// makes a Panel in every case, and the cast in loadLayout relies on that.
NodePtr Builder::buildRoot(const Element& root, const Attributes* user)
{
    Attributes a(root, user, file_);
    NodePtr panel = makePanel(a);
    setCommon(*panel, a);
    setPlacement(*panel, a, Inside::Panel);
    for (const std::string_view name : a.unknown())
        a.complain(concat("<layout> has no attribute ", name));
    return panel;
}

// A new element needs a maker and a line in this table. A kind that isn't listed gives nullptr,
// which build reports.
Builder::Maker Builder::makerOf(std::string_view kind)
{
    static constexpr std::array MAKERS{
        std::pair<std::string_view, Maker>{"panel", &Builder::makePanel},
        std::pair<std::string_view, Maker>{"row", &Builder::makeRow},
        std::pair<std::string_view, Maker>{"column", &Builder::makeColumn},
        std::pair<std::string_view, Maker>{"grid", &Builder::makeGrid},
        std::pair<std::string_view, Maker>{"tabs", &Builder::makeTabs},
        std::pair<std::string_view, Maker>{"image", &Builder::makeImage},
        std::pair<std::string_view, Maker>{"text", &Builder::makeText},
        std::pair<std::string_view, Maker>{"rich", &Builder::makeRich},
        std::pair<std::string_view, Maker>{"button", &Builder::makeButton},
        std::pair<std::string_view, Maker>{"check", &Builder::makeCheck},
        std::pair<std::string_view, Maker>{"slider", &Builder::makeSlider},
        std::pair<std::string_view, Maker>{"bar", &Builder::makeBar},
        std::pair<std::string_view, Maker>{"ring", &Builder::makeRing},
        std::pair<std::string_view, Maker>{"input", &Builder::makeInput},
        std::pair<std::string_view, Maker>{"scroll", &Builder::makeScroll},
        std::pair<std::string_view, Maker>{"list", &Builder::makeList},
        std::pair<std::string_view, Maker>{"table", &Builder::makeTable},
        std::pair<std::string_view, Maker>{"pages", &Builder::makePages},
        std::pair<std::string_view, Maker>{"wheel", &Builder::makeWheel},
        std::pair<std::string_view, Maker>{"web", &Builder::makeWeb},
        std::pair<std::string_view, Maker>{"armature", &Builder::makeArmature},
        std::pair<std::string_view, Maker>{"particles", &Builder::makeParticles},
        std::pair<std::string_view, Maker>{"use", &Builder::makeUse},
    };
    const auto found = std::ranges::find(MAKERS, kind, &std::pair<std::string_view, Maker>::first);
    return found == MAKERS.end() ? nullptr : found->second;
}

} // namespace

std::string LayoutProblem::text() const
{
    return concat(file, ":", line, ": ", message);
}

// Returns a panel in every case, empty if the file can't be read. The faults go either to the
// caller or to the log, not to both.
std::unique_ptr<Panel> loadLayout(std::string_view name, std::vector<LayoutProblem>* problems)
{
    std::vector<LayoutProblem> found;
    std::unique_ptr<Panel> panel;
    if (const std::optional<Element>& root = readLayout(name, found)) {
        NodePtr made = Builder(layoutFile(name), found, 0).buildRoot(*root, nullptr);
        // Ownership moves from the node's pointer to the panel's. The static cast holds because
        // buildRoot makes nothing but a Panel.
        panel.reset(static_cast<Panel*>(made.release()));
    } else {
        panel = std::make_unique<Panel>();
    }
    const Placement* const placement = panel->placement();
    if (!placement || !placement->across.size)
        panel->setAnchor({0, 0}); // covers the stage as it stands
    // The root has no parent to place it, so its size is worked out here, each axis for itself:
    // its own length measured against the design size, or the whole of that where none is given.
    panel->fit(placement && placement->across.size ? placement->across.size->of(DESIGN_SIZE.width)
                                                   : DESIGN_SIZE.width,
               placement && placement->up.size ? placement->up.size->of(DESIGN_SIZE.height)
                                               : DESIGN_SIZE.height);
    if (problems)
        *problems = std::move(found);
    else
        for (const LayoutProblem& problem : found)
            logError(problem.text());
    return panel;
}
