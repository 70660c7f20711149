// A layout whose parts are filled by their names: a whole screen, or one row of a list.
//
//     showEach(the<TableView>("Table_heroes"), heroes, [this](const Form& row, const Hero& hero) {
//         row.setText("Text_name", hero.name);
//         row.onClick("Button_go", [this, id = hero.id] { go(id); });
//     });
//
// A name that the layout lacks is logged, and what is done to it has no effect.
#pragma once

#include "data/end_time.hpp"
#include "engine/ui/widgets.hpp"
#include "kit/opener.hpp"

class Form
{
public:
    explicit Form(Node& node) : node_(node) {}

    template<class Kind = Panel>
    [[nodiscard]] Kind& the(std::string_view name) const
    {
        Kind* const found = node_.find<Kind>(name);
        return found ? *found : addMissing(name, std::make_unique<Kind>());
    }
    [[nodiscard]] Widget& widget(std::string_view name) const;

    // A text, a button's caption, an input's contents. Numbers get their separators: 12,500.
    void setText(std::string_view name, std::string_view text) const;
    template<std::integral Number>
    void setText(std::string_view name, Number number) const
    {
        setNumber(name, std::int64_t(number));
    }
    void setPicture(std::string_view name, std::string_view picture) const;
    void setShown(std::string_view name, bool shown) const;
    // Bright and enabled, or grey and dead.
    void setActive(std::string_view name, bool active) const;

    // After a tap the widget rests for a moment, so that a second one does nothing.
    void onClick(std::string_view name, std::function<void()> call) const;
    static void onClick(Widget& target, std::function<void()> call);
    // A tap opens a screen of another feature. The widget is hidden while that feature isn't there.
    template<class... Arguments, class... Given>
    void leadsTo(std::string_view name, const Opener<Arguments...>& opener, Given... arguments) const
    {
        setShown(name, bool(opener));
        onClick(name, [&opener, arguments...] { opener(arguments...); });
    }
    // What is left until `end`, in a text or a bar; countdown.hpp can do more.
    void countDown(std::string_view name, const EndTime& end, std::function<void()> then = {}) const;

private:
    void setNumber(std::string_view name, std::int64_t number) const;
    template<class Kind>
    Kind& addMissing(std::string_view name, std::unique_ptr<Kind> standIn) const
    {
        Kind& added = *standIn;
        addHidden(name, std::move(standIn));
        return added;
    }
    void addHidden(std::string_view name, NodePtr standIn) const;

    Node& node_;
};

// A row or cell for each of these things. A table keeps them, for the cells that come by scrolling.
template<class List, class Things, class Fill> // fill(const Form& row, const Thing&)
void showEach(List& list, Things things, Fill fill)
{
    const int count = int(things.size());
    list.show(count, [things = std::move(things), fill = std::move(fill)](Node& row, int index) {
        fill(Form(row), things[std::size_t(index)]);
    });
}

// The widget whose tap is being handled, also after a question that the tap led to. Empty when none is.
[[nodiscard]] Weak<Node> tappedWidget();
void handleTapOn(const Weak<Node>& widget, const std::function<void()>& call);
