// The tutorial as a table. A chain is a row of steps, and a step says what is shown and what ends it; the
// guide (guide_helper.cpp) does the rest. A step's number is its chain's base and its place in the row.
// Servers keep those numbers, so a step is never put in between others.
#pragma once

#include "guide/guide_view.hpp"
#include "kit/guide.hpp"
#include "kit/map_geometry.hpp"
#include "rules/guide.hpp"

namespace guide {

enum class Where
{
    City,
    World,
    CityOrWorld,
    Story,
    Anywhere
};

using Condition = std::function<bool()>;
// nullptr while it isn't there. `handed` came with the event that ended the step before.
using Target = std::function<Node*(Node* handed)>;

struct Step
{
    std::string name; // for the log
    Where where = Where::City;
    bool begins = false; // a lesson: where one of its steps can't go on, the guide comes back here

    // What it shows: a dialog, which a tap ends; or a hand; or nothing.
    int dialog = 0;
    Speaker speaker = Speaker::Adviser;
    Target target{};
    std::function<std::optional<Tile>()> tile{}; // that a tap on the land chooses, wherever it lands
    std::function<void()> enter{};
    std::function<void()> reveal{}; // brings the target into view: at once, and again while it isn't
    bool endsWithout = false;       // without its target the tutorial is over for good
    std::string_view tip{};         // for a tap while nothing is shown
    bool leavesFree = false;        // the player reads or writes in a window, for as long as he likes

    // What ends it. One that has neither these nor a dialog is over as soon as it has been entered.
    std::optional<GuideEvent> until{};
    Condition passed{}; // also before it is entered: what the player has done already is never asked for
    bool untilTap = false;
    TaskId untilClaimed{}; // the task whose reward is taken

    bool saved = false;      // a lord who quits comes back here
    bool savesAhead = false; // and after a tap on its target, to the next one
};

struct Chain
{
    int base = 0;
    Condition ready{}; // to begin: there is what it takes
    std::vector<Step> steps;
    std::function<void()> tidy{}; // however it ends or begins anew
    bool endsTutorial = false;
};

class Chains
{
public:
    Chains(std::initializer_list<Chain (*)()> makers);
};
// nullptr for a number that no chain has.
[[nodiscard]] const Chain* findChain(int base);

} // namespace guide
