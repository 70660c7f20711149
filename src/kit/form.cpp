#include "kit/form.hpp"

#include "data/number_text.hpp"
#include "engine/base/log.hpp"
#include "kit/countdown.hpp"
#include "kit/pieces.hpp"

namespace {

constexpr Seconds REST_AFTER_TAP = 0.3s;

thread_local Weak<Node> tapped;

std::string nameOf(const Node& node)
{
    for (const Node* place = &node; place; place = place->parent())
        if (!place->name().empty())
            return place->name();
    return "a layout";
}

} // namespace

Weak<Node> tappedWidget()
{
    return tapped;
}

void handleTapOn(const Weak<Node>& widget, const std::function<void()>& call)
{
    const Scoped back([before = std::exchange(tapped, widget)] { tapped = before; });
    call();
}

void Form::addHidden(std::string_view name, NodePtr standIn) const
{
    logError(nameOf(node_), " has no ", name, ", or it is of another kind");
    standIn->setName(name);
    standIn->setVisible(false);
    node_.add(std::move(standIn));
}

Widget& Form::widget(std::string_view name) const
{
    auto* const found = node_.find<Widget>(name);
    return found ? *found : the<Panel>(name);
}

void Form::setText(std::string_view name, std::string_view text) const
{
    setTextOf(the<Node>(name), text);
}
void Form::setNumber(std::string_view name, std::int64_t number) const
{
    setText(name, numberText(number));
}

void Form::setPicture(std::string_view name, std::string_view picture) const
{
    if (auto* const button = node_.find<Button>(name))
        button->setPicture(picture);
    else
        the<Sprite>(name).setPicture(picture);
}

void Form::setShown(std::string_view name, bool shown) const
{
    the<Node>(name).setVisible(shown);
}

void Form::setActive(std::string_view name, bool active) const
{
    the<Button>(name).setActive(active);
}

void Form::onClick(std::string_view name, std::function<void()> call) const
{
    onClick(widget(name), std::move(call));
}

void Form::onClick(Widget& target, std::function<void()> call)
{
    target.onClick([&target, call = std::move(call)] {
        target.lock(REST_AFTER_TAP);
        handleTapOn(&target.node(), call);
    });
}

void Form::countDown(std::string_view name, const EndTime& end, std::function<void()> then) const
{
    ::countDown(the<Node>(name), {.end = end, .then = std::move(then)});
}
