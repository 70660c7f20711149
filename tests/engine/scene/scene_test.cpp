#include "engine/scene/canvas.hpp"
#include "engine/scene/stage.hpp"
#include "tests/expected_log.hpp"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

// Writes down what it hears.
class Probe : public Node
{
public:
    Probe(std::string name, std::vector<std::string>& log, Answer answer = Answer::Keep)
        : Node(name), log_(&log), answer_(answer)
    {
        setTouchable(true);
        setSize({100, 100});
        setPaints(true);
    }
    Answer touch(Touch& touch) override
    {
        constexpr const char* NAMES[] = {"began", "moved", "ended", "cancelled"};
        log_->push_back(name() + ' ' + NAMES[int(touch.phase)]);
        if (claims && touch.phase == Phase::Moved)
            touch.claim();
        if (removes)
            remove();
        return answer_;
    }
    void onEnter() override { log_->push_back(name() + " enter"); }
    void onShown() override { log_->push_back(name() + " shown"); }
    void onExit() override { log_->push_back(name() + " exit"); }
    void paint(Canvas&, const Transform&, Colour) const override { log_->push_back(name() + " drawn"); }

    bool claims = false;
    bool removes = false;

private:
    std::vector<std::string>* log_;
    Answer answer_;
};

class SceneTest : public testing::Test
{
protected:
    void pass(Millis time)
    {
        clock.pass(time);
        stage.advance();
    }
    Probe& probe(Node& parent, const char* name, Answer answer = Answer::Keep)
    {
        Probe& made = parent.make<Probe>(name, log, answer);
        log.clear();
        return made;
    }
    std::vector<std::string> heard() { return std::exchange(log, {}); }

    ManualClock clock;
    std::vector<std::string> log;
    Stage stage{clock};
};

TEST_F(SceneTest, DrawsByOrderThenByArrival)
{
    Probe& parent = probe(stage.scene(), "parent");
    parent.make<Probe>("second", log);
    parent.make<Probe>("first", log).setZOrder(-1);
    parent.make<Probe>("third", log);
    parent.find("second")->setZOrder(5);
    parent.find("second")->setZOrder(0);
    log.clear();
    Canvas canvas;
    canvas.begin({0, 0, 1280, 720});
    stage.draw(canvas);
    EXPECT_THAT(heard(), ElementsAre("first drawn", "parent drawn", "second drawn", "third drawn"));
    parent.setPosition({5000, 0});
    canvas.begin({0, 0, 1280, 720});
    stage.draw(canvas);
    EXPECT_THAT(heard(), ElementsAre()) << "what is off-screen is not drawn";
}

TEST_F(SceneTest, TellsOfEnteringShowingAndLeaving)
{
    auto parent = std::make_unique<Probe>("parent", log);
    parent->make<Probe>("child", log);
    EXPECT_THAT(heard(), ElementsAre());
    Node& kept = stage.scene().add(NodePtr(std::move(parent)));
    EXPECT_THAT(heard(), ElementsAre("child enter", "parent enter"));
    pass(0ms);
    EXPECT_THAT(heard(), ElementsAre("child shown", "parent shown"));
    NodePtr aside = kept.detach();
    EXPECT_THAT(heard(), ElementsAre("parent exit", "child exit"));
    stage.scene().add(std::move(aside));
    EXPECT_THAT(heard(), ElementsAre("child enter", "parent enter"));
}

// Does something else while it comes or goes.
struct Busy : Node
{
    void onEnter() override { entering(); }
    void onExit() override { leaving(); }
    std::function<void()> entering = [] {};
    std::function<void()> leaving = [] {};
};

TEST_F(SceneTest, EveryChildHearsOfItWhateverTheOthersDo)
{
    auto parent = std::make_unique<Node>();
    Busy& first = parent->make<Busy>();
    parent->make<Probe>("taken away", log);
    parent->make<Probe>("last", log);
    Node& held = *parent;
    first.entering = [&] {
        held.find("taken away")->remove();
        held.make<Probe>("new", log);
    };
    first.leaving = [&] { first.remove(); };
    stage.scene().add(std::move(parent));
    EXPECT_THAT(heard(), UnorderedElementsAre("last enter", "new enter"));
    held.remove();
    EXPECT_THAT(heard(), UnorderedElementsAre("last exit", "new exit"));
    pass(0ms);

    Busy& guest = stage.scene().make<Busy>();
    guest.leaving = [&] { guest.remove(); };
    guest.remove();
    EXPECT_TRUE(stage.scene().children().empty());
}

TEST_F(SceneTest, WhatIsRemovedInsideARemovedNodeOutlivesItsCallBack)
{
    Node& dialog = stage.scene().make<Node>();
    Busy& button = dialog.make<Busy>();
    const Weak<Node> held(&button);
    const Weak<Node> around(&dialog);
    button.leaving = [&] {
        dialog.remove();
        EXPECT_TRUE(around) << "it is just leaving";
    };
    button.run(act::call([&] {
        dialog.remove();
        button.remove();
        EXPECT_TRUE(held) << "its action still runs";
    }));
    pass(1ms);
    EXPECT_FALSE(held);
    EXPECT_FALSE(around);
}

TEST_F(SceneTest, PlacesTurnAboutTheAnchor)
{
    Node& node = stage.scene().make<Node>();
    node.setSize({100, 50});
    node.setAnchor({0.5f, 0.5f});
    node.setPosition({200, 200});
    node.setRotation(90); // clockwise: what was right is now below
    const Vec2 right = node.toStage(Vec2{100, 25});
    EXPECT_NEAR(right.x, 200, 1e-3);
    EXPECT_NEAR(right.y, 150, 1e-3);
    const Vec2 before = node.toStage(Vec2{0, 0});
    node.moveAnchor({0, 1});
    EXPECT_NEAR(distance(node.toStage(Vec2{0, 0}), before), 0, 1e-3);
    node.setMirrored(true);
    EXPECT_NEAR(distance(node.fromStage(node.toStage(Vec2{30, 10})), {30, 10}), 0, 1e-3);
}

TEST_F(SceneTest, AKeptTouchReachesOnlyTheKeeperAndItsContainers)
{
    probe(stage.scene(), "map");
    Node& list = probe(stage.scene(), "list", Answer::Pass);
    probe(list, "button");
    stage.touchBegan(0, {50, 50});
    EXPECT_THAT(heard(), ElementsAre("button began", "list began"));
    stage.touchEnded(0);
    EXPECT_THAT(heard(), ElementsAre("button ended", "list cancelled"));
}

TEST_F(SceneTest, AListThatScrollsTakesTheTouchFromItsButton)
{
    Probe& list = probe(stage.scene(), "list", Answer::Pass);
    probe(list, "button", Answer::Pass);
    list.claims = true;
    stage.touchBegan(0, {50, 50});
    stage.touchMoved(0, {50, 80});
    stage.touchMoved(0, {50, 90});
    stage.touchEnded(0);
    EXPECT_THAT(heard(), ElementsAre("button began", "list began", "button moved", "list moved",
                                     "button cancelled", "list moved", "list ended"));
}

TEST_F(SceneTest, WhoLeavesDuringATouchHearsNothingMore)
{
    Probe& button = probe(stage.scene(), "button");
    button.removes = true;
    stage.touchBegan(0, {50, 50});
    stage.touchEnded(0);
    pass(16ms);
    EXPECT_THAT(heard(), ElementsAre("button began", "button exit"));
}

TEST_F(SceneTest, AHastySecondTapReachesNothingElseThanTheFirst)
{
    probe(stage.scene(), "land");
    Node& window = probe(stage.scene(), "window");
    const auto tap = [this](Vec2 place) {
        stage.touchBegan(1, place);
        log.clear();
        stage.touchEnded(1);
        return heard().front();
    };
    EXPECT_EQ(tap({50, 50}), "window ended");
    EXPECT_EQ(tap({50, 50}), "window ended");
    probe(window, "button");
    EXPECT_EQ(tap({50, 50}), "button cancelled");
    window.remove();
    stage.windowsChanged();
    pass(300ms);
    EXPECT_EQ(tap({60, 40}), "land cancelled");
    EXPECT_EQ(tap({95, 95}), "land ended") << "elsewhere it is another tap";
    probe(stage.scene(), "sign").setPosition({100, 0});
    EXPECT_EQ(tap({105, 95}), "sign ended") << "the first one has just missed it";
    probe(stage.scene(), "question").setPosition({100, 0});
    stage.windowsChanged();
    clock.pass(1s);
    EXPECT_EQ(tap({105, 95}), "question cancelled") << "a slow frame hasn't shown it yet";
    pass(1s);
    EXPECT_EQ(tap({105, 95}), "question ended");
    stage.touchBegan(1, {50, 50});
    probe(stage.scene(), "bar");
    stage.windowsChanged();
    stage.touchEnded(1);
    EXPECT_EQ(tap({50, 50}), "bar cancelled") << "it came while the finger was still down";
}

TEST_F(SceneTest, ClippedHiddenAndTwoFingers)
{
    Node& window = probe(stage.scene(), "window");
    Node& inner = probe(window, "inner");
    inner.setPosition({150, 0});
    EXPECT_EQ(touchablesAt(stage.scene(), {200, 50}).size(), 1u);
    window.setClips(true);
    EXPECT_EQ(touchablesAt(stage.scene(), {200, 50}).size(), 0u);
    window.setVisible(false);
    EXPECT_EQ(touchablesAt(stage.scene(), {50, 50}).size(), 0u);
    window.setVisible(true);
    stage.touchBegan(0, {10, 10});
    stage.touchBegan(1, {90, 90});
    stage.touchEnded(0);
    stage.play(std::make_unique<Node>());
    EXPECT_THAT(heard(), ElementsAre("window began", "window began", "window ended", "window cancelled",
                                     "window exit", "inner exit"));
}

TEST_F(SceneTest, ActionsHandOnTheTimeTheyDoNotNeed)
{
    Node& node = stage.scene().make<Node>();
    std::vector<float> places;
    node.run(act::repeat(2, act::sequence(act::moveBy(100ms, {10, 0}),
                                          act::call([&] { places.push_back(node.position().x); }))));
    pass(50ms);
    EXPECT_FLOAT_EQ(node.position().x, 5);
    pass(100ms);
    EXPECT_FLOAT_EQ(node.position().x, 15);
    pass(1s);
    EXPECT_FLOAT_EQ(node.position().x, 20);
    EXPECT_THAT(places, ElementsAre(10, 20));
    EXPECT_FALSE(node.acting());
}

TEST_F(SceneTest, ATintComesBackExactly)
{
    Node& node = stage.scene().make<Node>();
    node.setTint({60, 200, 255});
    node.run(act::sequence(act::tintBy(70ms, -100, -100, -100), act::tintBy(70ms, 100, 100, 100)));
    pass(33ms);
    pass(40ms);
    EXPECT_EQ(node.tint().r, 0);
    pass(200ms);
    EXPECT_EQ(node.tint(), (Colour{60, 200, 255}));
}

TEST_F(SceneTest, AnActionMayEndItsNodeItselfOrEverything)
{
    Node& first = stage.scene().make<Node>();
    Node& second = stage.scene().make<Node>();
    int after = 0;
    first.run(act::sequence(act::removeSelf(), act::call([&] { ++after; })));
    second.run(act::forever(act::sequence(act::delay(10ms), act::call([&] {
                                              ++after;
                                              second.stopActions();
                                              stage.play(std::make_unique<Node>());
                                          }))));
    for (int i = 0; i < 5; ++i)
        pass(10ms);
    EXPECT_EQ(after, 1);
}

TEST_F(SceneTest, WhatIsRepeatedForeverMakesUpForNoSleep)
{
    int rounds = 0;
    stage.scene().run(act::forever(act::sequence(act::delay(1s), act::call([&] { ++rounds; }))));
    pass(10s);
    EXPECT_EQ(rounds, 10);
    pass(7 * 24h);
    EXPECT_LE(rounds, 100);
}

TEST_F(SceneTest, TimersPassOnGapsWholeAndEndFromInside)
{
    std::vector<double> gaps;
    Scoped timer;
    timer = stage.scheduler().every(1s, [&](Seconds elapsed) {
        gaps.push_back(elapsed.count());
        if (gaps.size() == 2)
            timer.reset();
    });
    pass(600ms);
    pass(600ms);
    pass(10s);
    pass(10s);
    EXPECT_THAT(gaps, ElementsAre(testing::DoubleNear(1.2, 1e-9), testing::DoubleNear(10, 1e-9)));
}

Job countUp(int* count, int slices, bool fails)
{
    for (int i = 0; i < slices; ++i) {
        ++*count;
        co_await nextFrame();
    }
    if (fails)
        throw std::runtime_error("broken on purpose");
    co_return true;
}

TEST_F(SceneTest, JobsReportTheirOutcomeAndStopWithTheirHandle)
{
    const ExpectedLog failed("a job failed: broken on purpose");
    int good = 0;
    int bad = 0;
    int stopped = 0;
    std::vector<std::string> outcomes;
    const auto note = [&](const char* name) {
        return [&outcomes, name](bool done) {
            outcomes.push_back(name + std::string(done ? " done" : " failed"));
        };
    };
    const Scoped first = stage.jobs().start(countUp(&good, 2, false), note("good"));
    const Scoped second = stage.jobs().start(countUp(&bad, 1, true), note("bad"));
    Scoped third = stage.jobs().start(countUp(&stopped, 100, false), note("stopped"));
    pass(1ms);
    third.reset();
    pass(1ms);
    pass(1ms);
    EXPECT_THAT(outcomes, ElementsAre("bad failed", "good done"));
    EXPECT_EQ(stopped, 1);
}

// Shows another scene as it goes.
class Farewell : public Node
{
    void onExit() override { stage()->play(std::make_unique<Node>("the last wish")); }
};

TEST_F(SceneTest, ASceneMayShowAnotherAsItEnds)
{
    stage.play(std::make_unique<Farewell>());
    stage.play(std::make_unique<Node>("what was to come"));
    EXPECT_EQ(stage.scene().name(), "the last wish");
    stage.play(std::make_unique<Farewell>()); // as the stage itself ends
    pass(1ms);
}

TEST_F(SceneTest, WhatFailsEndsNeitherTheProgramNorTheOthers)
{
    const auto fail = [this] {
        log.emplace_back("failed");
        throw std::runtime_error("on purpose");
    };
    struct Sore : Probe
    {
        using Probe::Probe;
        Answer touch(Touch& touch) override
        {
            if (touch.phase == Phase::Began)
                throw std::runtime_error("on purpose");
            return Answer::Keep;
        }
    };
    stage.scene().make<Sore>("sore", log);
    stage.scene().run(act::sequence(act::call(fail), act::call([this] { log.emplace_back("next action"); })));
    const Scoped first = stage.scheduler().after(0s, fail);
    const Scoped second = stage.scheduler().after(0s, [this] { log.emplace_back("next timer"); });
    heard();
    for (const char* const line : {"a timer failed", "an action failed", "a touch failed"}) {
        const ExpectedLog expected(line);
        const ToleratedLog others("on purpose");
        if (std::string_view(line).starts_with("a touch"))
            stage.touchBegan(1, {50, 50});
        else if (std::string_view(line).starts_with("a timer"))
            stage.scheduler().advance(1ms);
        else
            pass(1ms);
    }
    EXPECT_THAT(heard(), ElementsAre("failed", "next timer", "sore shown", "failed", "next action"));
}

TEST_F(SceneTest, AClonedTreeLooksTheSameAndStandsAlone)
{
    Node& row = stage.scene().make<Node>("row");
    row.setOpacity(0.5f);
    row.make<Node>("label").setPosition({3, 4});
    const NodePtr twin = row.clone();
    row.removeChildren();
    EXPECT_EQ(twin->find("label")->position(), (Vec2{3, 4}));
    EXPECT_EQ(twin->opacity(), 0.5f);
    EXPECT_EQ(twin->parent(), nullptr);
}

TEST(StageSize, KeepsWidthWhenNarrowAndHeightWhenWide)
{
    EXPECT_EQ(stageSizeFor({1024, 768}), (Size{1280, 960}));
    EXPECT_EQ(stageSizeFor({2560, 1440}), (Size{1280, 720}));
    EXPECT_EQ(stageSizeFor({2340, 1080}), (Size{1560, 720}));
}

TEST(Canvas, StartsABatchOnlyWhereItMust)
{
    auto* const sheet = reinterpret_cast<Texture*>(std::uintptr_t(16));
    auto* const other = reinterpret_cast<Texture*>(std::uintptr_t(32));
    Canvas canvas;
    canvas.begin({0, 0, 100, 100});
    const auto draw = [&](Texture* texture, Look look = Look::Plain) {
        canvas.quad(texture, {}, {0, 0, 1, 1}, {0, 0, 1, 1}, WHITE, look);
        return canvas.batches().size();
    };
    EXPECT_EQ(draw(sheet), 1u);
    EXPECT_EQ(draw(sheet), 1u);
    EXPECT_EQ(draw(other), 2u);
    EXPECT_EQ(draw(other, Look::Grey), 3u);
    canvas.pushClip({0, 0, 10, 10});
    canvas.popClip();
    canvas.useEffect({.values = {1}});
    EXPECT_EQ(draw(sheet), 4u) << "what nobody drew in leaves no batch";
    EXPECT_EQ(canvas.batches().back().firstQuad, 4u);
    EXPECT_EQ(canvas.vertices().size(), 20u);
}

} // namespace
