#include "kit/tabbed_screen.hpp"

#include <algorithm>

namespace {

bool isOffered(const Tab& tab)
{
    return !tab.offered || tab.offered();
}

void findPages(const Node& node, std::vector<Screen*>& pages)
{
    for (const NodePtr& child : node.children())
        if (auto* const page = dynamic_cast<Screen*>(child.get()))
            pages.push_back(page);
        else
            findPages(*child, pages);
}

void showChosen(Button& button, bool chosen)
{
    button.setChosen(chosen);
    if (auto* const row = dynamic_cast<Tabs*>(button.parent()); row && chosen)
        for (int i = 0; row->tab(i); ++i)
            if (row->tab(i) == &button)
                row->choose(i);
}

} // namespace

void TabbedScreen::setTabs(std::vector<Tab> tabs, std::string_view first, const Content* told)
{
    tabs_ = std::move(tabs);
    for (const Tab& tab : tabs_) // without the rest after a tap: players flip back and forth
        widget(tab.button).onClick([this, &tab] { chooseTab(tab.button); });
    told_ = told;
    chooseTab(first);
    told_ = nullptr;
    keepFresh([this] { showOffered(); });
}

void TabbedScreen::chooseTab(std::string_view button)
{
    const auto tab = std::ranges::find(tabs_, button, &Tab::button);
    if (tab != tabs_.end() && isOffered(*tab))
        choose(&*tab);
}

std::string_view TabbedScreen::chosenTab() const
{
    return chosen_ ? std::string_view(chosen_->button) : std::string_view();
}

void TabbedScreen::showOffered()
{
    for (const Tab& tab : tabs_)
        setShown(tab.button, isOffered(tab));
    if (chosen_ && isOffered(*chosen_))
        return;
    closePages();
    const auto first = std::ranges::find_if(tabs_, isOffered);
    choose(first == tabs_.end() ? nullptr : &*first);
}

void TabbedScreen::choose(const Tab* tab)
{
    if (std::exchange(chosen_, tab) == tab && !failed_)
        return;
    if (!tab || !tab->answered)
        closePages();
    for (const Tab& other : tabs_)
        showChosen(the<Button>(other.button), &other == tab);
    if (tab && tab->chosen)
        tab->chosen();
    if (told_)
        show(*told_);
    else
        askAgain();
}

void TabbedScreen::closePages()
{
    std::vector<Screen*> pages;
    findPages(*this, pages);
    for (Screen* const page : pages)
        page->close();
}

void TabbedScreen::askAgain()
{
    asking_.stop();
    failed_ = false;
    if (chosen_ && chosen_->asks)
        asking_ = keep(askServer(*chosen_->asks, [this](const Content& answer) { show(answer); },
                                 tappedWidget().get(),
                                 {.wheelOver = this, .ended = [this](Outcome outcome) { heard(outcome); }}));
}

void TabbedScreen::heard(Outcome outcome)
{
    failed_ = outcome != Outcome::Answered;
    if (outcome != Outcome::TimedOut)
        return;
    for (const MsgCode code : infoOf(chosen_->asks->code()).answeredWith())
        on(code, [this, tab = chosen_](const Content& late) {
            if (tab == chosen_ && tab->asks->isAnsweredBy(late.code(), late) && std::exchange(failed_, false))
                show(late);
        });
}

void TabbedScreen::show(const Content& answer)
{
    if (!chosen_->answered)
        return;
    closePages();
    chosen_->answered(answer);
}
