// The lists that features build their screens of, played by a finger.
#include "data/config/lord.hpp"
#include "kit/hold.hpp"
#include "kit/milestone_bar.hpp"
#include "kit/rank_table.hpp"
#include "kit/selection_grid.hpp"
#include "kit/soldier_cell.hpp"
#include "kit/tabbed_screen.hpp"
#include "kit/tier_list.hpp"
#include "kit/unfolding_list.hpp"
#include "kit_test.hpp"
#include "net/msg/kingdom.hpp"

#include <numeric>

namespace {

// Opens up send and the, so that a test can send requests and fetch nodes from outside the screen
// without a screen class of its own.
struct Bare : Screen
{
    using Screen::Screen;
    using Screen::send;
    using Screen::the;
};

// A tap is one call that ends with the finger up. press and release split it, so that a test can
// let time pass, or close the screen, while the finger is still down.
struct SharedLists : KitTest
{
    Bare& show(std::string_view layout) { return open<Bare>(layout); }
    // Puts finger 0 on the middle of the node and lets no time pass, so what a test finds right
    // after it came from the touch itself. The node must exist, as the answer of find is
    // dereferenced unchecked.
    void press(std::string_view name)
    {
        const Node& node = *driver_.find(name);
        stage_.touchBegan(0, node.toStage(node.bounds().centre()));
    }
    // Lifts the finger that press put down, then lets two frames of 20 ms pass so that the effects
    // of letting go are there to be seen.
    void release()
    {
        stage_.touchEnded(0);
        pass(40ms);
    }
};

// The page numbers that the two asking tabs put into their questions. The tests repeat them as the
// type of an answer, which is how an answer is matched to its question.
constexpr int GRID = 1, ARMIES = 2;

// Both tabs that ask are answered with the same code.
struct Tabbed : TabbedScreen
{
    // The first two tabs wait for the server, while the third builds its page at once and is there
    // only as long as hasRanks says so. The members below are initialised before this body runs,
    // so the callbacks can rely on them.
    Tabbed() : TabbedScreen("galleryPieces")
    {
        setTabs({asking("Button_grid", GRID),
                 asking("Button_armies", ARMIES),
                 {.button = "Button_ranks",
                  .chosen = [this] { showPage<Bare>("Panel_page", "galleryPiecesRanks"); },
                  .offered = [this] { return hasRanks; }}});
    }
    // An answer is noted as the tab's button followed by the number that the test gave it:
    // "Button_grid2" means that the grid's tab took answer 2. The button's name is captured by
    // value because the callback runs long after this call.
    Tab asking(const std::string& button, int page)
    {
        return {.button = button,
                .asks = msg::kingdom_detail_type(page),
                .answered = [this, button](const Content& c) { shown.push_back(button + c["n"].toText()); }};
    }
    // A test switches this off to withdraw the ranks tab; the window learns of it with the next
    // DataChanged signal.
    bool hasRanks = true;
    std::vector<std::string> shown;
};

} // namespace

TEST_F(SharedLists, ATabShowsOnlyTheAnswerToItsOwnQuestion)
{
    connect();
    Tabbed& window = open<Tabbed>();
    for (const std::string_view button : {"Button_armies", "Button_armies", "Button_grid"})
        ASSERT_EQ(tap(button), "");
    pass(60ms);
    // The first question comes from opening the window, which chooses the grid; then armies and
    // grid ask once each. The second tap on armies adds nothing.
    EXPECT_EQ(asked(MsgCode::KINGDOM_TYPE_DETAIL), 3) << "the chosen tab asks no second time";
    // The grid is chosen by now. Answer 1 belongs to the armies and is dropped, 2 is shown, 3
    // finds no open question any more, and 4 is again for the armies.
    for (const auto& [n, page] : {std::pair{1, ARMIES}, {2, GRID}, {3, GRID}, {4, ARMIES}})
        say(MsgCode::KINGDOM_TYPE_DETAIL, JsonWriter().member("type", page).member("n", n));
    EXPECT_EQ(window.shown, std::vector<std::string>{"Button_grid2"});
}

TEST_F(SharedLists, ATabWhoseAnswerFailsOrIsLateCanStillBeSeen)
{
    connect();
    Tabbed& window = open<Tabbed>();
    const auto answer = [this](int n, int page = GRID) {
        say(MsgCode::KINGDOM_TYPE_DETAIL, JsonWriter().member("type", page).member("n", n));
    };
    // Settles the question that opening the window asked, so that what follows starts with nothing
    // pending.
    answer(1);
    window.chooseTab("Button_ranks");
    ASSERT_EQ(tap("Button_grid"), "");
    // The grid's question fails. The page of the ranks has to stay, since there is nothing to put
    // in its place.
    say(MsgCode::ERROR_ALERT, JsonWriter().member("alert", "SYSTEM_BUSY"));
    EXPECT_TRUE(find("galleryPiecesRanks")) << "better than nothing";
    // A failed question leaves the tab free to ask again, though it was the last one tapped.
    ASSERT_EQ(tap("Button_grid"), "");
    pass(2s);
    const Node* const wheel = find("netLoadingLayer");
    EXPECT_TRUE(wheel && wheel->visible()) << "it says that it waits";
    answer(2);
    // The old page goes only now that the new tab has its answer, and the wait picture goes with
    // it.
    EXPECT_FALSE(find("galleryPiecesRanks"));
    EXPECT_FALSE(find("Image_Load"));

    ASSERT_EQ(tap("Button_armies"), "");
    // However long the answer takes, the tab goes on waiting for it: 31 seconds later the armies
    // still accept answer 3.
    pass(31s);
    answer(2); // the other tab's
    answer(3, ARMIES);
    answer(4, ARMIES); // nobody's
    EXPECT_EQ(window.shown, (std::vector<std::string>{"Button_grid1", "Button_grid2", "Button_armies3"}));
    ASSERT_EQ(tap("Button_armies"), "");
    // One question from opening, two from the grid's taps and one from the armies. The last tap
    // asks nothing, as the armies have been answered.
    EXPECT_EQ(asked(MsgCode::KINGDOM_TYPE_DETAIL), 4);
}

TEST_F(SharedLists, ATabThatIsNoLongerOfferedGivesWayWithItsPage)
{
    connect();
    Tabbed& window = open<Tabbed>();
    window.chooseTab("Button_ranks");
    EXPECT_TRUE(find("galleryPiecesRanks"));
    EXPECT_TRUE(window.find<Button>("Button_ranks")->chosen());

    window.hasRanks = false;
    // Changing hasRanks does nothing by itself; the signal makes the window look again at what it
    // offers. The chosen tab is gone, so the first one takes over and the page of the ranks is
    // removed.
    session_->signals.raise(DataChanged{});
    EXPECT_EQ(window.chosenTab(), "Button_grid");
    EXPECT_TRUE(window.find<Button>("Button_grid")->chosen());
    EXPECT_FALSE(driver_.shows("Button_ranks"));
    EXPECT_FALSE(find("galleryPiecesRanks"));
}

TEST_F(SharedLists, ASelectionStaysWithItsThing)
{
    auto& table = show("galleryPiecesGrid").the<TableView>("Table_bag");
    std::optional<int> detail;
    // With leastSlots at 10, three things still give ten cells, so there is an empty slot 8 to
    // tap. ItemTap::Nothing keeps a tap on an item from opening its pop-up, which would get in the
    // way of selecting.
    SelectionGrid<int> grid(table,
                            {.fill = [](Node& cell, int n) { showItem(cell, FOOD_GET, n, ItemTap::Nothing); },
                             .selected = [&](std::optional<int> n) { detail = n; },
                             .leastSlots = 10});
    // The driver's tap at a point doesn't move the clock as the fixture's tap by name does, so a
    // frame is passed by hand.
    const auto tapSlot = [&](int slot) {
        driver_.tap(table.cellAt(slot)->toStage({40, 40}));
        pass(20ms);
    };
    // With nothing selected before, the first thing is selected and reported at once.
    grid.show({5, 6, 7});
    EXPECT_EQ(detail, 5);
    tapSlot(2);
    tapSlot(8); // empty
    EXPECT_EQ(detail, 7);
    EXPECT_EQ(openScreens().size(), 1u);

    // The selection is kept by value, not by slot: 7 moves from slot 2 to slot 1 and the mark
    // moves with it.
    grid.show({4, 7});
    EXPECT_EQ(table.marked(), 1);
    grid.show({3, 4});
    EXPECT_EQ(detail, 3) << "what was selected is used up";

    std::vector<int> many(200);
    std::iota(many.begin(), many.end(), 0);
    // 3 is selected and is also among the new things, so show would have kept it. showAnew forgets
    // the selection and starts at the first.
    grid.showAnew(many);
    EXPECT_EQ(detail, 0);
    // Only cells near the visible part need exist, so a cell for 150 shows that selecting scrolled
    // to it. Once 150 is erased, the selection falls back to 0 and the list has to scroll back up.
    grid.select(150);
    EXPECT_TRUE(grid.cellOf(150));
    std::erase(many, 150);
    grid.show(many);
    EXPECT_EQ(detail, 0);
    EXPECT_TRUE(grid.cellOf(0)) << "what is selected now can be seen";
    grid.show({});
    EXPECT_EQ(detail, std::nullopt);
}

TEST_F(SharedLists, OneRowIsUnfoldedAndStaysSoWhenTheListIsFilledAnew)
{
    auto& list = show("galleryPiecesArmies").the<ListView>("List_armies");
    // soldiers is captured by value because details are filled when a row is tapped, after this
    // lambda has returned. Adding the row's index tells which row is unfolded: 100 + 2 is row 2.
    const auto fill = [&](int count, std::int64_t soldiers) {
        showUnfolding(list, {.count = count,
                             .fill = [](const Form& row, int i) { row.setText("Text_name", i); },
                             .fillDetails =
                                 [soldiers](Node& details, int i) {
                                     showSoldiers(details, {{SoldierId(101), soldiers + i}});
                                 }});
    };
    fill(3, 100);
    tap("Panel_army#0");
    tap("Panel_army#2");
    // This tap follows after a single frame and is taken as part of the one before, so the row
    // doesn't fold again. The tap a second later does fold it.
    tap("Panel_army#2");
    EXPECT_EQ(text("Text_Num"), "102") << "a double tap";
    pass(1s);
    fill(3, 200);
    EXPECT_EQ(text("Text_Num"), "202");
    tap("Panel_army#2");
    EXPECT_FALSE(find("soldierCell"));
    pass(1s);
    tap("Panel_army#2");
    fill(2, 200);
    EXPECT_FALSE(find("soldierCell")) << "its row has gone";
}

TEST_F(SharedLists, TheOwnRankIsInSightAndLeadsToItsRow)
{
    Panel& ranking = show("galleryPiecesRanks").the("Panel_ranks");
    const auto& table = *ranking.find<TableView>("Table_ranks");
    // own counts from zero, as fill does: index 149 is shown as rank 150 but named "Lord 149".
    Ranks ranks{.count = 300,
                .fill = [](const Form& row, int i) { row.setText("Text_name", concat("Lord ", i)); },
                .own = 149};
    showRanks(ranking, ranks);
    EXPECT_TRUE(table.cellAt(2)->find("Image_medal")->visible());
    EXPECT_EQ(text("rank_onself_Btn/Text_rank"), "150");
    EXPECT_EQ(text("rank_onself_Btn/Text_name"), "Lord 149");

    EXPECT_EQ(tap("rank_onself_Btn"), "");
    pass(1s);
    ASSERT_TRUE(table.cellAt(149));
    // Scrolling reuses cells, so one that showed a medal for the first three must hide it when it
    // is filled for a later rank.
    for (int i = 147; i < 152; ++i)
        EXPECT_FALSE(table.cellAt(i)->find("Image_medal")->visible()) << "a cell that was a winner's";

    ranks.own.reset();
    showRanks(ranking, ranks);
    EXPECT_FALSE(driver_.shows("rank_onself_Btn"));
    EXPECT_TRUE(find("rank_not_bg")->visible());
    showRanks(ranking, {});
    EXPECT_TRUE(find("Panel_nobody")->visible());
}

TEST_F(SharedLists, ATierOffersWhatItsStateAllowsAndIsClaimedOnce)
{
    connect();
    Bare& page = show("galleryPiecesTiers");
    std::vector<Tier> tiers;
    // Each target is computed from the tiers already there, which gives 0, 1,000, 2,000 and 3,000.
    // The states stand in the order of the words expected below.
    for (const auto state :
         {ClaimState::Claimed, ClaimState::Claimable, ClaimState::BelowTarget, ClaimState::Locked})
        tiers.push_back({"Step", 1850, 1000 * std::ssize(tiers), {{FOOD_GET, 5}}, state, [&] {
                             page.send(msg::kingdom_detail_type(1));
                         }});
    showTiers(page.the("Panel_tiers"), tiers);
    int row = 0;
    for (const std::string_view words : {"Collected", "Collect", "Unachieved", "Locked"})
        EXPECT_EQ(text(concat("claimButton#", row++)), words);
    const auto& table = page.the<TableView>("Table_tiers");
    // Progress is capped at the target: 1,850 points show as 1,000 of 1,000 here, but in full
    // against 2,000.
    EXPECT_EQ(table.cellAt(1)->find<Text>("Text_tier")->text(), "1,000 / 1,000");
    EXPECT_EQ(table.cellAt(2)->find<Text>("Text_tier")->text(), "1,850 / 2,000");

    // The list is filled again with a state that still says Claimable, as when the server hasn't
    // yet told of the claim. The second tap must send nothing all the same.
    for (int taps = 0; taps < 2; ++taps) {
        tap("Button_getReward");
        pass(1s);
        showTiers(page.the("Panel_tiers"), tiers);
    }
    EXPECT_EQ(asked(MsgCode::KINGDOM_TYPE_DETAIL), 1);
}

TEST_F(SharedLists, MilestonesShareTheWayEqually)
{
    const std::vector<std::int64_t> needs{100, 300, 600, 1000};
    // Each of the four milestones gets a quarter of the way, whatever its need. 450 is half way
    // from 300 to 600: two quarters and half of a third make 0.625. Points beyond the last need
    // stop at 1.
    for (const auto& [points, share] :
         {std::pair{0, 0.f}, {50, 0.125f}, {300, 0.5f}, {450, 0.625f}, {5000, 1.f}})
        EXPECT_FLOAT_EQ(milestoneShare(points, needs), share) << points;
    // A need of 0 is met from the start, so one of two milestones is reached without any points.
    EXPECT_FLOAT_EQ(milestoneShare(0, std::vector<std::int64_t>{0, 10}), 0.5f);

    int claims = 0;
    std::vector<Milestone> milestones;
    // With 450 points the box of 100 is already claimed, 300 can be claimed, and 600 and 1,000 are
    // still out of reach.
    for (const std::int64_t need : needs)
        milestones.push_back(
            {need, {{WOOD_GET, need}}, claimState(450, need, need == 100), [&] { ++claims; }});
    showMilestones(show("galleryPiecesMilestones").the("Panel_way"), 450, milestones);
    EXPECT_FLOAT_EQ(stage_.scene().find<Bar>("Panel_box3/LoadingBar")->percent(), 50);
    EXPECT_TRUE(find("Panel_box3/Node_marker")->visible());
    EXPECT_FALSE(find("Panel_box4/Node_marker")->visible());
    tap("Panel_box2/Image_box");
    // A box that can't be claimed yet shows its reward instead, so the count of claims stays at 1
    // and 600 wood is seen.
    tap("Panel_box3/Image_box");
    EXPECT_EQ(claims, 1);
    EXPECT_EQ(text("p_reward_num"), "600");
}

TEST_F(SharedLists, APeoplesOwnSoldiersAreMarked)
{
    Bare& cell = show("soldierCell");
    for (const auto& [country, marked] : {std::pair{1, true}, {2, false}, {3, false}}) {
        session_->user.lord.countryId = CountryId(country);
        showSoldier(cell, SoldierId(101), 1200);
        EXPECT_EQ(find("Image_spUnitMark")->visible(), marked) << country;
    }
    // The flag is set on a copy, so the session's table stays as it is. The lord is still of
    // country 3, for which the mark was hidden.
    SoldierRow ofAWonder = session_->config[SoldierId(101)];
    ofAWonder.miracleSoldier = true;
    EXPECT_TRUE(isSpecialUnit(ofAWonder));
}

TEST_F(SharedLists, AHeldButtonTicksThoughItIsFilledAnew)
{
    auto& button = show("galleryPiecesTiers").the<Button>("Button_earn");
    std::string heard;
    // Filling again from within a tick replaces the handler that is just running. It is a
    // std::function so that the lambda can call itself by name.
    const std::function<void()> fill = [&] {
        repeatWhileHeld(button, {.tick = [&](int before) { heard += concat(before, ' '), fill(); },
                                 .released = [&](int ticks) { heard += concat("up", ticks, ' '); }});
    };
    fill();
    tap("Button_earn");
    press("Button_earn");
    pass(1s);
    release();
    pass(1s);
    // The short tap ends without a tick. The held second ticks three times, counting on from 0
    // despite each refill, and after the release nothing more ticks.
    EXPECT_EQ(heard, "up0 0 1 2 up3 ");
}

TEST_F(SharedLists, WhatIsShownWhileHeldGoesWithTheFingerOrTheScreen)
{
    Bare& screen = show("galleryPiecesTiers");
    showWhileHeld(screen.the<Button>("Button_about"), "galleryPiecesHint", [](Node&) {});
    press("Button_about");
    EXPECT_TRUE(find("galleryPiecesHint"));
    release();
    EXPECT_FALSE(find("galleryPiecesHint"));

    // The finger is never lifted here, so closing the screen alone has to take the hint away.
    press("Button_about");
    screen.close();
    pass(40ms);
    EXPECT_FALSE(find("galleryPiecesHint"));
}
