#include "engine/ui/layout.hpp"

#include "engine/anim/armature.hpp"
#include "engine/base/log.hpp"
#include "engine/draw/particles.hpp"
#include "engine/io/files.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/controls.hpp"
#include "engine/ui/lists.hpp"
#include "engine/ui/rich_text.hpp"
#include "engine/ui/services.hpp"
#include "engine/ui/style_sheet.hpp"
#include "engine/ui/text_input.hpp"
#include "engine/ui/web_view.hpp"

#include <array>

namespace {

constexpr float SMALLEST_TEXT = 18;
constexpr float CIRCLE = 1e6; // a radius
constexpr std::string_view ENDING = ".layout";
constexpr int DEEPEST_NESTING = 16; // a layout that uses itself

std::string fileOf(std::string_view name);
const std::optional<Element>& readLayout(std::string_view name, std::vector<LayoutProblem>& problems);

// The attributes of one element: its own, and behind them those of its style. "$name" in a value stands for
// an attribute of whoever uses the layout or the style, "$name:other" for `other` where that has none.
class Attributes
{
public:
    Attributes(const Element& own, const Attributes* user) : own_(own), user_(user) {}

    void addDefaults(const Element* style) { style_ = style; }
    [[nodiscard]] const Element& element() const { return own_; }

    // Whose attributes its children mean with "$name".
    [[nodiscard]] const Attributes* user() const { return user_; }

    [[nodiscard]] std::optional<std::string> get(std::string_view name) const
    {
        auto value = getOwn(name);
        return value ? value : getDefault(name);
    }
    [[nodiscard]] std::optional<std::string> getDefault(std::string_view name) const
    {
        const std::string* const value = style_ ? style_->attribute(name) : nullptr;
        return value ? std::optional(*value) : std::nullopt;
    }
    // Marks the attribute as known.
    [[nodiscard]] std::optional<std::string> getOwn(std::string_view name) const
    {
        for (std::size_t i = 0; i < own_.attributes.size(); ++i) {
            if (own_.attributes[i].first != name)
                continue;
            known_ |= std::uint64_t(1) << (i % 64);
            return fillIn(own_.attributes[i].second);
        }
        return std::nullopt;
    }
    [[nodiscard]] std::vector<std::string_view> unknown() const
    {
        std::vector<std::string_view> names;
        for (std::size_t i = 0; i < own_.attributes.size(); ++i)
            if ((known_ >> (i % 64) & 1) == 0)
                names.push_back(own_.attributes[i].first);
        return names;
    }

private:
    [[nodiscard]] std::string fillIn(const std::string& text) const
    {
        const std::size_t sign = text.find('$');
        if (sign == text.npos)
            return text;
        const auto isNamePart = [](char c) {
            return std::isalnum(static_cast<unsigned char>(c)) || c == '-';
        };
        const auto end = std::find_if_not(text.begin() + std::ptrdiff_t(sign) + 1, text.end(), isNamePart);
        const std::string_view name(text.begin() + std::ptrdiff_t(sign) + 1, end);
        std::string value = user_ ? user_->get(name).value_or("") : "";
        std::string rest(end, text.end());
        if (rest.starts_with(':')) {
            // The default reaches to the end, or to the blanks before the next name.
            const std::size_t next = rest.find('$');
            const std::size_t length =
                next == rest.npos ? rest.size() : rest.find_last_not_of(' ', next - 1) + 1;
            if (value.empty())
                value = rest.substr(1, length - 1);
            rest.erase(0, length);
        }
        return text.substr(0, sign) + value + fillIn(rest);
    }

    const Element& own_;
    const Element* style_ = nullptr;
    const Attributes* user_;
    mutable std::uint64_t known_ = 0;
};

// Where the parent puts its children decides what a missing place means.
enum class Inside
{
    Panel,
    Line, // row, column or grid
};

class Builder
{
public:
    Builder(std::string file, std::vector<LayoutProblem>& problems, int depth)
        : file_(std::move(file)), problems_(problems), depth_(depth)
    {}

    // nullptr for what is left out.
    NodePtr build(const Element& element, const Attributes* user, Inside inside = Inside::Panel);
    // A whole file.
    NodePtr buildRoot(const Element& root, const Attributes* user);

private:
    using Maker = NodePtr (Builder::*)(Attributes&);
    static Maker makerOf(std::string_view kind);

    NodePtr makePanel(Attributes&);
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
    struct AxisNames
    {
        std::string_view near, far, centre, size;
        std::size_t index; // in "center" and "size"
    };
    [[nodiscard]] AxisPlacement axisPlacement(const Attributes& a, const AxisNames& names);
    void setPlacement(Node& node, const Attributes& a, Inside inside);

    [[nodiscard]] std::string words(const Attributes& a, std::string_view key) const;
    [[nodiscard]] std::string text(const Attributes& a, std::string_view name) const;
    [[nodiscard]] float number(const Attributes& a, std::string_view name, float otherwise);
    [[nodiscard]] bool flag(const Attributes& a, std::string_view name, bool otherwise);
    [[nodiscard]] std::optional<Length> length(const Attributes& a, std::string_view name,
                                               std::string_view text);
    [[nodiscard]] std::vector<float> numbers(const Attributes& a, std::string_view name, std::size_t least,
                                             std::size_t most);
    [[nodiscard]] Edges pad(const Attributes& a);
    [[nodiscard]] Vec2 gap(const Attributes& a);
    [[nodiscard]] Direction direction(const Attributes& a);
    template<class Value, std::size_t N>
    [[nodiscard]] Value choice(const Attributes& a, std::string_view name,
                               const std::array<std::pair<std::string_view, Value>, N>& choices,
                               Value otherwise);
    void complain(const Attributes& a, std::string message);

    std::string file_;
    std::vector<LayoutProblem>& problems_;
    int depth_;
};

// --- Reading attributes ---

void Builder::complain(const Attributes& a, std::string message)
{
    problems_.push_back({file_, a.element().line, std::move(message)});
}

std::string Builder::text(const Attributes& a, std::string_view name) const
{
    return a.get(name).value_or("");
}

// A text key's text, a symbol, or the sample.
std::string Builder::words(const Attributes& a, std::string_view key) const
{
    const std::string found = text(a, key);
    const std::string sample = text(a, "sample");
    const std::string symbol = text(a, "symbol");
    if (found.empty())
        return symbol.empty() && uiServices().samples ? sample : symbol;
    return uiServices().text ? uiServices().text(found) : found;
}

float Builder::number(const Attributes& a, std::string_view name, float otherwise)
{
    const auto value = a.get(name);
    if (!value || value->empty())
        return otherwise;
    if (const auto parsed = parseNumber(*value))
        return float(*parsed);
    complain(a, concat(name, "=\"", *value, "\": a number was expected"));
    return otherwise;
}

bool Builder::flag(const Attributes& a, std::string_view name, bool otherwise)
{
    static constexpr std::array CHOICES{std::pair<std::string_view, bool>{"yes", true},
                                        std::pair<std::string_view, bool>{"no", false}};
    return choice(a, name, CHOICES, otherwise);
}

template<class Value, std::size_t N>
Value Builder::choice(const Attributes& a, std::string_view name,
                      const std::array<std::pair<std::string_view, Value>, N>& choices, Value otherwise)
{
    const auto value = a.get(name);
    if (!value || value->empty())
        return otherwise;
    std::string expected;
    for (const auto& [word, meaning] : choices) {
        if (*value == word)
            return meaning;
        expected += concat(expected.empty() ? "" : ", ", word);
    }
    complain(a, concat(name, "=\"", *value, "\": one of these was expected: ", expected));
    return otherwise;
}

// "24", "50%", "50%-8"
std::optional<Length> Builder::length(const Attributes& a, std::string_view name, std::string_view text)
{
    Length length;
    std::string_view rest = text;
    if (const std::size_t sign = text.find('%'); sign != text.npos) {
        const auto share = parseNumber(text.substr(0, sign));
        rest = text.substr(sign + 1);
        if (!share || (!rest.empty() && rest[0] != '+' && rest[0] != '-')) {
            complain(a, concat(name, "=\"", text, "\": a length such as 24, 50% or 50%-8 was expected"));
            return std::nullopt;
        }
        length.share = float(*share) / 100;
        if (rest.starts_with('+'))
            rest.remove_prefix(1);
        if (rest.empty())
            return length;
    }
    if (const auto units = parseNumber(rest)) {
        length.units = float(*units);
        return length;
    }
    complain(a, concat(name, "=\"", text, "\": a length such as 24, 50% or 50%-8 was expected"));
    return std::nullopt;
}

std::vector<float> Builder::numbers(const Attributes& a, std::string_view name, std::size_t least,
                                    std::size_t most)
{
    std::vector<float> found;
    const std::string value = text(a, name);
    for (const std::string_view part : split(value, ' '))
        if (const auto parsed = parseNumber(part))
            found.push_back(float(*parsed));
    if (value.empty() || (found.size() >= least && found.size() <= most))
        return found;
    complain(a,
             concat(name, "=\"", value, "\": ", least == most ? concat(least) : concat(least, " to ", most),
                    " numbers were expected"));
    return {};
}

Edges Builder::pad(const Attributes& a)
{
    const std::vector<float> all = numbers(a, "pad", 1, 4);
    switch (all.size()) {
    case 1:
        return {all[0], all[0], all[0], all[0]};
    case 2:
        return {all[0], all[1], all[0], all[1]};
    case 3:
        complain(a, "pad: one, two or four numbers were expected");
        return {};
    case 4:
        return {all[0], all[1], all[2], all[3]};
    default:
        return {};
    }
}

Direction Builder::direction(const Attributes& a)
{
    static constexpr std::array CHOICES{
        std::pair<std::string_view, Direction>{"vertical", Direction::Vertical},
        std::pair<std::string_view, Direction>{"horizontal", Direction::Horizontal},
        std::pair<std::string_view, Direction>{"both", Direction::Both},
    };
    return choice(a, "direction", CHOICES, Direction::Vertical);
}

// --- The parts that all elements share ---

NodePtr Builder::build(const Element& element, const Attributes* user, Inside inside)
{
    Attributes a(element, user);
    const auto says = [&a](std::string_view name, bool otherwise) {
        const auto value = a.getOwn(name);
        return value ? !value->empty() && *value != "no" : otherwise;
    };
    if (!says("if", true) || says("unless", false) || (says("sample-only", false) && !uiServices().samples))
        return nullptr;
    const Maker maker = makerOf(element.kind);
    if (!maker) {
        complain(a, concat("there is no element <", element.kind, ">"));
        return nullptr;
    }
    NodePtr node = (this->*maker)(a);
    if (!node)
        return nullptr;
    setCommon(*node, a);
    setPlacement(*node, a, inside);
    for (const std::string_view name : a.unknown())
        complain(a, concat("<", element.kind, "> has no attribute ", name));
    return node;
}

void Builder::setCommon(Node& node, const Attributes& a)
{
    if (const auto name = a.get("name"))
        node.setName(*name);
    node.setTag(int(number(a, "tag", float(node.tag()))));
    node.setZOrder(int(number(a, "z", float(node.zOrder()))));
    node.setRotation(number(a, "rotation", node.rotation()));
    node.setOpacity(number(a, "opacity", node.opacity()));
    if (const std::string tint = text(a, "tint"); !tint.empty()) {
        if (const auto colour = styleSheet().colour(&tint))
            node.setTint(*colour);
        else
            complain(a, concat("there is no colour \"", tint, "\""));
    }
    node.setMirrored(flag(a, "mirrored", node.mirrored()));
    node.setClips(flag(a, "clips", node.clips()));
    node.setVisible(flag(a, "visible", node.visible()) && !flag(a, "template", false));
    if (const std::vector<float> scale = numbers(a, "scale", 1, 2); !scale.empty())
        node.setScale({scale.front(), scale.back()});

    (void)a.getOwn("role"); // read by the table around it
    Widget& widget = dynamic_cast<Widget&>(node);
    widget.setSwallowing(flag(a, "swallows", widget.swallowing()));
    if (const auto sound = a.get("sound"))
        widget.setSound(*sound);
    if (a.get("enabled"))
        widget.setEnabled(flag(a, "enabled", true));
}

AxisPlacement Builder::axisPlacement(const Attributes& a, const AxisNames& names)
{
    AxisPlacement axis;
    const auto part = [&](const std::optional<std::string>& value, std::string_view name, std::size_t index) {
        if (!value || value->empty())
            return std::optional<Length>();
        const std::vector<std::string_view> parts = split(*value, ' ');
        if (parts.size() <= 2)
            return length(a, name, parts[std::min(index, parts.size() - 1)]);
        complain(a, concat(name, "=\"", *value, "\": one or two lengths were expected"));
        return std::optional<Length>();
    };
    // A place that the element gives itself replaces the whole one of its style, and so does a size.
    for (const auto source : {&Attributes::getOwn, &Attributes::getDefault}) {
        const auto get = [&](std::string_view name) { return (a.*source)(name); };
        if (!axis.near && !axis.far && !axis.centre) {
            axis.near = part(get(names.near), names.near, 0);
            axis.far = part(get(names.far), names.far, 0);
            const auto both = get("center");
            axis.centre = both ? part(both, "center", names.index) : part(get(names.centre), names.centre, 0);
        }
        if (!axis.size)
            axis.size = part(get(names.size), names.size, 0);
        if (!axis.size)
            axis.size = part(get("size"), "size", names.index);
    }
    return axis;
}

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
    placement.grow = number(a, "grow", 0);
    placement.overPad = flag(a, "over-pad", false);
    placement.safe = flag(a, "safe", false);
    placement.skipped = flag(a, "template", false);

    const auto* const panel = dynamic_cast<Panel*>(&node);
    const bool fills = panel && panel->flow().order == Order::Free && !dynamic_cast<Button*>(&node) &&
                       !dynamic_cast<RichText*>(&node);
    placement.across.fills = fills && !placement.across.size;
    placement.up.fills = fills && !placement.up.size;

    // What takes its own size grows away from where it is pinned; all else turns and scales about its middle.
    const bool ownSize = dynamic_cast<Label*>(&node) || dynamic_cast<RichText*>(&node) ||
                         (panel && panel->flow().order != Order::Free);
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
        const Align usual = placement.across.near || inside == Inside::Line ? Align::Start
                            : placement.across.far                          ? Align::End
                                                                            : Align::Middle;
        label->setAlign(choice(a, "align", ACROSS, usual), choice(a, "valign", DOWN, Align::Middle));
    }
    dynamic_cast<Widget&>(node).setPlacement(std::make_shared<const Placement>(placement));
}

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
        if (!defaults)
            return complain(a, concat("there is no style \"", style, "\""));
        a.addDefaults(defaults);
        panel.setLook(style);
        // Ribbon, close button and the like.
        for (const Element& decoration : defaults->children)
            if (NodePtr node = build(decoration, &a))
                panel.add(std::move(node));
    }
    panel.setPad(pad(a));
}

void Builder::setFlow(Panel& panel, Attributes& a, Order order)
{
    static constexpr std::array ALIGN{
        std::pair<std::string_view, Flow::Across>{"start", Flow::Across::Start},
        std::pair<std::string_view, Flow::Across>{"center", Flow::Across::Centre},
        std::pair<std::string_view, Flow::Across>{"end", Flow::Across::End},
        std::pair<std::string_view, Flow::Across>{"stretch", Flow::Across::Stretch}};
    Flow flow;
    flow.order = order;
    flow.align = choice(a, "align", ALIGN, Flow::Across::Centre);
    flow.spread = flag(a, "spread", false);
    flow.gap = gap(a);
    flow.columns = int(number(a, "columns", 1));
    flow.hugsWidth = flow.hugsHeight = true; // until the layout or the parent gives a size
    if (const std::vector<float> least = numbers(a, "min", 2, 2); !least.empty()) {
        flow.least = {least[0], least[1]};
        flow.centred = true; // a title that is shorter than its ribbon
    }
    panel.setFlow(flow);
}

Vec2 Builder::gap(const Attributes& a)
{
    const std::vector<float> gap = numbers(a, "gap", 1, 2);
    return gap.empty() ? Vec2{} : Vec2{gap.front(), gap.back()};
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
    const std::string picture = text(a, "picture");
    if (!picture.empty()) {
        if (!textures().has(picture))
            complain(a, concat("there is no picture \"", picture, "\""));
        image->setPictureAndSize(picture);
    }
    image->setFit(choice(a, "fit", FIT, Fit::Inside));
    image->setRadius(text(a, "round") == "yes" ? CIRCLE : number(a, "round", 0));
    image->setHitsPicture(flag(a, "hit", false));
    image->setGrey(flag(a, "dimmed", false));
    addChildren(*image, a, Inside::Panel);
    return image;
}

NodePtr Builder::makeText(Attributes& a)
{
    auto label = std::make_unique<Text>();
    const std::string style = a.get("style").value_or("text");
    bool known = true;
    (void)styleSheet().text(style, known);
    if (!known)
        complain(a, concat("style=\"", style, "\": a text style and a colour were expected"));
    label->setLook(style);
    label->setStruck(flag(a, "struck", false));
    const std::string lines = a.get("lines").value_or("1");
    if (lines == "1")
        label->setWrap(Wrap::Never);
    else
        label->setMaxLines(lines == "any" ? 0 : int(number(a, "lines", 0)));
    label->setSmallestSize(std::min(SMALLEST_TEXT, label->style().size));
    label->setWidest(number(a, "widest", 0));
    if (const float smallest = number(a, "shrinks", 0); smallest > 0) {
        label->setSmallestSize(smallest);
        label->setMaxLines(int(number(a, "lines", 1)));
    }
    label->setText(words(a, "text"));
    return label;
}

NodePtr Builder::makeRich(Attributes& a)
{
    auto rich = std::make_unique<RichText>();
    rich->setCentred(text(a, "align") == "center");
    const std::string style = a.get("style").value_or("text");
    if (const std::string shown = words(a, "text"); !shown.empty())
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
    if (const auto picture = a.getOwn("picture"); picture && !picture->empty()) {
        if (!textures().has(*picture))
            complain(a, concat("there is no picture \"", *picture, "\""));
        button.setPicture(*picture);
        button.setSize(textures().picture(*picture).size); // unless the layout or the style knows better
    }
    if (const std::string caption = words(a, "caption"); !caption.empty())
        button.setCaption(caption);
    addChildren(button, a, Inside::Panel);
    button.setDimmed(flag(a, "dimmed", false));
}

NodePtr Builder::makeCheck(Attributes& a)
{
    auto box = std::make_unique<CheckBox>();
    dressPanel(*box, a, "check");
    box->setChecked(flag(a, "checked", false));
    return box;
}

NodePtr Builder::makeSlider(Attributes& a)
{
    auto slider = std::make_unique<Slider>();
    dressPanel(*slider, a, "bar-teal");
    slider->setHighest(int(number(a, "max", 100)));
    slider->setLowest(int(number(a, "min", 0)));
    slider->setValue(int(number(a, "value", 0)));
    return slider;
}

NodePtr Builder::makeBar(Attributes& a)
{
    auto bar = std::make_unique<Bar>();
    dressPanel(*bar, a, "bar-teal");
    bar->setLook(a.get("style").value_or("bar-teal"));
    bar->setPercent(number(a, "value", 0));
    addChildren(*bar, a, Inside::Panel);
    return bar;
}

NodePtr Builder::makeRing(Attributes& a)
{
    const std::string picture = text(a, "picture");
    if (!textures().has(picture))
        complain(a, concat("there is no picture \"", picture, "\""));
    auto ring = std::make_unique<Ring>(picture);
    ring->setProgress(number(a, "value", 100) / 100);
    return ring;
}

NodePtr Builder::makeInput(Attributes& a)
{
    auto input = std::make_unique<TextInput>();
    dressPanel(*input, a, "input");
    input->setPlaceholder(words(a, "placeholder"));
    input->setLimit(int(number(a, "limit", 0)));
    input->setManyLines(number(a, "lines", 1) > 1);
    input->setNumeric(flag(a, "numeric", false));
    input->setMasked(flag(a, "masked", false));
    return input;
}

void Builder::dressScroll(ScrollView& view, Attributes& a)
{
    if (a.get("style"))
        dressPanel(view, a);
    view.content().setPad(pad(a));
    view.setPad({});
    view.setDirection(direction(a));
    view.setBounces(flag(a, "bounce", true));
    view.setScrollBar(flag(a, "scrollbar", view.scrollBar()));
}

NodePtr Builder::makeScroll(Attributes& a)
{
    auto view = std::make_unique<ScrollView>();
    dressScroll(*view, a);
    if (const std::vector<float> size = numbers(a, "content", 2, 2); !size.empty())
        view->setContentSize({size[0], size[1]});
    addChildren(view->content(), a, Inside::Panel);
    return view;
}

NodePtr Builder::makeList(Attributes& a)
{
    auto list = std::make_unique<ListView>();
    dressScroll(*list, a);
    list->setGap(gap(a));
    for (const Element& element : a.element().children) {
        NodePtr row = build(element, a.user(), Inside::Line);
        if (!row)
            continue;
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
    table->setGap(gap(a));
    table->setColumns(int(number(a, "columns", 1)));
    for (const Element& element : a.element().children) {
        const bool marker = element.attribute("role") != nullptr;
        NodePtr node = build(element, a.user(), Inside::Line);
        if (!node)
            continue;
        if (marker)
            table->setMarker(std::move(node));
        else if (!table->cellTemplate())
            table->setTemplate(std::move(node));
        else
            complain(a, "a table has one cell and one element with role=\"marker\"");
    }
    if (!table->cellTemplate())
        complain(a, "the cell of the table was expected inside of it");
    return table;
}

NodePtr Builder::makePages(Attributes& a)
{
    auto pages = std::make_unique<PageView>();
    dressScroll(*pages, a);
    pages->setDirection(Direction::Horizontal);
    pages->setDots(flag(a, "dots", false));
    for (const Element& element : a.element().children)
        if (NodePtr page = build(element, a.user()))
            pages->addPage(std::move(page));
    return pages;
}

NodePtr Builder::makeWheel(Attributes& a)
{
    auto wheel = std::make_unique<WheelList>();
    dressScroll(*wheel, a);
    wheel->setFactor(number(a, "factor", 0.75f));
    if (a.element().children.size() == 1)
        wheel->setTemplate(build(a.element().children.front(), a.user(), Inside::Line));
    else
        complain(a, "one element, the item of the wheel, was expected inside of it");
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
    const std::string figure = text(a, "figure");
    if (!Armature::exists(figure))
        complain(a, concat("there is no figure \"", figure, "\""));
    auto armature = std::make_unique<WidgetOf<Armature>>(figure);
    armature->setSpeed(number(a, "speed", 1));
    const std::string movement = text(a, "play");
    const bool loops = flag(a, "loop", true);
    if (!movement.empty() &&
        !armature->play(movement, loops ? Armature::Repeat::AsFile : Armature::Repeat::Once))
        complain(a, concat("the figure \"", figure, "\" has no movement \"", movement, "\""));
    return armature;
}

NodePtr Builder::makeParticles(Attributes& a)
{
    return std::make_unique<WidgetOf<Particles>>(text(a, "kind"));
}

NodePtr Builder::makeUse(Attributes& a)
{
    const std::string name = text(a, "layout");
    if (depth_ == DEEPEST_NESTING) {
        complain(a, concat("the layout \"", name, "\" uses itself"));
        return nullptr;
    }
    const std::optional<Element>& root = readLayout(name, problems_);
    if (!root)
        return nullptr;
    return Builder(fileOf(name), problems_, depth_ + 1).buildRoot(*root, &a);
}

NodePtr Builder::buildRoot(const Element& root, const Attributes* user)
{
    Attributes a(root, user);
    NodePtr panel = makePanel(a);
    setCommon(*panel, a);
    setPlacement(*panel, a, Inside::Panel);
    for (const std::string_view name : a.unknown())
        complain(a, concat("<layout> has no attribute ", name));
    return panel;
}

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

// --- Files ---

using LayoutFiles = std::map<std::string, std::string, std::less<>>; // by the layout's name

// A layout goes by its name alone, whichever feature's folder it lies in.
LayoutFiles findLayoutFiles()
{
    LayoutFiles files;
    for (const std::string& file : resources().listBelow("layout", ENDING))
        if (const auto [other, isNew] = files.emplace(std::filesystem::path(file).stem(), file); !isNew)
            logError(file, " has the same name as ", other->second);
    return files;
}

LayoutFiles& layoutFiles()
{
    static thread_local LayoutFiles files;
    return files;
}

std::string fileOf(std::string_view name)
{
    if (name.ends_with(ENDING))
        name.remove_suffix(ENDING.size());
    if (!layoutFiles().contains(name))
        layoutFiles() = findLayoutFiles();
    const auto found = layoutFiles().find(name);
    return found != layoutFiles().end() ? found->second : concat("layout/", name, ENDING);
}

std::map<std::string, std::optional<Element>>& readLayouts()
{
    static thread_local std::map<std::string, std::optional<Element>> layouts;
    return layouts;
}

const std::optional<Element>& readLayout(std::string_view name, std::vector<LayoutProblem>& problems)
{
    const std::string file = fileOf(name);
    const auto [place, isNew] = readLayouts().try_emplace(file);
    if (isNew) {
        std::string reason;
        MarkupProblem problem;
        if (const auto text = resources().read(file, &reason)) {
            place->second = parseMarkup(*text, problem);
            reason = problem.message;
        }
        if (place->second && place->second->kind != "layout") {
            reason = "<layout> was expected";
            place->second.reset();
        }
        if (!place->second)
            problems.push_back({file, problem.line, reason});
    }
    return place->second;
}

} // namespace

std::string LayoutProblem::text() const
{
    return concat(file, ":", line, ": ", message);
}

std::unique_ptr<Panel> loadLayout(std::string_view name, std::vector<LayoutProblem>* problems)
{
    std::vector<LayoutProblem> found;
    std::unique_ptr<Panel> panel;
    if (const std::optional<Element>& root = readLayout(name, found)) {
        NodePtr made = Builder(fileOf(name), found, 0).buildRoot(*root, nullptr);
        panel.reset(static_cast<Panel*>(made.release()));
    } else {
        panel = std::make_unique<Panel>();
    }
    const Placement* const placement = panel->placement();
    if (!placement || !placement->across.size)
        panel->setAnchor({0, 0}); // covers the stage as it stands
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

void forgetLayouts()
{
    layoutFiles().clear();
    readLayouts().clear();
    forgetStyleSheet();
}

std::vector<std::string> layoutNames()
{
    std::vector<std::string> names;
    for (const auto& [name, file] : findLayoutFiles())
        names.push_back(name);
    return names;
}
