// What the windows of the game show of a played game, in every language: those behind the buttons of the
// display, the options of the buildings and the places of the map, all their tabs and lists, and whatever
// their own rows and buttons open.
#include "data/profile.hpp"
#include "display/buttons.hpp"
#include "game/building_options.hpp"
#include "kit/screen.hpp"
#include "tests/forts/fort_game.hpp"
#include "tests/gallery/legibility.hpp"
#include "tests/play/visible.hpp"

#include <set>

namespace {

using Open = std::function<void()>;

constexpr int ROWS = 24; // of a list; what comes after them is alike

// The pointers last only as long as the window does, so callers fetch them again after a tap.
template<class Kind>
std::vector<Kind*> allOnTop()
{
    return openScreens().empty() ? std::vector<Kind*>() : allVisible<Kind>(*openScreens().back());
}

// Plays one game per language. lookAt() is the way in: it opens a window as often as needed,
// scrolls its lists, taps its rows, goes through its tabs and presses its buttons. What comes to
// show on the way goes to look(), which reports what illegibleTexts() finds.
class Windows : public testing::TestWithParam<std::string>
{
protected:
    void SetUp() override
    {
        game_.setUp("letter Hello There; battle-report Corvan 3; scout-report Corvan; raid-report 1500 20 Bo;"
                    "reinforcements 2; rally ally; wounded 101 50; ship 2; preset patron");
        game_.comeBackIn(GetParam());
    }

    // Calls open many times, so that must work again from wherever show() leaves the game. A
    // window that doesn't come up is passed over without a failure.
    void lookAt(const std::string& name, const Open& open)
    {
        if (!show(open))
            return;
        lookAtLists(name);
        tapRows(name, open);
        if (!show(open))
            return;
        if (const std::vector<Tabs*> tabs = allOnTop<Tabs>(); !tabs.empty())
            lookAtTabs(name, *tabs.front());
        // Buttons go by number and are fetched anew, since pressing one may have closed the window
        // they were on. show() stands before the count, which needs an open window: five buttons
        // mean six openings.
        for (std::size_t number = 0; show(open) && number < allOnTop<Button>().size(); ++number)
            press(name, *allOnTop<Button>()[number]);
    }

    // Closes everything first, so that a window on top afterwards comes from open.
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
        // Weak, as a click or the tapped row may take the tabs away, which ends the loop.
        const Weak<Tabs> open(&tabs);
        // Begins with the second tab, as lookAt() has read the window the way it opens. The names
        // count from one, so i = 1 is called tab 2.
        for (int i = 1; open && open->tab(i) && open->tab(i)->visible(); ++i) {
            open->tab(i)->click();
            game_.pass(400ms);
            const std::string tab = concat(name, ", tab ", i + 1);
            lookAtLists(tab);
            tapRow(tab, 0);
        }
    }

    // At the screen, and at the rows that come into view when its lists scroll.
    void lookAtLists(const std::string& name)
    {
        look(name);
        for (std::size_t number = 0; number < allOnTop<TableView>().size(); ++number) {
            const Weak<TableView> table(allOnTop<TableView>()[number]);
            // Every third row is enough to bring the others into view: of ten rows it scrolls to
            // 0, 3, 6 and 9, named 1, 4, 7 and 10.
            for (int row = 0; table && row < std::min(table->count(), ROWS); row += 3) {
                table->scrollToCell(row);
                game_.pass(60ms);
                look(concat(name, ", scrolled to row ", row + 1));
            }
        }
    }

    void tapRows(const std::string& name, const Open& open)
    {
        Weak<Screen> window;
        for (int row = 0; row < ROWS; ++row) {
            // The window stays in use from row to row. It is opened anew, at the cost of 700 ms of
            // the game's time, only if a row has closed it or left another on top.
            if (!window || openScreens().back() != window.get()) {
                if (!show(open))
                    return;
                window = openScreens().back();
            }
            if (!tapRow(name, row))
                return;
        }
    }
    // Of the first list; false if that has no such row.
    bool tapRow(const std::string& window, int number)
    {
        const std::vector<TableView*> tables = allOnTop<TableView>();
        if (tables.empty() || number >= tables.front()->count())
            return false;
        tables.front()->scrollToCell(number);
        game_.pass(100ms);
        const Node* const row = tables.front()->cellAt(number);
        // A row without a cell still counts as there, so that tapRows() goes on to the next.
        if (!row)
            return true;
        // Only compared afterwards and not looked into, as the tap may close this window.
        const Screen* const before = openScreens().back();
        game_.driver().tap(row->toStage(row->bounds().centre()));
        game_.pass(600ms);
        lookAtLists(concat(window, ", row ", number + 1));
        // Closes only what the row has opened, so that the list is on top again for the next one.
        if (!openScreens().empty() && openScreens().back() != before)
            openScreens().back()->close();
        game_.pass(100ms);
        return true;
    }

    // Once for all that are alike, as in the rows of a list.
    void press(const std::string& window, Button& button)
    {
        const std::string name = concat(window, ", ", button.name());
        // insert() comes last, so a button that is disabled or locked now isn't noted as pressed
        // and gets its turn when met again. Same window, name and caption count as the same
        // button.
        if (!button.enabled() || button.locked() || !pressed_.insert(name + button.caption()).second)
            return;
        const Screen* const before = openScreens().back();
        const bool isChoice =
            dynamic_cast<const Tabs*>(button.parent()) || dynamic_cast<const CheckBox*>(&button);
        // The button may be gone after its click, so its name and kind are taken before. Tabs and
        // check boxes are excused, as one that is chosen already need not do anything.
        EXPECT_TRUE(button.click() || isChoice) << name << " does nothing";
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
        // The problem is noted without the place, so the same line is reported once in a test,
        // where it was seen first.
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
    game_.driver().find("Panel_chatBoard")->setVisible(false); // its lines end where it does
    look("display", *game_.stage().scene().find("display"));
    // Takes what opens in the city and isn't placed on the Way. A button without a shows condition
    // counts as shown.
    for (const DisplayButton& button : displayContents().buttons)
        if (button.open && button.scenes & IN_CITY && button.place != DisplayPlace::Way &&
            (!button.shows || button.shows()))
            lookAt(std::string(button.name), button.open);
    std::set<std::string> types;
    // A copy, since the windows opened in the loop have their buttons pressed, which may change
    // the buildings.
    const auto buildings = game_.user().city.building;
    for (const auto& [plot, building] : buildings) {
        const BuildingRow& row = realmConfig()[building.defid];
        // The first building of a type stands for the others, so an option is asked about that
        // one's plot only.
        if (!types.insert(row.type).second)
            continue;
        for (const std::string& id : row.button)
            if (const BuildingOption* const option = buildingOption(id);
                option && (!option->shows || option->shows(plot)))
                lookAt(concat(row.type, ' ', id), [&] { option->open(plot); });
    }
}

TEST_P(Windows, OfTheMapCanBeRead)
{
    goToMap(game_);
    lookAt("kingdom", [this] {
        tapThrone(game_);
        game_.tapThrough({"Button_throne"});
    });
    game_.setUp("fort 1500750 own; trial 1500750; friendship 1 5000; god-book 14; open 42");
    const auto openHall = [this] {
        openMenuOf(game_, HARROWGATE);
        game_.tapThrough({"Button_enter_Fortress"});
    };
    lookAt("god-generals", openHall);
    // All windows are closed before each call, so the way to the orders leads through the hall
    // every time.
    lookAt("their orders", [&] {
        openHall();
        game_.tapThrough({"Button_order"});
    });
}

INSTANTIATE_TEST_SUITE_P(Every, Windows, testing::ValuesIn(BuildProfile().languages),
                         [](const auto& language) { return language.param; });

} // namespace
