// What appears by itself above the screens: tips, tooltips, banners and the wait layer. And the game's own
// leaving of the screen.
#include "game/clouds.hpp"
#include "kit/app_life.hpp"
#include "kit/banners.hpp"
#include "kit/income_tips.hpp"
#include "kit/tips.hpp"
#include "kit/tooltip.hpp"
#include "kit/wait.hpp"
#include "kit_test.hpp"
#include "net/codes.hpp"

namespace {

struct NoticesTest : KitTest
{
    // The layer's children in their own order, or nothing while there is no layer. The pointers
    // are good only until time passes, as tips remove themselves.
    [[nodiscard]] std::vector<Node*> tips()
    {
        std::vector<Node*> shown;
        if (const Node* const layer = find("Panel_tips"))
            for (const NodePtr& tip : layer->children())
                shown.push_back(tip.get());
        return shown;
    }
    // Replaces the whole scene by an empty one, so whatever is still seen afterwards was carried
    // over or made anew.
    void changeScene()
    {
        stage_.play(std::make_unique<Node>());
        pass(20ms);
    }
};

} // namespace

// --- Tips ---

TEST_F(NoticesTest, TipsComeOneAfterTheOtherAndFade)
{
    for (const std::string_view text : {"one", "two", "three"})
        showTips(text);
    // Tips wait in a queue: after 120 ms only the first is out, in the middle of the window, and
    // after 320 ms all three are. Older ones stand higher, 70 apart.
    pass(120ms);
    ASSERT_EQ(tips().size(), 1u);
    EXPECT_EQ(tips()[0]->position(), (Vec2{640, 360}));
    pass(200ms);
    ASSERT_EQ(tips().size(), 3u);
    for (std::size_t i = 1; i < 3; ++i)
        EXPECT_EQ(tips()[i - 1]->position().y - tips()[i]->position().y, 70);
    EXPECT_EQ(text("Panel_tips"), "one | two | three");
    pass(1700ms);
    EXPECT_TRUE(tips().empty());
}

TEST_F(NoticesTest, ATipThatStillShowsComesAnewInItsPlace)
{
    showTips("one");
    showTips("two");
    pass(400ms);
    const float height = tips()[0]->position().y;
    // Five repeats of a tip that still shows give one tip, not five more. It becomes the second
    // child, behind "two", but keeps the height it had.
    for (int i = 0; i < 5; ++i)
        showTips("one");
    pass(600ms);
    ASSERT_EQ(tips().size(), 2u);
    EXPECT_EQ(tips()[1]->position().y, height);
    showTips("three");
    pass(200ms);
    EXPECT_EQ(text("Panel_tips"), "one | two | three");
    // About 2.1 seconds after the start "two" has run out, while "one" was renewed at 400 ms and
    // still has time left.
    pass(900ms);
    EXPECT_EQ(text("Panel_tips"), "one | three") << "for its whole time again";
}

TEST_F(NoticesTest, ALongTipStaysWithinTheWindow)
{
    showTips("Received Food: 5,000 x 1, Wood: 5,000 x 1, Stone: 5,000 x 1, Speed-up: 5 min x 1, "
             "Gold: 1,000 x 2, Summoning scroll x 1, Chronicle: 500 x 1, Experience x 250");
    pass(400ms);
    const Node& words = *find("Text_tip");
    const Rect seen = words.boundsOnStage();
    EXPECT_GT(seen.x, 0);
    EXPECT_LT(seen.right(), 1280);
    // The end of the text is still there, so it was made to fit and not cut off.
    EXPECT_TRUE(text("Text_tip").ends_with("x 250"));
}

TEST_F(NoticesTest, TipsKeepClearOfAForm)
{
    addLayout("form", R"(<layout><panel name="box" style="dialog"><input width="200"/></panel></layout>)");
    showScreen(std::make_unique<Screen>("form"));
    showTips("too short");
    showTips("still too short");
    pass(400ms);
    ASSERT_EQ(tips().size(), 2u);
    // y grows upwards, so the lower edge of each tip has to lie above the upper edge of the box.
    for (const Node* const tip : tips())
        EXPECT_GT(tip->boundsInParent().y, find("box")->boundsInParent().top());
}

TEST_F(NoticesTest, AnErrorStaysUntilOthersPushItAway)
{
    showErrorMsg("no link");
    // A plain tip is gone after about two seconds; an error has no such end and leaves only when
    // newer tips need the room.
    pass(10s);
    EXPECT_EQ(text("Panel_tips"), "no link");
    for (int i = 0; i < 20; ++i)
        showTips(concat("later ", i));
    pass(2s);
    EXPECT_EQ(text("Panel_tips").find("no link"), std::string::npos);
    // Steps of 70 down from 360 would reach 10 with the fifth, so a long row can't simply go on
    // downwards. It has to move up, which is what pushes the error out.
    for (const Node* const tip : tips())
        EXPECT_GE(tip->position().y, 50);
}

TEST_F(NoticesTest, TipsThatWaitOutliveTheSceneAndItsClouds)
{
    showTips("one");
    showTips("two");
    pass(120ms);
    // "two" is still waiting when its scene goes. The queue doesn't belong to the scene, but it
    // stands still while the clouds are shut and goes on once they open, from the middle again.
    changeScene();
    Clouds& clouds = stage_.scene().make<Clouds>(stage_.size());
    clouds.shut();
    pass(5s);
    EXPECT_TRUE(tips().empty());
    clouds.cloudOpen({});
    pass(600ms);
    EXPECT_EQ(text("Panel_tips"), "two");
    EXPECT_EQ(tips()[0]->position().y, 360);
}

TEST_F(NoticesTest, OfALandsIncomeTheOutputComesFirst)
{
    // 0.1 is shown as 10%, while 12.2 is rounded up to 13. A name that isn't known gives no tip.
    showIncomeTips(initIncomeTipsData({{"OutType2", 0.1}, {"MapOutTypeFood", 12.2}, {"nonsense", 1}}));
    pass(200ms);
    EXPECT_EQ(text("Panel_tips"), tr("TAXVIEW_GET_OUTPUT") + ": | + 10%");
    pass(1600ms);
    EXPECT_EQ(text("Panel_tips"), tr("LANDINFO_ADDTITLE") + ": | + 13");
    pass(2s);
    // The gold of 0 is left out, so only the food is told.
    showIncomeTips(Stock{.food = 500, .gold = 0});
    pass(200ms);
    EXPECT_EQ(text("Panel_tips"), "+ 500");
}

// --- Tooltips ---

TEST_F(NoticesTest, ATooltipEndsWithTheNextTouchWhichStillCounts)
{
    int taps = 0;
    auto& button = stage_.scene().make<Button>("gold");
    button.setSize({212, 64});
    // Half its own size in from the upper right corner, where a long tooltip has the least room to
    // stay within the window.
    button.setPosition(Vec2{1280, 720} - Vec2{106, 32});
    button.onClick([&] { ++taps; });
    showTooltip(button, std::string(300, 'm') + " a long text");
    const Rect box = find("simpleTipsLayer")->boundsInParent();
    EXPECT_GE(box.x, 0);
    EXPECT_LE(box.right(), 1280);
    EXPECT_LE(box.top(), 720);

    // One touch does both: it ends the tooltip and still clicks the button beneath the finger.
    stage_.touchBegan(1, button.toStage(button.bounds().centre()));
    stage_.touchEnded(1);
    pass(20ms);
    EXPECT_FALSE(find("simpleTipsLayer"));
    EXPECT_EQ(taps, 1);
}

// --- The wait layer ---

TEST_F(NoticesTest, TheWaitLayerStaysWhileAnybodyWaits)
{
    // Each waiter holds its own Scoped, and the layer goes when the last of them is released.
    // Ending the HTTP wait therefore leaves the layer to the socket.
    Scoped socket = showWait(Wait::GameSocket);
    Scoped http = showWait(Wait::Http);
    http.reset();
    EXPECT_TRUE(driver_.shows("Image_Load"));
    changeScene();
    EXPECT_TRUE(driver_.shows("Image_Load")) << "it follows to another scene";

    const Scoped guide = showWait(Wait::Guide);
    // Only the guide waits now. The layer is still there to catch touches, but without its loading
    // picture.
    socket.reset();
    EXPECT_TRUE(find("netLoadingLayer"));
    EXPECT_FALSE(find("Panel_load")->visible()) << "the tutorial only keeps touches away";
}

TEST_F(NoticesTest, ASlowRequestShowsTheWaitLayerThenATip)
{
    const std::string url = "http://127.0.0.1:80/login";
    const Scoped served = network_.serve("127.0.0.1:80", {.get =
                                                              [](auto) {
                                                                  return HttpReply{200, "1"};
                                                              },
                                                          .accept = {}});
    std::vector<int> replies;
    const auto hear = [&](const HttpReply& reply) { replies.push_back(reply.status); };

    const Scoped quick = getHttpString(url, hear);
    pass(80ms);
    EXPECT_EQ(replies, std::vector{200});
    // An answered request must not bring up the wait layer later.
    pass(10s);
    EXPECT_FALSE(find("netLoadingLayer"));

    // From here the server keeps its answers back. The layer comes within 200 ms, and after 30
    // seconds a tip takes its place.
    network_.setSilent(true);
    const Scoped slow = getHttpString(url, hear);
    pass(200ms);
    EXPECT_TRUE(find("netLoadingLayer"));
    pass(30s + 200ms);
    EXPECT_FALSE(find("netLoadingLayer"));
    EXPECT_EQ(text("Panel_tips"), tr("USE_REQUEST_OVERTIME"));
    // Running out of time neither cancels the request nor calls hear, so the late answer is the
    // second entry and not the third.
    network_.setSilent(false);
    pass(100ms);
    EXPECT_EQ(replies, (std::vector{200, 200})) << "a late answer still arrives";
}

// --- Banners ---

TEST_F(NoticesTest, BannersRunByPriorityAndTrumpetsInTheirOrder)
{
    const auto banner = [](std::string_view text, int priority, int times = 1) {
        return Banner{.text = {plainRun(text)}, .priority = priority, .times = times};
    };
    // "first" is already running and keeps both its turns. Only then does priority decide, and
    // "high" passes "low". Trumpets ignore priority: "trumpet 1" stays ahead although "trumpet 2"
    // has the higher one.
    showBanner(banner("first", 1, 2));
    showBanner(banner("low", 1));
    showBanner(banner("high", 5));
    showTrumpet(banner("trumpet 1", 1));
    showTrumpet(banner("trumpet 2", 5));

    std::string order;
    std::string trumpets;
    // A turn takes 13.5 seconds here and is looked at after 7, well inside a run. The trumpets
    // have their own layer, which is gone after two turns.
    for (int i = 0; i < 4; ++i) {
        pass(7s);
        order += text("marqueeLayer") + ", ";
        if (find("marqueeLayer_trumpet"))
            trumpets += text("marqueeLayer_trumpet") + ", ";
        pass(6500ms);
    }
    EXPECT_EQ(order, "first, first, high, low, ");
    EXPECT_EQ(trumpets, "trumpet 1, trumpet 2, ");
    pass(1s);
    EXPECT_FALSE(find("marqueeLayer"));
}

TEST_F(NoticesTest, BannersGoOnInAnotherScene)
{
    showBanner({.text = {plainRun("one")}});
    showBanner({.text = {plainRun("two")}});
    pass(1s);
    // "two" is still waiting when the scene goes; the new scene has to take up the queue.
    changeScene();
    pass(10s);
    EXPECT_EQ(text("marqueeLayer"), "two");
}

TEST_F(NoticesTest, OnlyATextTooWideForItsPanelRuns)
{
    auto& panel = stage_.scene().make<Panel>();
    panel.setSize({100, 30});
    createMarquee(panel, "short", textLook("text"));
    EXPECT_FALSE(panel.children()[0]->acting());
    // The second call replaces the first label, which is why the child at 0 is now the long text.
    // It starts at the panel's right edge.
    createMarquee(panel, "a text that is much too wide for it", textLook("text"));
    const Node& label = *panel.children()[0];
    EXPECT_EQ(label.position().x, 100);
    pass(1s);
    // At 50 units a second a frame of 20 ms moves it by 1, so a tolerance of 2 allows for one
    // frame more or less.
    EXPECT_NEAR(label.position().x, 50, 2) << "the panel's width in two seconds";
}

TEST_F(NoticesTest, TheServerHearsThatNobodyLooks)
{
    using enum MsgCode;
    onApplicationDidEnterBackground(); // without a link there is nobody to tell
    connect();
    onApplicationDidEnterBackground();
    applicationWillEnterForeground(true);
    pass(60ms);
    // One report for leaving and one for coming back; the call made before connecting left nothing
    // to be sent later.
    EXPECT_EQ(asked(ANALYSIS_FOREGROUND_BACKGROUND), 2);
    EXPECT_EQ(asked(PING), 2) << "one behind each report; a desktop's link doesn't sleep";

    profile_.platform = Platform::Android;
    applicationWillEnterForeground(true);
    pass(60ms);
    // The counts run on through the test. Coming back on Android adds two pings: the one behind
    // the report and another that tries the link after its sleep.
    EXPECT_EQ(asked(PING), 4);
}
