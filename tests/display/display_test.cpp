/*
 * Puts a Display with a small made-up set of buttons and hints on a stage, then changes the data
 * behind it and looks at the nodes by name. Known holds what the made-up features go by, and their
 * callbacks read it when the Display asks. A test that writes data directly raises DataChanged
 * afterwards, whereas server messages sent with say bring their own change. Running amounts,
 * countdowns and flights need pass to move time on before their result can be seen.
 */
#include "data/config/items.hpp"
#include "display/display.hpp"
#include "display/glow.hpp"
#include "display/task_strip.hpp"
#include "kit/screen.hpp"
#include "model/alliance.hpp"
#include "model/feature_buttons.hpp"
#include "net/codes.hpp"
#include "tests/kit/kit_test.hpp"

namespace {

// What the features of these tests know.
struct Known
{
    int taps = 0;
    int done = 0;
    int running = 0;
    bool invited = false;
    // Unset it counts as over, so the offer's button stays hidden until a test gives it an end.
    EndTime offer;
};
// Kept with the session's user and not in the Display, so the state outlasts the change of scene
// in show().
Known& known()
{
    return session().user.get<Known>();
}

DisplayContents features()
{
    using enum DisplayPlace;
    // Counting the taps lets a test tell that a tap really reached the button's action.
    const auto count = [] { ++known().taps; };
    // The set covers the differing cases: buttons with and without a feature that must be open,
    // one for the city alone, two whose order differs from their place in the list, and one that
    // shows only while an offer runs. Three hints compete for taskBtn.
    return {.buttons =
                {{.name = "taskBtn", .place = Menu, .icon = "quest", .open = count},
                 {.name = "allotBtn_food", .open = count},
                 {.name = "battleBtn",
                  .place = Way,
                  .scenes = IN_CITY,
                  .icon = "world",
                  .feature = OpenButtonID_Battle,
                  .open = count},
                 {.name = "rank_Btn", .place = Activities, .order = 2, .feature = OpenButtonID_Ranking},
                 {.name = "promotionBtn", .place = Activities, .order = 1, .feature = OpenButtonID_Activity},
                 {.name = "warPackageBtn",
                  .place = Offers,
                  .open = count,
                  .shows = [] { return !known().offer.over(session().device.clock); },
                  .face = [] { return ButtonFace{.end = known().offer}; },
                  .made = addOfferGlow}},
            .hints = {{"taskBtn", [] { return Hint::number(known().done); }},
                      {"taskBtn", [] { return Hint::quiet(known().running); }},
                      {"taskBtn", [] { return Hint::dot(known().invited); }},
                      {"mailBtn", [] { return Hint::dot(true); }}}}; // of a button that isn't there
}

class DisplayTest : public KitTest
{
protected:
    void SetUp() override
    {
        connect();
        show(IN_CITY);
    }
    // Plays a whole new scene with a new Display. Nodes found earlier belong to the old scene and
    // have to be looked up again.
    void show(DisplayScenes where)
    {
        auto scene = std::make_unique<Node>();
        scene->make<Display>(stage_.size(), where, features());
        stage_.play(std::move(scene));
        pass(40ms);
    }
    static void changed() { session().signals.raise(DataChanged{}); }
    // The list is the full set of open features and not an addition: a feature left out is closed
    // again. This name hides the free function of the same name inside the fixture, hence the ::
    // where a window is opened.
    void open(const std::vector<int>& buttons)
    {
        say(MsgCode::TASK_BUTTON_STATUS, JsonWriter().member("buttonId", buttons));
    }
    [[nodiscard]] Rect placeOf(std::string_view name) { return find(name)->boundsOnStage(); }
    [[nodiscard]] int flying()
    {
        return int(std::ranges::count(stage_.scene().children(), "Image_flyingReward", &Node::name));
    }
};

TEST_F(DisplayTest, FollowsTheData)
{
    Player& user = session().user;
    user.lord.name = "Wilhelmina Wolkenstein-Wittgenstein";
    user.lord.lv = 3;
    user.wealth.stock.food = 12'345;
    user.wealth.maxfarmer = 10;
    user.wealth.curfarmer = 8;
    user.wealth.workfarmer = 5;
    user.vip.vipTime = EndTime(clock_, 2s);
    // Nothing has told the Display of a change yet, and the place of the home isn't known.
    EXPECT_EQ(text("coord"), "(-,-)");
    user.home.x = 853;
    user.home.y = 404;
    changed();
    EXPECT_EQ(text("ulevel"), "3");
    pass(1s); // amounts run to their new value
    EXPECT_EQ(text("food"), "12.3 K");
    // Shows the idle ones out of the most there can be: 8 present less 5 at work leaves 3 of 10.
    EXPECT_EQ(text("farmer"), "3/10");
    EXPECT_EQ(text("coord"), "(853,404)");
    const auto& name = dynamic_cast<const Text&>(*find("uname"));
    // Measures the drawn text and not its node, since a long name could run over the coordinates
    // while its node stays clear of them.
    EXPECT_LE(name.toStage().bounds(name.textBounds()).right(), placeOf("coord").x);
    EXPECT_LE(placeOf("coord").right(), placeOf("maincity_vip").x);

    const auto& vip = dynamic_cast<const Text&>(*find("vip"));
    const Colour lit = vip.style().colour;
    // Together with the second above 2.1 s have gone by, just past the 2 s of vipTime.
    pass(1100ms); // no message tells that it has run out
    EXPECT_NE(vip.style().colour, lit);
}

TEST_F(DisplayTest, AmountsRunToNewOnesButNotToTheFirst)
{
    // The first amount known is shown at once; from then on a change such as 300 to 900 is counted
    // up over time.
    say(MsgCode::ROLE_INFO, JsonWriter().member("uid", 1).member("stone", 300));
    EXPECT_EQ(text("stone"), "300");
    session().user.wealth.stock.stone = 900;
    changed();
    pass(100ms);
    EXPECT_NE(text("stone"), "900");
    pass(1s);
    EXPECT_EQ(text("stone"), "900");
}

TEST_F(DisplayTest, OnlyWhatLeadsSomewhereShows)
{
    for (const std::string_view name :
         {"battleBtn", "Node_buttons", "Panel_offers", "Panel_buffs", "rechargeBtn", "Button_mainTaskTips"})
        EXPECT_FALSE(find(name)->visible()) << name;
    // tap gives back an empty string if the tap got through and some other text if it didn't.
    EXPECT_EQ(tap("taskBtn/Button_open"), "");
    EXPECT_EQ(known().taps, 1);
    show(ON_WORLD_MAP);
    // A button for another scene isn't built at all, whereas a closed feature's button exists but
    // is invisible.
    EXPECT_FALSE(find("battleBtn"));
    EXPECT_TRUE(find("taskBtn"));
}

TEST_F(DisplayTest, ActivitiesFillTheirTrayWithoutGaps)
{
    open({OpenButtonID_Activity, OpenButtonID_Ranking});
    const float firstSlot = placeOf("promotionBtn").x;
    // The tray fills from right to left by order, so promotionBtn with 1 comes first although
    // rank_Btn is listed before it.
    EXPECT_LT(placeOf("rank_Btn").x, firstSlot);
    open({OpenButtonID_Ranking, OpenButtonID_GrowthFund});
    EXPECT_FALSE(find("promotionBtn")->visible());
    EXPECT_EQ(placeOf("rank_Btn").x, firstSlot);
    known().offer = EndTime(clock_, 1h);
    changed();
    // y grows upwards here, so the top of the offer must not lie above the lower edge of the
    // tray's button.
    EXPECT_LE(placeOf("warPackageBtn").top(), placeOf("rank_Btn").y) << "the offers begin below the tray";
    open({});
    EXPECT_FALSE(find("Node_buttons")->visible());
}

TEST_F(DisplayTest, TheMostUrgentHintOfAButtonShows)
{
    // Replaces the whole state and describes the button in words. The parts are joined, so a dot
    // and a badge at the same time would read "dottip 5" and fail the comparison.
    const auto shown = [this](const Known& state) -> std::string {
        known() = state;
        changed();
        const auto& badge = dynamic_cast<const Panel&>(*find("taskBtn/Image_hint"));
        return concat(find("taskBtn/Image_mark")->visible() ? "dot" : "",
                      badge.visible() ? concat(badge.look(), ' ', text("taskBtn/Text_count")) : "");
    };
    EXPECT_EQ(shown({.running = 5, .offer{}}), "tip 5");
    EXPECT_EQ(shown({.running = 5, .invited = true, .offer{}}), "dot");
    // A count of things done goes before the dot, and the dot before the quiet count. Counts stop
    // at 99, and a count of zero shows nothing.
    EXPECT_EQ(shown({.done = 2, .running = 5, .invited = true, .offer{}}), "tip-red 2");
    EXPECT_EQ(shown({.done = 500, .offer{}}), "tip-red 99");
    EXPECT_EQ(shown({}), "");
}

TEST_F(DisplayTest, AnOfferCountsDownAndGoes)
{
    known().offer = EndTime(clock_, 1500ms);
    changed();
    // Remaining time is rounded up: 1.5 s reads as 2 and, a second later, 0.5 s as 1. So the clock
    // doesn't show zero while the offer still runs.
    EXPECT_EQ(text("warPackageBtn"), "00:00:02");
    pass(1s);
    EXPECT_EQ(text("warPackageBtn"), "00:00:01");
    pass(600ms);
    EXPECT_FALSE(find("Panel_offers")->visible());
}

TEST_F(DisplayTest, TheTwoNewestChatLinesGoAlongToTheNextScene)
{
    say(MsgCode::WORLD_CHAT_INFO, JsonWriter().member("name", "Otto").member("content", "first"));
    // Content may come in pieces that are joined, and a line without a name is shown as from
    // System.
    say(MsgCode::FAMLIY_CHAT_INFO, JsonWriter().member("content", std::vector{"sec", "ond"}));
    say(MsgCode::WORLD_CHAT_INFO, JsonWriter().member("name", "Bertha").member("content", "<img>%d"));
    show(ON_WORLD_MAP);
    EXPECT_TRUE(driver_.shows("Panel_chatBoard"));
    // The newest line stands in Text_chat and the one before it in Text_chat_0; the first of the
    // three is gone. Markup and placeholders in a player's words appear as typed.
    EXPECT_EQ(text("Text_chat_0"), "[Alliance] System: second");
    EXPECT_EQ(text("Text_chat"), "[World] Bertha: <img>%d");
}

TEST_F(DisplayTest, WhoLeavesAnAllianceNoLongerSeesWhatItSaid)
{
    say(MsgCode::WORLD_CHAT_INFO, JsonWriter().member("name", "Otto").member("content", "first"));
    say(MsgCode::FAMLIY_CHAT_INFO, JsonWriter().member("name", "Bertha").member("content", "second"));
    show(ON_WORLD_MAP);
    session().signals.raise(AllianceLeft{});
    // With the alliance's line gone, the older world line moves up into the place of the newest.
    EXPECT_EQ(text("Text_chat"), "[World] Otto: first");
    EXPECT_FALSE(driver_.shows("Text_chat_0"));
}

TEST_F(DisplayTest, EarnedFeaturesArePresentedOneAfterTheOther)
{
    session().signals.raise(FeatureEarned{OpenButtonID_Battle});
    session().signals.raise(FeatureEarned{OpenButtonID_InviteCode}); // has no button here
    session().signals.raise(FeatureEarned{OpenButtonID_Ranking});
    // An open window holds the presentation back, so nothing appears during the second that
    // follows.
    Screen& window = showMessageDialog("A new level!", [](Choice) {});
    pass(1s);
    EXPECT_FALSE(driver_.shows("Image_feature"));
    window.close();
    pass(20ms);
    // Taps are refused while a feature is presented, and its button stays transparent until the
    // picture has arrived.
    EXPECT_NE(tap("taskBtn/Button_open"), "");
    EXPECT_EQ(find("battleBtn")->opacity(), 0);
    // 1.96 s after the window closed the picture is almost at its button. By 2.16 s the button
    // shows and the next presentation is under way; the feature without a button took up no time
    // in between.
    pass(1940ms);
    EXPECT_LT(distance(placeOf("Image_feature").centre(), placeOf("battleBtn").centre()), 40);
    pass(200ms);
    EXPECT_EQ(find("battleBtn")->opacity(), 1);
    EXPECT_EQ(find("rank_Btn")->opacity(), 0);
    pass(2100ms);
    EXPECT_EQ(find("rank_Btn")->opacity(), 1);
    EXPECT_EQ(tap("battleBtn/Button_open"), "");
    EXPECT_TRUE(isFeatureOpen(OpenButtonID_Battle));
    EXPECT_FALSE(isFeatureOpen(OpenButtonID_InviteCode));
}

TEST_F(DisplayTest, RewardsFlyInNumbersThatTellTheirSize)
{
    constexpr int FOOD = 9001, GOLD = 9004, EXPERIENCE = 9006, ITEM = 1;
    // An award is a kind and an amount, next to the number of pictures expected: 150 food send 2
    // and 5000 gold 10. Experience sends none, and an item sends one even for an amount of 500.
    const std::pair<std::vector<int>, int> cases[]{
        {{FOOD, 150}, 2}, {{GOLD, 5000}, 10}, {{EXPERIENCE, 500}, 0}, {{ITEM, 500}, 1}};
    for (const auto& [award, pictures] : cases) {
        say(MsgCode::TASKVIEW_ALLREWARDS,
            JsonWriter().member("awards", std::vector<std::vector<int>>{award}));
        EXPECT_EQ(flying(), pictures) << award[0];
        // Long enough for the pictures to be gone, so the next case counts its own alone.
        pass(3s);
        EXPECT_EQ(flying(), 0);
    }
}

TEST_F(DisplayTest, AroundAWindowOnlyTheUpperRowStaysAndIsLitWhileRewardsFlyThere)
{
    struct Window : Screen
    {
        Window() : Screen("rallyStart", {.popIn = "Right_bg"}) {}
    };
    auto& window = ::open<Window>();
    pass(300ms);
    EXPECT_FALSE(driver_.shows("taskBtn"));
    EXPECT_NE(tap("allotBtn_food"), "");
    // While the reward flies, the upper row can be tapped despite the window; the other buttons
    // stay out of reach.
    say(MsgCode::TASKVIEW_ALLREWARDS,
        JsonWriter().member("awards", std::vector<std::vector<int>>{{9001, 150}}));
    EXPECT_EQ(tap("allotBtn_food"), "");
    EXPECT_NE(tap("taskBtn/Button_open"), "");
    pass(4s);
    EXPECT_NE(tap("allotBtn_food"), "");
    window.close();
    pass(300ms);
    EXPECT_EQ(tap("taskBtn/Button_open"), "");
}

TEST_F(DisplayTest, AnOfferSparklesUntilTheFirstTapOfTheDay)
{
    // 20,000 whole days and a half, so the time is midday and 24 hours more surely reach the next
    // day.
    const Millis noon = 20'000 * 24h + 12h;
    session().serverClock.set(noon);
    known().offer = EndTime(clock_, 48h);
    changed();
    EXPECT_TRUE(find("Node_sparks")->visible());
    EXPECT_EQ(tap("warPackageBtn/Button_open"), "");
    EXPECT_FALSE(find("Node_sparks")->visible());
    // The tap is remembered outside the Display, so a new scene doesn't bring the sparks back the
    // same day.
    show(ON_WORLD_MAP);
    EXPECT_FALSE(find("Node_sparks")->visible());
    session().serverClock.set(noon + 24h);
    changed();
    EXPECT_TRUE(find("Node_sparks")->visible());
}

TEST_F(DisplayTest, AChangeOfPowerRisesAndNoneDoesNot)
{
    // The message carries the new total and not the difference, so a change of 0 repeats the
    // present value and must show nothing.
    const auto change = [this](std::int64_t by) {
        say(MsgCode::ROLE_FIGHT_UPDATE, JsonWriter().member("v", session().user.lord.grade + by));
    };
    change(0);
    EXPECT_FALSE(find("Text_42"));
    change(1200);
    EXPECT_EQ(text("Text_42"), "Power +1,200");
    change(-30);
    EXPECT_EQ(text("Text_42"), "Power -30");
    pass(6100ms);
    EXPECT_FALSE(find("Text_42"));
}

TEST_F(DisplayTest, TheStripRemindsOfTheTaskThatMattersMost)
{
    using Progress = TaskData::Progress;
    // An id already in the list is overwritten in place, which is how task 2 goes from running to
    // completeAble below.
    const auto add = [](int id, int task, Progress progress) {
        TaskData& added = session().user.get<TasksPart>().taskList[id];
        added.id = id;
        added.defid = TaskId(task);
        added.progress = progress;
    };
    // Takes a task of the wanted type from the game's configuration, so the test depends on no
    // fixed id. 0 means that there is none.
    const auto first = [](int type) {
        for (const TaskRow& row : session().config.all<TaskRow>())
            if (row.type == type)
                return int(row.id.number());
        return 0;
    };
    const auto reminded = [] {
        const TaskData* const task = curTaskData();
        return task ? task->id : 0;
    };
    EXPECT_EQ(reminded(), 0);
    add(1, first(1), Progress::completed);
    EXPECT_EQ(reminded(), 0);
    add(2, first(2), Progress::running);
    EXPECT_EQ(reminded(), 2);
    add(3, first(1), Progress::running); // the main line
    EXPECT_EQ(reminded(), 3);
    add(2, first(2), Progress::completeAble); // a reward waits
    EXPECT_EQ(reminded(), 2);
    add(3, first(1), Progress::completeAble); // and a later one
    // Both tasks now have a reward waiting, so being the main line no longer decides: the later
    // ptime of task 3 leaves task 2 in front.
    session().user.get<TasksPart>().taskList[3].ptime = 5s;
    EXPECT_EQ(reminded(), 2);
}

} // namespace
