// What the windows of the game show of a played game, in every language: those behind the buttons of the
// display and the options of the buildings, all their tabs, and whatever their own buttons open.
#include "data/profile.hpp"
#include "display/buttons.hpp"
#include "game/building_options.hpp"
#include "kit/screen.hpp"
#include "tests/gallery/legibility.hpp"
#include "tests/play/game.hpp"
#include "tests/play/visible.hpp"

#include <set>

namespace {

using Open = std::function<void()>;

template<class Kind>
std::vector<Kind*> allOnTop()
{
    return openScreens().empty() ? std::vector<Kind*>() : allVisible<Kind>(*openScreens().back());
}

class Windows : public testing::TestWithParam<std::string>
{
protected:
    void SetUp() override
    {
        game_.setUp("letter Hello There; battle-report Corvan 3; scout-report Corvan; raid-report 1500 20 Bo;"
                    "reinforcements 2; rally ally; wounded 101 50; ship 2; preset patron");
        game_.comeBackIn(GetParam());
    }

    void lookAt(const std::string& name, const Open& open)
    {
        if (!show(open))
            return;
        look(name);
        tapFirstRow(name);
        if (const std::vector<Tabs*> tabs = allOnTop<Tabs>(); !tabs.empty())
            lookAtTabs(name, *tabs.front());
        for (std::size_t number = 0; show(open) && number < allOnTop<Button>().size(); ++number)
            press(name, *allOnTop<Button>()[number]);
    }

    bool show(const Open& open)
    {
        game_.session();
        closeScreens();
        game_.pass(100ms);
        open();
        game_.pass(600ms);
        return !openScreens().empty();
    }

    void lookAtTabs(const std::string& name, Tabs& tabs)
    {
        const Weak<Tabs> open(&tabs);
        for (int i = 1; open && open->tab(i) && open->tab(i)->visible(); ++i) {
            open->tab(i)->click();
            game_.pass(400ms);
            const std::string tab = concat(name, ", tab ", i + 1);
            look(tab);
            tapFirstRow(tab);
        }
    }

    void tapFirstRow(const std::string& name)
    {
        const std::vector<TableView*> tables = allOnTop<TableView>();
        const Node* const row = tables.empty() ? nullptr : tables.front()->cellAt(0);
        if (!row)
            return;
        const Screen* const before = openScreens().back();
        game_.driver().tap(row->toStage(row->bounds().centre()));
        game_.pass(600ms);
        look(name + ", first row");
        if (!openScreens().empty() && openScreens().back() != before)
            openScreens().back()->close();
        game_.pass(100ms);
    }

    // Once for all that are alike, as in the rows of a list.
    void press(const std::string& window, Button& button)
    {
        const std::string name = concat(window, ", ", button.name());
        if (!button.enabled() || !pressed_.insert(name + button.caption()).second)
            return;
        const Screen* const before = openScreens().back();
        button.click();
        game_.pass(400ms);
        if (!openScreens().empty() && openScreens().back() != before)
            look(name);
    }

    void look(const std::string& name)
    {
        if (!openScreens().empty())
            look(name, *openScreens().back());
    }
    void look(const std::string& name, const Node& part)
    {
        for (const std::string& problem : illegibleTexts(part, game_.stage().size()))
            if (known_.insert(problem).second)
                ADD_FAILURE() << name << ": " << problem;
    }

    Game game_{"king"};

private:
    std::set<std::string> pressed_, known_;
};

TEST_P(Windows, CanBeRead)
{
    look("display", *game_.stage().scene().find("display"));
    for (const DisplayButton& button : displayContents().buttons)
        if (button.open && button.scenes & IN_CITY && button.place != DisplayPlace::Way &&
            (!button.shows || button.shows()))
            lookAt(std::string(button.name), button.open);
    std::set<std::string> types;
    const auto buildings = game_.user().city.building;
    for (const auto& [plot, building] : buildings) {
        const BuildingRow& row = realmConfig()[building.defid];
        if (!types.insert(row.type).second)
            continue;
        for (const std::string& id : row.button)
            if (const BuildingOption* const option = buildingOption(id);
                option && (!option->shows || option->shows(plot)))
                lookAt(concat(row.type, ' ', id), [&] { option->open(plot); });
    }
}

INSTANTIATE_TEST_SUITE_P(Every, Windows, testing::ValuesIn(BuildProfile().languages),
                         [](const auto& language) { return language.param; });

} // namespace
