#include "engine/ui/driver.hpp"

#include "engine/base/text.hpp"
#include "engine/draw/label.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/widgets.hpp"

#include <algorithm>

namespace {

constexpr int FINGER = 90;
constexpr int SECOND_FINGER = 91;
constexpr int DRAG_STEPS = 8;
constexpr float PINCH_REACH = 100;

// What is left of a node after all that cuts it off.
Rect visiblePart(const Node& node, const Stage& stage)
{
    Rect part = node.boundsOnStage().intersection({0, 0, stage.size().width, stage.size().height});
    for (const Node* place = node.parent(); place; place = place->parent())
        if (place->clips())
            part = part.intersection(place->boundsOnStage());
    return part;
}

std::string describe(const Node& node)
{
    for (const Node* place = &node; place; place = place->parent())
        if (!place->name().empty())
            return concat(place == &node ? "" : "a part of ", place->name());
    return "something without a name";
}

std::string_view kindOf(const Node& node)
{
    if (dynamic_cast<const TextInput*>(&node))
        return "input";
    if (dynamic_cast<const TableView*>(&node))
        return "table";
    if (dynamic_cast<const ScrollView*>(&node))
        return "scroll";
    if (dynamic_cast<const Slider*>(&node))
        return "slider";
    if (dynamic_cast<const Bar*>(&node))
        return "bar";
    if (dynamic_cast<const CheckBox*>(&node))
        return "check";
    if (dynamic_cast<const Button*>(&node))
        return "button";
    if (dynamic_cast<const Label*>(&node))
        return "text";
    if (dynamic_cast<const Sprite*>(&node))
        return "image";
    if (dynamic_cast<const Armature*>(&node))
        return "armature";
    return "panel";
}

void collect(const Node& group, std::string_view name, std::vector<Node*>& found)
{
    for (const NodePtr& child : group.children()) {
        if (child->name() == name)
            found.push_back(child.get());
        collect(*child, name, found);
    }
}

void collectTexts(const Node& node, std::vector<const Label*>& texts)
{
    if (!node.visible() || node.opacity() <= 0)
        return;
    if (const auto* const label = dynamic_cast<const Label*>(&node); label && !label->text().empty())
        texts.push_back(label);
    for (const NodePtr& child : node.children())
        collectTexts(*child, texts);
}

void printTree(const Node& node, int depth, std::string& out)
{
    if (!node.visible())
        return;
    const auto* const label = dynamic_cast<const Label*>(&node);
    const auto* const widget = node.asWidget();
    // What has neither a name nor a text only takes room here.
    if (!node.name().empty() || label) {
        const Rect place = node.boundsOnStage();
        out.append(std::size_t(depth) * 2, ' ');
        out += concat(kindOf(node), ' ', node.name(), " [", int(place.x), ' ', int(place.y), ' ',
                      int(place.width), ' ', int(place.height), ']');
        if (label)
            out += concat(" \"", label->text(), '"');
        if (const auto* const slider = dynamic_cast<const Slider*>(&node))
            out += concat(' ', slider->value(), " of ", slider->highest());
        else if (const auto* const bar = dynamic_cast<const Bar*>(&node))
            out += concat(' ', plainNumber(bar->percent()), '%');
        if (const auto* const box = dynamic_cast<const CheckBox*>(&node); box && box->checked())
            out += " checked";
        if (widget && widget->locked())
            out += " locked";
        if (const auto* const button = dynamic_cast<const Button*>(&node); button && !button->enabled())
            out += " disabled";
        out += '\n';
        ++depth;
    }
    for (const NodePtr& child : node.children())
        printTree(*child, depth, out);
}

bool takeOff(std::string_view& text, std::string_view start)
{
    const bool found = text.starts_with(start);
    text.remove_prefix(found ? start.size() : 0);
    return found;
}

// Shown ones before hidden ones. Of two windows that both can be seen, the lower one comes first:
// "Window/Button" names what the other one has.
Node* choose(const std::vector<Node*>& found, std::size_t number)
{
    std::vector<Node*> all;
    std::ranges::copy_if(found, std::back_inserter(all), &Node::isShown);
    if (all.empty())
        all = found;
    return number < all.size() ? all[number] : nullptr;
}

} // namespace

void Driver::pass(int frames)
{
    if (frames_)
        frames_(frames);
}

Node* Driver::find(std::string_view name) const
{
    Node* group = &stage_.scene();
    for (const std::string_view part : split(name, '/')) {
        const std::size_t sign = part.find('#');
        const std::size_t number =
            sign == part.npos
                ? 0
                : std::size_t(std::max<std::int64_t>(0, parseInt(part.substr(sign + 1)).value_or(0)));
        std::vector<Node*> found;
        collect(*group, part.substr(0, sign), found);
        group = choose(found, number);
        if (!group)
            return nullptr;
    }
    return group;
}

Driver::Target Driver::target(std::string_view name) const
{
    Node* const node = find(name);
    return node ? target(*node) : Target{nullptr, {}, concat("there is no ", name)};
}

Driver::Target Driver::target(Node& node) const
{
    const auto isNot = [&](Vec2 place, std::string_view why) {
        return Target{&node, place, concat(describe(node), " is ", why)};
    };
    if (!node.isShown())
        return isNot({}, "hidden");
    const Rect part = visiblePart(node, stage_);
    if (part.empty())
        return isNot({}, "off the screen");
    const Vec2 place = part.centre();
    for (Node* const top : touchablesAt(stage_.scene(), place)) {
        if (top->isInside(node) || node.isInside(*top))
            break;
        const auto* const widget = top->asWidget();
        if (!widget || widget->swallowing())
            return isNot(place, concat("covered by ", describe(*top)));
    }
    if (const auto* const widget = node.asWidget(); widget && widget->locked())
        return isNot(place, "locked");
    return {&node, place, ""};
}

bool Driver::hasAppeared(std::string_view name) const
{
    const Node* const node = find(name);
    if (!dynamic_cast<const Label*>(node) && !dynamic_cast<const RichText*>(node))
        return shows(name);
    return node->isShown() && !visiblePart(*node, stage_).empty();
}

std::string Driver::tap(std::string_view name)
{
    return tap(target(name));
}

std::string Driver::tap(Node& node)
{
    return tap(target(node));
}

std::string Driver::tap(const Target& target)
{
    if (const auto* const button = dynamic_cast<const Button*>(target.node);
        target.problem.empty() && button && !button->enabled())
        return concat(describe(*target.node), " is disabled");
    stage_.trustNextTap(); // whoever names it means it
    return target.problem.empty() ? tap(target.place) : target.problem;
}

std::string Driver::tap(Vec2 place)
{
    stage_.touchBegan(FINGER, place);
    pass(1);
    stage_.touchEnded(FINGER);
    pass(1);
    return "";
}

std::string Driver::hold(std::string_view name, const std::function<void()>& meanwhile)
{
    const Target found = target(name);
    if (!found.problem.empty())
        return found.problem;
    stage_.trustNextTap();
    stage_.touchBegan(FINGER, found.place);
    pass(1);
    meanwhile();
    stage_.touchEnded(FINGER);
    pass(1);
    return "";
}

std::string Driver::drag(std::string_view name, Vec2 way)
{
    const Vec2 from = target(name).place;
    return hold(name, [&] {
        for (int step = 1; step <= DRAG_STEPS; ++step) {
            stage_.touchMoved(FINGER, from + way * (float(step) / DRAG_STEPS));
            pass(1);
        }
    });
}

std::string Driver::wheel(std::string_view name, float steps)
{
    const Target found = target(name);
    if (found.problem.empty())
        stage_.wheel(found.place, {0, steps});
    pass(1);
    return found.problem;
}

std::string Driver::pinch(std::string_view name, float factor)
{
    const Target found = target(name);
    if (!found.problem.empty())
        return found.problem;
    const auto fingers = [&](float apart) { return Vec2{apart / 2, 0}; };
    stage_.touchBegan(FINGER, found.place - fingers(PINCH_REACH));
    stage_.touchBegan(SECOND_FINGER, found.place + fingers(PINCH_REACH));
    for (int step = 1; step <= DRAG_STEPS; ++step) {
        pass(1);
        const float apart = PINCH_REACH * (1 + (factor - 1) * float(step) / DRAG_STEPS);
        stage_.touchMoved(FINGER, found.place - fingers(apart));
        stage_.touchMoved(SECOND_FINGER, found.place + fingers(apart));
    }
    stage_.touchEnded(FINGER);
    stage_.touchEnded(SECOND_FINGER);
    pass(1);
    return "";
}

std::string Driver::type(std::string_view text)
{
    auto* const input = dynamic_cast<TextInput*>(stage_.focus());
    if (!input)
        return "no input has the focus; tap one first";
    input->type(text);
    pass(1);
    return "";
}

std::string Driver::key(std::string_view name)
{
    Key key;
    key.shift = takeOff(name, "Shift+");
    key.control = takeOff(name, "Ctrl+");
    key.name = name;
    pressKey(stage_, key);
    pass(1);
    return "";
}

std::string Driver::text(std::string_view name) const
{
    const Node* const node = find(name);
    if (!node)
        return concat("there is no ", name);
    std::vector<const Label*> labels;
    collectTexts(*node, labels);
    std::ranges::stable_sort(labels, [](const Label* a, const Label* b) {
        const Rect one = a->boundsOnStage();
        const Rect other = b->boundsOnStage();
        const bool sameLine = std::abs(one.centre().y - other.centre().y) < 8;
        return sameLine ? one.x < other.x : one.y > other.y;
    });
    return joined(labels, " | ", &Label::text);
}

std::string Driver::tree(std::string_view name) const
{
    const Node* const node = name.empty() ? &stage_.scene() : find(name);
    if (!node)
        return concat("there is no ", name);
    std::string out;
    printTree(*node, 0, out);
    return out;
}
