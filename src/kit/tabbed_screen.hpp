// A window with tabs, each of which may ask the server for what it shows. An answer that comes after the
// player has gone on to another tab shows nothing, also where all tabs are answered with the same code.
//
//     class KingdomView : public TabbedScreen
//     {
//     public:
//         KingdomView() : TabbedScreen("kingdomMainView", {.popIn = "bg"})
//         {
//             setTabs({{.button = "Button_officer",
//                       .asks = msg::kingdom_detail_type(1),
//                       .answered = [this](const Content&) { showPage<Officers>("Panel_content"); }},
//                      {.button = "Button_rules", .chosen = [this] { showPage<Rules>("Panel_content"); }}});
//         }
//
// The buttons stand in a <tabs> or anywhere else. The pages of showPage close when the next tab shows what it
// has: until an answer has come, the former page stays. After a refusal or a lost request a tap on the chosen
// tab asks again, and an answer that is very late still counts.
#pragma once

#include "kit/screen.hpp"

struct Tab
{
    std::string button;
    std::function<void()> chosen{}; // at once: shows what needs no answer, empties what is another tab's
    std::optional<Request> asks{};
    OnReply answered{};              // once for each asking, while the tab is still chosen
    std::function<bool()> offered{}; // asked whenever data has changed; without it the tab is always there
};

class TabbedScreen : public Screen
{
public:
    using Screen::Screen;

    // As a tap on that button would. Nothing happens for one that isn't offered, or for the chosen one unless
    // its request has failed.
    void chooseTab(std::string_view button);
    // Its button's name; empty while no tab is offered.
    [[nodiscard]] std::string_view chosenTab() const;

protected:
    // Once, in the constructor. Chooses `first`, or else the first tab that is offered. Where an answer has
    // opened the window, `told` is that: `first` doesn't ask for it again.
    void setTabs(std::vector<Tab> tabs, std::string_view first = {}, const Content* told = nullptr);
    // What the chosen tab has asked for by itself hasn't come, so a tap on it tries again.
    void noteFailure() { failed_ = true; }
    // Sends the chosen tab's request once more, for instance when its time has run out.
    void askAgain();

private:
    void choose(const Tab* tab);
    void showOffered();
    void closePages();
    void show(const Content& answer);
    void heard(Outcome outcome);

    std::vector<Tab> tabs_;
    const Tab* chosen_ = nullptr;
    const Content* told_ = nullptr; // only while `first` is being chosen
    Started asking_;                // only the answer to the last question counts
    bool failed_ = false;
};
