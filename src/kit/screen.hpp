// What every screen is made of: a layout file that says how it looks, and a class that fills it.
//
//     class TaxView : public Screen
//     {
//     public:
//         explicit TaxView(const Json& info) : Screen("taxView", {.popIn = "bg"})
//         {
//             onClick("Button_collect", [this] { decide(); });
//             on(MsgCode::CITY_TAX_INFO, [this](const Content& c) { show(c); });
//             show(info);
//         }
//
// Its functions are those of Form (fill the layout by names), of Owner (listen, wait, ask the server; all of
// that ends with the screen) and its own. Its cross and a tap beside its panel close it.
//
// An order that ends the screen is sent with {.closes = true}: if it is refused or lost, the screen is still
// there with all that the player has chosen.
#pragma once

#include "kit/ask.hpp"
#include "kit/dialogs.hpp"
#include "kit/form.hpp"
#include "kit/layers.hpp"
#include "kit/owner.hpp"

struct ScreenSetup
{
    std::string_view popIn{}; // the panel that pops up when the screen opens; around it lies the backdrop
    int layer = MAXZORDER;
    bool backdropCloses = true;
    bool closesWithAsker = false; // with the screen whose button led here, which it only tells or asks about
};

class Screen : public Panel, public Owner, protected Form
{
public:
    explicit Screen(std::string_view layout, const ScreenSetup& setup = {});

    // Ends the screen and all that it has started. Safe anywhere, also in its own call-backs.
    void close();
    [[nodiscard]] int layer() const { return layer_; }
    // The panel that pops up; nullptr if the screen named none.
    [[nodiscard]] Panel* box() const;
    // Nothing of the other one can be seen beneath this window: it is hidden until this one closes.
    [[nodiscard]] bool covers(const Screen& beneath) const;

protected:
    using Form::onClick; // not the one of the panel itself

    // Sends a request that is answered. The button that was tapped stays locked until then.
    void send(const Request& request, Sending sending = {});
    // The same; `then` gets the answer to this very request, after the record has taken it in.
    void ask(const Request& request, OnReply then, Sending sending = {});

    // A screen that makes no sense without this one, and closes with it.
    template<class Kind, class... Arguments>
    Kind& openChild(Arguments&&... arguments);
    // A screen as a part of this one: a page of a window with tabs. It takes the place of the last one there.
    template<class Kind, class... Arguments>
    Kind& showPage(std::string_view holder, Arguments&&... arguments);

    // The dialogs of dialogs.hpp. They close with the screen, and then answer nothing.
    void showMessageDialog(std::string_view text, OnAnswer answer, const DialogSetup& setup = {});
    void confirm(std::string_view text, std::function<void()> then, AsLongAs asLongAs = {});
    void confirmDiamonds(std::optional<std::int64_t> price, std::function<void()> then,
                         AsLongAs asLongAs = {}, Spending kind = Spending::Usual);
    void confirmPrice(const PriceNow& price, std::function<void()> then);
    void pickNumber(int highest, std::function<void(int)> then);
    // Whether the lord can pay that. If not, a dialog says what he lacks and leads to more.
    [[nodiscard]] bool checkEnough(const Stock& price);

    // Who overrides these calls them too.
    void onEnter() override;
    void onExit() override;

private:
    void ownScreen(Screen* child);
    void placePage(std::string_view holder, std::unique_ptr<Screen> page);

    const std::string popIn_;
    const int layer_;
};

// --- The screens on the running scene ---

// Raised when one opens or closes: whether a window stands on the scene now.
struct WindowsChanged
{
    bool any;
};

// Shows a screen above the others. Of one kind there is at most one: another one takes its place.
template<class Kind, class... Arguments>
Kind& open(Arguments&&... arguments);
// The same, but one that is open stays as the player has it.
template<class Kind, class... Arguments>
void openOnce(Arguments&&... arguments);
// Asks the server behind the wait layer, and opens Kind(reply, arguments…) on its answer: see askInScene.
template<class Kind, class... Arguments>
void askThenOpen(const Request& request, Arguments... arguments);
// The screen of that kind that is open, or nullptr.
template<class Kind>
[[nodiscard]] Kind* openScreen();

// From the lowest to the highest.
[[nodiscard]] std::vector<Screen*> openScreens();
// Closes them all, for instance when the player wants to see a place on the map.
void closeScreens();

// Adds a screen that stands beside others of its kind, as dialogs do.
Screen& showScreen(std::unique_ptr<Screen> screen);

// --- Templates ---

template<class Kind>
Kind* openScreen()
{
    for (Screen* const screen : openScreens())
        if (auto* const found = dynamic_cast<Kind*>(screen))
            return found;
    return nullptr;
}

template<class Kind, class... Arguments>
Kind& open(Arguments&&... arguments)
{
    auto screen = std::make_unique<Kind>(std::forward<Arguments>(arguments)...);
    if (Kind* const former = openScreen<Kind>())
        former->close();
    return static_cast<Kind&>(showScreen(std::move(screen)));
}

template<class Kind, class... Arguments>
void openOnce(Arguments&&... arguments)
{
    if (!openScreen<Kind>())
        open<Kind>(std::forward<Arguments>(arguments)...);
}

template<class Kind, class... Arguments>
void askThenOpen(const Request& request, Arguments... arguments)
{
    askInScene(request, [arguments...](const Content& reply) { open<Kind>(reply, arguments...); });
}

template<class Kind, class... Arguments>
Kind& Screen::openChild(Arguments&&... arguments)
{
    Kind& child = open<Kind>(std::forward<Arguments>(arguments)...);
    ownScreen(&child);
    return child;
}

template<class Kind, class... Arguments>
Kind& Screen::showPage(std::string_view holder, Arguments&&... arguments)
{
    auto page = std::make_unique<Kind>(std::forward<Arguments>(arguments)...);
    Kind& shown = *page;
    placePage(holder, std::move(page));
    return shown;
}
