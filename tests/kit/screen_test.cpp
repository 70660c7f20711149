#include "kit/countdown.hpp"
#include "kit/keyboard.hpp"
#include "kit/tips.hpp"
#include "kit/wait.hpp"
#include "kit_test.hpp"
#include "net/msg/city.hpp"

namespace {

constexpr std::string_view LAYOUT = R"(
<layout name="%" style="shade">
  <panel name="Image_bg" style="window" title="TID_COMMON_SURE">
    <text name="Text_time" top="0"/>
    <button name="Button_ask" style="gold" top="60" left="0"/>
    <button name="Button_other" style="plain" top="60" right="0"/>
    <panel name="Panel_page" top="140" height="100"/>
  </panel>
</layout>)";

class View : public Screen
{
public:
    View() : Screen("TestView", {.popIn = "Image_bg"}) {}

    using Form::leadsTo;
    using Form::onClick;
    using Form::setText;
    using Screen::confirmDiamonds;
    using Screen::openChild;
    using Screen::send;
    using Screen::showMessageDialog;
    using Screen::showPage;
};
class OtherView : public View
{};
class SmallView : public Screen
{
public:
    SmallView() : Screen("TestSmall", {.popIn = "Image_bg"}) {}
};
class HighView : public Screen
{
public:
    HighView() : Screen("TestHigh", {.popIn = "Image_bg"}) {}
};
class Page : public Screen
{
public:
    Page() : Screen("TestPage") {}
};

struct ScreenTest : KitTest
{
    ScreenTest()
    {
        for (const std::string name : {"TestView", "TestPage"}) {
            std::string contents(LAYOUT);
            addLayout(name, contents.replace(contents.find('%'), 1, name));
        }
        addLayout("TestSmall", R"(<layout name="TestSmall" style="shade">
                                    <panel name="Image_bg" style="window" size="300 200" close="cross"/>
                                  </layout>)");
        addLayout("TestHigh", R"(<layout name="TestHigh" style="shade">
                                   <panel name="Image_bg" style="window" size="600 480" title="USE_SEND"/>
                                 </layout>)");
    }
    View& openView()
    {
        View& view = open<View>();
        pass(300ms); // it pops in first
        return view;
    }
};

} // namespace

TEST_F(ScreenTest, OneOfAKindIsOpenAndAWindowHidesWhatLiesBeneath)
{
    const Weak<Node> former(&openView());
    View& view = openView();
    EXPECT_FALSE(former);

    open<SmallView>();
    pass(300ms);
    EXPECT_EQ(tap("cross"), "");
    EXPECT_FALSE(openScreen<SmallView>()) << "whatever its layout calls the cross";
    open<SmallView>();
    EXPECT_TRUE(view.visible()) << "it is larger";
    open<OtherView>();
    EXPECT_FALSE(view.visible());
    EXPECT_FALSE(openScreen<SmallView>()->visible());
    openScreen<SmallView>()->close();
    view.showMessageDialog("", nullptr);
    pass(300ms);
    EXPECT_EQ(tap("btn_ok"), "") << "dialogs hide nothing";
    pass(300ms);

    EXPECT_EQ(openScreen<OtherView>(), openScreens().back());
    EXPECT_EQ(tap("Button_close"), "");
    EXPECT_TRUE(view.visible());
    EXPECT_EQ(driver_.tap(Vec2{20, 20}), "") << "beside its panel";
    EXPECT_TRUE(openScreens().empty());
}

TEST_F(ScreenTest, ATitleGivesWayToTheOneThatWouldLieHalfAboveIt)
{
    openView();
    const Node& title = *driver_.find("TestView/Panel_ribbon");
    open<SmallView>();
    EXPECT_TRUE(title.visible());
    HighView& above = open<HighView>();
    EXPECT_FALSE(title.visible());
    above.close();
    EXPECT_TRUE(title.visible());
}

TEST_F(ScreenTest, APageTakesThePlaceOfTheLastOne)
{
    View& view = openView();
    const Weak<Node> first(&view.showPage<Page>("Panel_page"));
    Page& second = view.showPage<Page>("Panel_page");
    pass(20ms);
    EXPECT_FALSE(first);
    EXPECT_EQ(second.size().height, 100);
    EXPECT_EQ(second.parent()->name(), "Panel_page");
}

TEST_F(ScreenTest, AButtonStaysLockedUntilItsRequestHasEnded)
{
    connect();
    View& view = openView();
    std::vector<Outcome> ended;
    view.onClick("Button_ask", [&] {
        view.send(msg::taxGet(false, ItemId(1)),
                  {.waits = true, .ended = [&](Outcome how) { ended.push_back(how); }});
    });

    const std::vector<std::pair<Outcome, std::function<void()>>> ends{
        {Outcome::Answered, [&] { say(MsgCode::CITY_TAX_GET); }},
        {Outcome::Refused, [&] { say(MsgCode::ERROR_ALERT, JsonWriter().member("alert", "SYSTEM_BUSY")); }},
        {Outcome::TimedOut, [&] { pass(31s); }},
        {Outcome::Lost, [&] { session_->game.close(), pass(20ms); }},
    };
    for (const auto& [outcome, end] : ends) {
        const int before = asked(MsgCode::CITY_TAX_GET);
        EXPECT_EQ(tap("Button_ask"), "");
        EXPECT_TRUE(find("netLoadingLayer"));
        pass(1s);
        view.find<Button>("Button_ask")->click();
        pass(20ms);
        EXPECT_EQ(asked(MsgCode::CITY_TAX_GET), before + 1);
        end();
        EXPECT_EQ(ended.back(), outcome);
        EXPECT_FALSE(find("netLoadingLayer"));
        EXPECT_FALSE(view.find<Button>("Button_ask")->locked());
    }
    EXPECT_EQ(ended.size(), ends.size());
}

TEST_F(ScreenTest, AnOrderClosesItsScreenOnlyWhenItIsCarriedOut)
{
    connect();
    const std::vector<std::pair<bool, std::function<void()>>> ends{
        {true, [&] { say(MsgCode::ERROR_ALERT, JsonWriter().member("alert", "SYSTEM_BUSY")); }},
        {true, [&] { pass(31s); }},
        {false, [&] { say(MsgCode::CITY_TAX_GET); }},
    };
    View& view = openView();
    view.onClick("Button_ask", [&] { view.send(msg::taxGet(false, ItemId(1)), {.closes = true}); });
    for (const auto& [stays, end] : ends) {
        EXPECT_EQ(tap("Button_ask"), "");
        pass(1s);
        EXPECT_TRUE(view.find<Button>("Button_ask")->locked());
        end();
        EXPECT_EQ(openScreen<View>() != nullptr, stays);
    }
}

TEST_F(ScreenTest, AReplyOpensItsScreenOnlyOverTheSceneThatAsked)
{
    struct Told : Screen
    {
        Told(const Content& reply, int more) : Screen("Told"), sum(reply["freeCount"].toInt() + more) {}
        std::int64_t sum;
    };
    addLayout("Told", R"(<layout name="Told"/>)");
    connect();
    const auto answerAfter = [this](const std::function<void()>& meanwhile) {
        askThenOpen<Told>(msg::taxInfo(), 40);
        pass(100ms);
        EXPECT_TRUE(find("netLoadingLayer"));
        meanwhile();
        say(MsgCode::CITY_TAX_INFO, JsonWriter().member("freeCount", 2));
        EXPECT_FALSE(find("netLoadingLayer"));
        return openScreen<Told>();
    };
    EXPECT_FALSE(
        answerAfter([this] { say(MsgCode::ERROR_ALERT, JsonWriter().member("alert", "SYSTEM_BUSY")); }));
    EXPECT_FALSE(answerAfter([this] { stage_.play(std::make_unique<Node>()); }));
    openView();
    const Told* const told = answerAfter(closeScreens);
    ASSERT_TRUE(told);
    EXPECT_EQ(told->sum, 42);
}

TEST_F(ScreenTest, AfterAQuestionTheButtonThatAskedIsLocked)
{
    connect();
    View& view = openView();
    view.onClick("Button_ask",
                 [&] { view.confirmDiamonds(20, [&] { view.send(msg::taxGet(true, ItemId(1))); }); });
    EXPECT_EQ(tap("Button_ask"), "");
    pass(300ms);
    EXPECT_EQ(tap("btn_ok"), "");
    pass(1s);
    EXPECT_EQ(asked(MsgCode::CITY_TAX_GET), 1);
    EXPECT_TRUE(view.find<Button>("Button_ask")->locked());
    EXPECT_FALSE(view.find<Button>("Button_other")->locked());
}

TEST_F(ScreenTest, AQuestionGoesWithItsScreenOrItsReason)
{
    bool isDue = true;
    int answers = 0;
    const auto question = [&] {
        confirm(
            "Pay?", [&] { ++answers; }, [&] { return isDue; });
    };
    const std::vector<std::pair<std::string, std::function<void()>>> cases{
        {"its screen has closed", [] { openScreen<View>()->close(); }},
        {"there is no reason any more",
         [&] {
             isDue = false;
             session_->signals.raise(DataChanged{});
         }},
    };
    for (const auto& [why, happens] : cases) {
        isDue = true;
        View& view = openView();
        view.onClick("Button_ask", question);
        EXPECT_EQ(tap("Button_ask"), "");
        pass(300ms);
        EXPECT_TRUE(driver_.shows("btn_ok"));
        happens();
        EXPECT_FALSE(driver_.shows("btn_ok")) << why;
    }
    closeScreens();
    isDue = true;
    question();
    question();
    pass(300ms);
    EXPECT_EQ(openScreens().size(), 1u) << "the same one stands there once";
    session_->signals.raise(DataChanged{});
    EXPECT_EQ(tap("btn_ok"), "");
    EXPECT_EQ(answers, 1);
}

// Everything that a screen can begin, with a note of whatever is heard.
TEST_F(ScreenTest, WhateverAScreenHasStartedEndsWithIt)
{
    static int heard = 0;
    const auto hear = [](auto&&...) { ++heard; };
    struct Work
    {
        static Job slices()
        {
            for (int i = 0; i < 20; ++i) {
                ++heard;
                co_await nextFrame();
            }
            co_return true;
        }
    };
    const Scoped login = network_.serve("127.0.0.1:80", {.get =
                                                             [](auto) {
                                                                 return HttpReply{200, "{}"};
                                                             },
                                                         .accept = {}});
    connect();

    const int nodes = int(stage_.scene().children().size());
    int heardAtAll = 0;
    for (Millis closedAfter = 0ms; closedAfter < 600ms; closedAfter += 20ms) {
        View& view = open<View>();
        view.on(MsgCode::CITY_TAX_INFO, hear);
        view.on<DataChanged>(hear);
        view.keepFresh(hear);
        view.every(Seconds(0), hear);
        view.after(300ms, hear);
        view.start(Work::slices(), hear);
        view.get("http://127.0.0.1:80/", hear);
        view.send(msg::taxGet(false, ItemId(1)), {.locks = "Button_ask", .waits = true, .ended = hear});
        countDown(*view.find("Text_time"), {.end = EndTime(clock_, 400ms), .then = hear});
        view.showMessageDialog("?", hear);
        view.openChild<OtherView>().every(Seconds(0), hear);
        view.showPage<Page>("Panel_page").every(Seconds(0), hear);

        pass(closedAfter);
        view.close();
        heardAtAll += std::exchange(heard, 0);
        say(MsgCode::CITY_TAX_INFO);
        say(MsgCode::CITY_TAX_GET);
        pass(500ms);
        EXPECT_EQ(heard, 0) << "closed after " << closedAfter.count() << " ms";
        EXPECT_EQ(int(stage_.scene().children().size()), nodes);
    }
    EXPECT_GT(heardAtAll, 0);
    EXPECT_FALSE(stage_.jobs().any());
}

TEST_F(ScreenTest, WhatIsStartedAnewEndsTheFormer)
{
    View& view = openView();
    std::string heard;
    Started timer = view.after(200ms, [&] { heard += 'a'; });
    pass(100ms);
    timer = view.after(200ms, [&] { heard += 'b'; });
    pass(1s);
    EXPECT_EQ(heard, "b");
}

TEST_F(ScreenTest, AScreenMayBeClosedByWhatEndsWithIt)
{
    View& view = openView();
    view.keep(Scoped([&] { view.close(); }));
    view.close();
    pass(20ms);
    EXPECT_TRUE(openScreens().empty());
}

TEST_F(ScreenTest, AButtonThatLeadsNowhereIsHidden)
{
    static int reached = 0;
    static constinit Opener<int> nowhere;
    static constinit Opener<int> somewhere;
    const Provides place(somewhere, [](int number) { reached = number; });
    const View& view = openView();
    view.leadsTo("Button_ask", nowhere, 3);
    view.leadsTo("Button_other", somewhere, 7);
    EXPECT_FALSE(driver_.shows("Button_ask"));
    EXPECT_EQ(tap("Button_other"), "");
    EXPECT_EQ(reached, 7);
}

TEST_F(ScreenTest, AWrongNameIsHarmless)
{
    const ExpectedLog missing("Text_nowhere");
    const View& view = openView();
    view.setText("Text_nowhere", 12'500);
    EXPECT_FALSE(view.find("Text_nowhere")->visible());
}

// --- Time that runs out ---

TEST_F(ScreenTest, ACountdownIsRightAfterSleepAndANewDate)
{
    Node& label = *openView().find("Text_time");
    EndTime end(clock_, 2h);
    int over = 0;
    countDown(label, {.end = end, .then = [&] { ++over; }});
    EXPECT_EQ(text("Text_time"), "02:00:00");

    clock_.pass(1h); // the device has slept
    clock_.setWall(Millis(0));
    pass(20ms);
    EXPECT_EQ(text("Text_time"), "01:00:00") << "a second that has begun is still there";

    end = EndTime(clock_, 10s);
    end.halt(clock_);
    countDown(label, {.end = end, .then = [&] { ++over; }});
    pass(20s);
    EXPECT_EQ(text("Text_time"), "00:00:10");

    end.resume(clock_);
    countDown(label, {.end = end, .then = [&] { ++over; }});
    pass(20s);
    EXPECT_EQ(text("Text_time"), "00:00:00");
    EXPECT_EQ(over, 1) << "each new countdown has taken the place of the last";
}

TEST_F(ScreenTest, TheKeyboardClosesTheTopmostWindowAndAnswersQuestions)
{
    const Scoped keys = stage_.keys.add(tapWithKey);
    std::string log;
    const auto press = [&](std::string_view key) {
        pass(300ms); // what has opened pops in first
        driver_.key(key);
        pass(500ms);
        return std::exchange(log, {});
    };
    View& view = openView();
    view.onClick("Button_ask", [&] { log += "asked "; });
    const Scoped adviser =
        session().signals.on<ReturnPressed>([&](const ReturnPressed&) { log += "turns a page "; });
    EXPECT_EQ(press("Return"), "turns a page ") << "the window's button might buy something";

    view.showMessageDialog("Sure?", [&](Choice choice) { log += choice == Choice::Ok ? "yes " : "no "; });
    EXPECT_EQ(press("Escape"), "no ");
    view.showMessageDialog("Sure?", [&](Choice choice) { log += choice == Choice::Ok ? "yes " : "no "; });
    EXPECT_EQ(press("Return"), "yes ");
    view.showMessageDialog("It is done.", {});
    EXPECT_EQ(press("Escape"), "");
    ASSERT_EQ(openScreens().size(), 1U) << "only the message has gone";

    const Scoped waiting = showWait(Wait::Http);
    press("Escape");
    EXPECT_EQ(openScreens().size(), 1U) << "nothing gets past the wait";
}
